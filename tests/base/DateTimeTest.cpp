/*
 * Checks how TimeSpan and DateTime calculate, read and write text, and convert between local time
 * and UTC. Tests that depend on the time zone use a fixture that sets TZ to a fixed rule and puts
 * the old value back, because TZ belongs to the whole process. Equality of two DateTime values
 * ignores their kind, so the tests compare the kind separately where it matters.
 */
#include <gtest/gtest.h>
#include <stdlib.h>
#include <time.h>

#include "base/DateTime.h"
#include "base/Errors.h"
#include "base/Format.h"

namespace {

constexpr auto Utc = DateTimeKind::Utc, Local = DateTimeKind::Local;

// Five hours behind UTC, four in summer; clocks change at 02:00.
class DateTimeZone : public testing::Test {
 protected:
  // The rule is spelled out in POSIX form: M3.2.0 is the second Sunday of March, M11.1.0 the first
  // Sunday of November. In 2024 these are 10 March and 3 November, the days that the conversion
  // test uses.
  void SetUp() override { Use("EST5EDT,M3.2.0,M11.1.0"); }
  // An unset TZ isn't the same as an empty one, so a null value is restored by removing the
  // variable.
  void TearDown() override { before_.IsNull() ? Reset() : Use(before_.c_str()); }

 private:
  static void Use(const char* zone) {
    setenv("TZ", zone, 1);
    // The C library takes over the changed variable for its local time only after this call.
    tzset();
  }
  static void Reset() {
    unsetenv("TZ");
    tzset();
  }
  // Initialised when the fixture is constructed, before SetUp overwrites the variable.
  const Str before_ = getenv("TZ");
};

TEST(TimeSpan, WritesAndReadsItsText) {
  struct Case {
    TimeSpan span;
    const char* text;
  };
  // Parts may exceed their usual range and carry over: 25 hours, 61 minutes and 61 seconds are 1
  // day, 02:02:01. MinValue lies one tick further from zero than MaxValue, so reading its digits
  // as a positive span and negating afterwards would overflow.
  for (const Case& c : std::initializer_list<Case>{{TimeSpan(), "00:00:00"},
                                                   {TimeSpan(1, 2, 3), "01:02:03"},
                                                   {-TimeSpan(1, 2, 30, 0), "-1.02:30:00"},
                                                   {TimeSpan(0, 25, 61, 61), "1.02:02:01"},
                                                   {TimeSpan(1), "00:00:00.0000001"},
                                                   {TimeSpan(12, 0, 0, 0, 50), "12.00:00:00.0500000"},
                                                   {TimeSpan::MaxValue, "10675199.02:48:05.4775807"},
                                                   {TimeSpan::MinValue, "-10675199.02:48:05.4775808"}}) {
    EXPECT_EQ(c.span.ToString(), c.text);
    EXPECT_EQ(TimeSpan::Parse(c.text), c.span) << c.text;
  }
  // A number alone means days, and spaces around it are allowed. Two numbers after the days are
  // hours and minutes.
  EXPECT_EQ(TimeSpan::Parse(" 5 "), TimeSpan(5, 0, 0, 0));
  EXPECT_EQ(TimeSpan::Parse("1.2:3"), TimeSpan(1, 2, 3, 0));
  EXPECT_EQ(TimeSpan::Parse("0:0:1.5"), TimeSpan::FromSeconds(1.5));
  for (const char* bad : {"", "-", "1:", "1.", "1:2:", "1:2:3.", "1:2:3:4", "+1", "1 2", "a", "1:2x"})
    EXPECT_THROW(TimeSpan::Parse(bad), FormatError) << bad;
  // These are well formed, but a part or the total is too large, which is a different error from
  // bad text. The last one is a single tick above MaxValue.
  for (const char* large : {"24:00", "0:60", "0:0:60", "10675200", "10675199.02:48:05.4775808"})
    EXPECT_THROW(TimeSpan::Parse(large), OverflowError) << large;

  // A pattern writes only the parts it names: the hour is simply left out.
  EXPECT_EQ(TimeSpan(0, 1, 5, 9, 7).ToString("mm\\:ss\\:fff"), "05:09:007");
  EXPECT_EQ(Format("{0:h'h 'm}|{0}", TimeSpan(1, 5, 9)), "1h 5|01:05:09");
}

TEST(TimeSpan, KeepsExactTicksAndRefusesWhatDoesNotFit) {
  EXPECT_EQ(TimeSpan::FromSeconds(0.29).Ticks(), 2'900'000);
  // A tick is 100 nanoseconds, so 0.0004 milliseconds are 4 ticks and must not be rounded to whole
  // milliseconds.
  EXPECT_EQ(TimeSpan::FromMilliseconds(0.0004).Ticks(), 4);
  EXPECT_EQ(TimeSpan::FromDays(-1.5), TimeSpan(0, -36, 0, 0));
  // The parts are cut towards zero and share the sign: -90 seconds are -1 minute and -30 seconds,
  // not -2 and 30.
  EXPECT_EQ(TimeSpan(0, 0, -90).Minutes(), -1);
  EXPECT_EQ(TimeSpan(0, 0, -90).Seconds(), -30);
  EXPECT_EQ(TimeSpan(0, 0, -90).TotalMinutes(), -1.5);
  EXPECT_THROW(TimeSpan::FromDays(1e8), OverflowError);
  EXPECT_THROW(TimeSpan(0, INT32_MAX, 0, 0), OverflowError);
  EXPECT_THROW(TimeSpan::MaxValue + TimeSpan(1), OverflowError);
  EXPECT_THROW(-TimeSpan::MinValue, OverflowError);
}

TEST(DateTime, EveryDayHasItsDate) {
  constexpr int kLengths[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
  // Days since 1 January of year 1, counted independently of DateTime by walking through the whole
  // calendar.
  int64_t day = 0;
  for (int year = 1; year <= 9999; ++year) {
    int dayOfYear = 0;
    for (int month = 1; month <= 12; ++month) {
      // Century years are leap years only if 400 divides them: 2000 is one, 1900 isn't. The bool
      // adds the 29th day to February below.
      const bool leap = month == 2 && year % 4 == 0 && (year % 100 || year % 400 == 0);
      for (int date = 1; date <= kLengths[month - 1] + leap; ++date, ++day) {
        const DateTime time(day * TimeSpan::TicksPerDay);
        // The increment comes last in the chain and so runs only if the other parts agree; if they
        // don't, ASSERT_TRUE ends the test anyway.
        ASSERT_TRUE(time.Year() == year && time.Month() == month && time.Day() == date && time.DayOfYear() == ++dayOfYear)
            << time.ToString();
        if (date == 1) {
          ASSERT_EQ(DateTime(year, month, date), time);
        }
      }
    }
  }
  // After the loop day is the number of days in 9999 years, so the last valid tick is the one
  // before that midnight.
  EXPECT_EQ(day * TimeSpan::TicksPerDay - 1, DateTime::MaxTicks);
  EXPECT_EQ(DateTime(1970, 1, 1).Ticks(), DateTime::UnixEpochTicks);
  EXPECT_EQ(DateTime(1970, 1, 1).DayOfWeek(), DayOfWeek::Thursday);
  EXPECT_THROW(DateTime(2023, 2, 29), OutOfRangeError);
  EXPECT_THROW(DateTime(2023, 1, 1, 24), OutOfRangeError);
}

TEST(DateTime, CountsOnOverMonthsAndLeapYears) {
  const DateTime leapDay(2024, 2, 29, 12, 30, 0, Utc);
  // A day that the target month lacks becomes its last day; from 29 February four years back, the
  // day exists and stays.
  EXPECT_EQ(leapDay.AddYears(1), DateTime(2025, 2, 28, 12, 30));
  EXPECT_EQ(leapDay.AddYears(-4), DateTime(2020, 2, 29, 12, 30));
  EXPECT_EQ(leapDay.AddMonths(-3), DateTime(2023, 11, 29, 12, 30));
  EXPECT_EQ(DateTime(2024, 1, 31).AddMonths(1), DateTime(2024, 2, 29));
  EXPECT_EQ(DateTime(2024, 1, 31).AddMonths(-2), DateTime(2023, 11, 30));
  EXPECT_EQ(DateTime(2023, 2, 28).AddDays(1), DateTime(2023, 3, 1));
  EXPECT_EQ(DateTime(2024, 3, 1) - DateTime(2024, 2, 1), TimeSpan(29, 0, 0, 0));
  EXPECT_EQ(leapDay.AddMonths(1).Kind(), Utc);
  EXPECT_EQ(leapDay.Date().Kind(), Utc);
  EXPECT_THROW(DateTime::MaxValue + TimeSpan(1), OutOfRangeError);
  // One tick too many still fits into 64 bits and only passes the end of the calendar, but this
  // sum doesn't even fit, so it must be refused without wrapping round.
  EXPECT_THROW(DateTime::MaxValue + TimeSpan::MaxValue, OutOfRangeError);
  EXPECT_THROW(DateTime().AddMonths(-1), OutOfRangeError);
  EXPECT_THROW(DateTime().AddYears(INT32_MAX), OutOfRangeError);
}

TEST(DateTime, WritesPatterns) {
  const DateTime time = DateTime(2024, 3, 5, 14, 7, 9, 120, Utc);
  struct Case {
    const char *pattern, *text;
  };
  // f keeps trailing zeros and F drops them, so 120 milliseconds give .120 and .12. A percent sign
  // lets a single letter be read as a custom pattern instead of a standard one.
  for (const Case& c : std::initializer_list<Case>{{"", "03/05/2024 14:07:09"},
                                                   {"s", "2024-03-05T14:07:09"},
                                                   {"o", "2024-03-05T14:07:09.1200000Z"},
                                                   {"t", "14:07"},
                                                   {"yyyy-MM-ddTHH\\:mm\\:ss.fff", "2024-03-05T14:07:09.120"},
                                                   {"yyyy-MM-ddTHH:mm:ss.FFFFFFFK", "2024-03-05T14:07:09.12Z"},
                                                   {"yyyyMMdd_HHmmss", "20240305_140709"},
                                                   {"hh:mm tt", "02:07 PM"},
                                                   {"ddd d MMM yy, dddd MMMM", "Tue 5 Mar 24, Tuesday March"},
                                                   {"%d", "5"},
                                                   {"'day' d \"d\" \\d", "day 5 d d"}})
    EXPECT_EQ(time.ToString(c.pattern), c.text) << c.pattern;
  // When F has nothing to write, the dot before it goes too.
  EXPECT_EQ(time.Date().ToString("ss.FFF"), "00");
  // Midnight is 12 on the twelve-hour clock, not 0.
  EXPECT_EQ(time.Date().ToString("%h"), "12");
  EXPECT_EQ(Format("{0}-{1:MMdd-HHmmss}.csv", "a", time), "a-0305-140709.csv");
  // In turn: an unknown standard letter, an open quote, a backslash with nothing after it, and
  // more decimals than the seven that a tick allows.
  for (const char* bad : {"q", "'d", "d\\", "ffffffff"}) EXPECT_THROW(time.ToString(bad), FormatError) << bad;
}

TEST_F(DateTimeZone, ReadsText) {
  const DateTime date(2021, 5, 1), noon(2021, 5, 1, 12, 0, 0);
  struct Case {
    const char* text;
    DateTime time;
    DateTimeKind kind;
  };
  // Without a zone the kind stays unspecified, Z gives UTC, and an offset is converted to local
  // time: 01:00 at +09:00 on 2 May is 16:00 UTC on 1 May, which is noon at four hours behind.
  // Decimals beyond the seventh are cut off.
  for (const Case& c : std::initializer_list<Case>{{"2021-05-01", date, {}},
                                                   {" 2021/5/1 12:00 ", noon, {}},
                                                   {"2021-05-01 12:00:00", noon, {}},
                                                   {"05/01/2021 12:00:00", noon, {}},
                                                   {"2021-05-01T12:00:00.5", noon + TimeSpan(5'000'000), {}},
                                                   {"2021-05-01T12:00:00.123456789Z", noon + TimeSpan(1'234'567), Utc},
                                                   {"2021-05-01T12:00:00Z", noon, Utc},
                                                   {"2021-05-01T12:00:00-04:00", noon, Local},
                                                   {"2021-05-02T01:00:00+09:00", noon, Local}}) {
    const DateTime read = DateTime::Parse(c.text);
    EXPECT_EQ(read, c.time) << c.text;
    EXPECT_EQ(read.Kind(), c.kind) << c.text;
  }
  for (const char* bad : {"", "2021", "2021-05", "2021-02-29", "2021-13-01", "2021-05/01", "2021-05-01T", "2021-05-01T12",
                          "2021-05-01 24:00", "2021-05-01 12:60", "2021-05-0112:00", "2021-05-01 12:00:00.", "2021-05-01 12:00x",
                          "2021-05-01Z", "21-05-01", "0001-01-01T00:00:00+01:00"}) {
    // Starts with a real time, so that the check below can see a failed read reset it.
    DateTime value = noon;
    EXPECT_FALSE(TryParse(bad, value)) << bad;
    EXPECT_EQ(value, DateTime()) << bad;
  }
}

TEST_F(DateTimeZone, ConvertsOnlyWhenAsked) {
  struct Case {
    DateTime local, utc;
  };
  // On 10 March 01:59 is 06:59 UTC and the next minute is 03:00, at 07:00 UTC. On 3 November 01:30
  // comes twice, at 05:30 and 06:30 UTC; the later one, in standard time, is expected.
  for (const Case& c : std::initializer_list<Case>{{DateTime(2024, 1, 15, 20), DateTime(2024, 1, 16, 1)},
                                                   {DateTime(2024, 7, 15, 20), DateTime(2024, 7, 16, 0)},
                                                   {DateTime(2024, 3, 10, 1, 59), DateTime(2024, 3, 10, 6, 59)},
                                                   {DateTime(2024, 3, 10, 3), DateTime(2024, 3, 10, 7)},
                                                   {DateTime(2024, 11, 3, 0, 59), DateTime(2024, 11, 3, 4, 59)},
                                                   {DateTime(2024, 11, 3, 1, 30), DateTime(2024, 11, 3, 6, 30)}}) {
    EXPECT_EQ(c.local.ToUniversalTime(), c.utc) << c.local.ToString();
    EXPECT_EQ(c.utc.ToLocalTime(), c.local) << c.utc.ToString();
  }
  // The missing time is converted with the winter offset of five hours.
  EXPECT_EQ(DateTime(2024, 3, 10, 2, 30).ToUniversalTime(), DateTime(2024, 3, 10, 7, 30));  // skipped by the clocks
  const DateTime utc(2024, 7, 1, 0, 0, 0, Utc);
  EXPECT_EQ(utc.ToUniversalTime(), utc);
  // The same ticks are equal although one is UTC and the other local, so == doesn't tell whether
  // two values mean the same moment.
  EXPECT_EQ(utc, DateTime(2024, 7, 1, 0, 0, 0, Local));
  EXPECT_EQ(utc.ToLocalTime().ToString("o"), "2024-06-30T20:00:00.0000000-04:00");
  EXPECT_EQ(DateTime::Parse(utc.ToLocalTime().ToString("o")), utc.ToLocalTime());
  EXPECT_EQ(DateTime().ToLocalTime(), DateTime());  // stops at the range's end
}

TEST_F(DateTimeZone, ClockCanBeHeld) {
  {
    // The clock is held only within this block; the checks after it need the real time again.
    HeldClock clock(DateTime(2024, 7, 1));
    clock.Advance(TimeSpan(0, 0, 5));
    EXPECT_EQ(DateTime::UtcNow(), DateTime(2024, 7, 1, 0, 0, 5));
    EXPECT_EQ(DateTime::Now(), DateTime(2024, 6, 30, 20, 0, 5));
    EXPECT_EQ(DateTime::Now().Kind(), Local);
  }
  // Read before UtcNow and in whole seconds, so it can't be the later of the two; the minute
  // leaves room for a slow machine.
  const DateTime system = DateTime(DateTime::UnixEpochTicks) + TimeSpan(time(nullptr) * TimeSpan::TicksPerSecond);
  EXPECT_LT((DateTime::UtcNow() - system).TotalMinutes(), 1);
  EXPECT_GE(DateTime::UtcNow(), system);
}

}  // namespace
