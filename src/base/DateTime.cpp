/*
 * Converts ticks of 100 nanoseconds to calendar parts, local time and text, and back. Both
 * AppendText functions choose a pattern and let WalkPattern hand its runs of letters to a lambda;
 * both parsers take the text apart with Reader and check the ranges before they build a value.
 * Local time follows the system's zone rules through OffsetAt. The current time comes from UtcNow,
 * which asks clockSource first, so a HeldClock holds the time for the whole process.
 */
#include "base/DateTime.h"

#include <time.h>

#include <algorithm>
#include <atomic>
#include <cmath>

#include "base/Errors.h"

namespace base {
namespace {

constexpr std::string_view kDays[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
constexpr std::string_view kMonths[] = {"January", "February", "March",     "April",   "May",      "June",
                                        "July",    "August",   "September", "October", "November", "December"};

// Null stands for the system's clock.
std::atomic<Clock::Source> clockSource{nullptr};
// Shared by all HeldClocks, because a Source is a plain function and can't carry a time of its
// own.
std::atomic<int64_t> heldTicks{0};

TimeSpan FromUnits(double value, int64_t ticksPerUnit) {
  if (std::isnan(value)) throw ArgumentError("TimeSpan does not accept floating point Not-a-Number values.");
  const double ticks = std::round(value * static_cast<double>(ticksPerUnit));
  // The upper bound is excluded: 2^63 is a double, but one more than int64_t holds. Infinity,
  // which passes the test for NaN, ends here too.
  if (!(ticks >= -0x1p63 && ticks < 0x1p63)) ThrowTimeSpanRange();
  return TimeSpan(static_cast<int64_t>(ticks));
}

// How far local time is ahead of UTC at a UTC moment.
int64_t OffsetAt(int64_t utcTicks) {
  // OffsetAtLocal asks up to a day beyond either end of the range, hence the clamp.
  const int64_t ticks = std::clamp<int64_t>(utcTicks, 0, DateTime::MaxTicks) - DateTime::UnixEpochTicks;
  // Rounds down before 1970 as well: -1 tick is second -1, where plain division would give 0.
  const time_t seconds = ticks / TimeSpan::TicksPerSecond - (ticks % TimeSpan::TicksPerSecond < 0);
  tm parts;
  return localtime_r(&seconds, &parts) ? parts.tm_gmtoff * TimeSpan::TicksPerSecond : 0;
}

// The same for a local moment. Around a change of the clocks the later offset
// holds if it leads to a moment at which it is in force: so a time that occurs
// twice is the second one, and one that was skipped counts on from before.
int64_t OffsetAtLocal(int64_t localTicks) {
  const int64_t later = OffsetAt(localTicks + TimeSpan::TicksPerDay);
  // Take a zone that changes between +1 and +2 at 01:00 UTC. In autumn 02:30 occurs twice: later
  // is +1, and 01:30 UTC has +1, so the second one is meant. In spring 02:30 is skipped: later is
  // +2, but 00:30 UTC still has +1, so the day before decides and the moment is 01:30 UTC, or
  // 03:30 on the clock.
  return OffsetAt(localTicks - later) == later ? later : OffsetAt(localTicks - TimeSpan::TicksPerDay);
}

DateTime Shifted(DateTime time, int64_t ticks, DateTimeKind kind) {
  // Near the ends of the range a shift stops at the limit instead of throwing.
  return DateTime(std::clamp<int64_t>(time.Ticks() + ticks, 0, DateTime::MaxTicks), kind);
}

void AppendPadded(std::string& out, int64_t value, int width) {
  std::string digits = std::to_string(value);
  // The width is a minimum: 2024 in two places stays 2024, so callers shorten a value themselves.
  out.append(std::max(0, width - static_cast<int>(digits.size())), '0');
  out += digits;
}

// The fraction of a second in up to seven digits; without closing zeros if `trim`.
void AppendFraction(std::string& out, size_t start, int64_t ticks, int digits, bool trim) {
  if (digits > 7) throw FormatError();
  int64_t fraction = ticks % TimeSpan::TicksPerSecond;
  // Cuts without rounding: 1234567 in three digits is 123.
  for (int i = digits; i < 7; ++i) fraction /= 10;
  // Half a second with "FFF" goes from 500 to 50 to 5 and is written as one digit. A zero fraction
  // loses all its digits, and then the point before it goes as well, but only if this call wrote
  // it: `start` protects the caller's text.
  for (; trim && digits > 0 && fraction % 10 == 0; --digits) fraction /= 10;
  if (digits > 0)
    AppendPadded(out, fraction, digits);
  else if (out.size() > start && out.back() == '.')
    out.pop_back();
}

// Writes what stands for itself and hands over the runs of letters: `letter`
// returns false for one without a meaning, which is then written as it stands.
template <class Letter>
void WalkPattern(std::string& out, std::string_view pattern, Letter letter) {
  for (size_t i = 0; i < pattern.size();) {
    const char c = pattern[i];
    if (c == '\\') {
      if (i + 1 == pattern.size()) throw FormatError();
      out += pattern[i + 1];
      i += 2;
    } else if (c == '\'' || c == '"') {
      const size_t end = pattern.find(c, i + 1);
      if (end == std::string_view::npos) throw FormatError();
      out += pattern.substr(i + 1, end - i - 1);
      i = end + 1;
    } else if (c == '%') {
      ++i;  // only there so that "%d" isn't taken for the standard "d"
    } else {
      // "yyyy" arrives as one call with 'y' and 4. Characters such as ':' come this way too and
      // are written because the callback refuses them.
      const size_t run = std::min(pattern.find_first_not_of(c, i), pattern.size()) - i;
      if (!letter(c, static_cast<int>(run))) out.append(run, c);
      i += run;
    }
  }
}

std::string_view StandardPattern(char letter) {
  switch (letter) {
    case 'd':
      return "MM/dd/yyyy";
    case 'D':
      return "dddd, dd MMMM yyyy";
    case 'f':
      return "dddd, dd MMMM yyyy HH:mm";
    case 'F':
      return "dddd, dd MMMM yyyy HH:mm:ss";
    case 'g':
      return "MM/dd/yyyy HH:mm";
    case 'G':
      return "MM/dd/yyyy HH:mm:ss";
    case 'm':
    case 'M':
      return "MMMM dd";
    case 'o':
    case 'O':
      return "yyyy-MM-ddTHH:mm:ss.fffffffK";
    // GMT here and the Z of 'u' are fixed text; the value isn't converted to UTC for them.
    case 'r':
    case 'R':
      return "ddd, dd MMM yyyy HH:mm:ss 'GMT'";
    case 's':
      return "yyyy-MM-ddTHH:mm:ss";
    case 't':
      return "HH:mm";
    case 'T':
      return "HH:mm:ss";
    case 'u':
      return "yyyy-MM-dd HH:mm:ss'Z'";
    case 'y':
    case 'Y':
      return "yyyy MMMM";
  }
  throw FormatError();
}

// Takes a text apart from its start.
struct Reader {
  std::string_view rest;

  bool Take(char c) {
    if (rest.empty() || rest.front() != c) return false;
    rest.remove_prefix(1);
    return true;
  }
  void SkipBlanks() { rest.remove_prefix(std::min(rest.find_first_not_of(" \t\n\v\f\r"), rest.size())); }
  // A number of up to `most` digits; its count of digits, 0 if there is none.
  int Number(int& value, int most) {
    // Callers ask for eight digits at most, which an int holds.
    int digits = 0;
    value = 0;
    for (; digits < most && !rest.empty() && rest.front() >= '0' && rest.front() <= '9'; ++digits) {
      value = value * 10 + (rest.front() - '0');
      rest.remove_prefix(1);
    }
    return digits;
  }
  // The digits behind a point, as ticks; those beyond the seventh are dropped.
  bool Fraction(int& ticks) {
    const int digits = Number(ticks, 7);
    // ".5" reads 5 and is scaled to 5000000 ticks.
    for (int i = digits; i < 7; ++i) ticks *= 10;
    for (int ignored; Number(ignored, 1);) {
    }
    return digits > 0;
  }
  bool AtEnd() {
    SkipBlanks();
    return rest.empty();
  }
};

enum class Outcome { Good, Malformed, TooLarge };

Outcome Read(std::string_view text, TimeSpan& value) {
  // A failed read leaves zero behind, not the former value.
  value = {};
  Reader in{text};
  in.SkipBlanks();
  const bool negative = in.Take('-');
  int days = 0, hours = 0, minutes = 0, seconds = 0, fraction = 0;
  // The first number counts as days until a colon follows: "5" is five days, while "5:30" swaps it
  // into the hours.
  if (!in.Number(days, 8)) return Outcome::Malformed;
  if (!in.AtEnd()) {
    if (in.Take('.')) {
      if (!in.Number(hours, 2)) return Outcome::Malformed;
    } else {
      std::swap(days, hours);
    }
    if (!in.Take(':') || !in.Number(minutes, 2)) return Outcome::Malformed;
    if (in.Take(':')) {
      if (!in.Number(seconds, 2) || (in.Take('.') && !in.Fraction(fraction))) return Outcome::Malformed;
    }
    if (!in.AtEnd()) return Outcome::Malformed;
  }
  // Hours don't run over into days: "24:00" is too large, "1.00:00" is one day.
  if (hours > 23 || minutes > 59 || seconds > 59) return Outcome::TooLarge;
  // Summed up below zero, where the range is one tick longer.
  int64_t ticks = -(hours * TimeSpan::TicksPerHour + minutes * TimeSpan::TicksPerMinute + seconds * TimeSpan::TicksPerSecond + fraction);
  int64_t dayTicks;
  // "-10675199.02:48:05.4775808" comes to exactly INT64_MIN and is accepted. Without the minus
  // sign it is refused, since its negation doesn't fit.
  if (__builtin_mul_overflow(-days, TimeSpan::TicksPerDay, &dayTicks) || __builtin_add_overflow(ticks, dayTicks, &ticks) ||
      (!negative && ticks == INT64_MIN))
    return Outcome::TooLarge;
  value = TimeSpan(negative ? ticks : -ticks);
  return Outcome::Good;
}

}  // namespace

void ThrowTimeSpanRange() { throw OverflowError("TimeSpan overflowed because the duration is too long."); }
void ThrowDateTimeRange() { throw OutOfRangeError("value", "The parameters or their sum describe an un-representable DateTime."); }

TimeSpan TimeSpan::FromDays(double value) { return FromUnits(value, TicksPerDay); }
TimeSpan TimeSpan::FromHours(double value) { return FromUnits(value, TicksPerHour); }
TimeSpan TimeSpan::FromMinutes(double value) { return FromUnits(value, TicksPerMinute); }
TimeSpan TimeSpan::FromSeconds(double value) { return FromUnits(value, TicksPerSecond); }
TimeSpan TimeSpan::FromMilliseconds(double value) { return FromUnits(value, TicksPerMillisecond); }

void AppendText(std::string& out, const TimeSpan& value, std::string_view pattern) {
  // Without a sign, which the lowest span needs; patterns don't show it.
  const uint64_t ticks = value.Ticks() < 0 ? 0 - static_cast<uint64_t>(value.Ticks()) : static_cast<uint64_t>(value.Ticks());
  const uint64_t days = ticks / TimeSpan::TicksPerDay;
  if (pattern.empty() || pattern == "c") {
    if (value.Ticks() < 0) out += '-';
    // Days and fraction appear only if they aren't zero: 90 seconds give "00:01:30".
    pattern = days > 0                           ? ticks % TimeSpan::TicksPerSecond ? "d.hh:mm:ss.fffffff" : "d.hh:mm:ss"
              : ticks % TimeSpan::TicksPerSecond ? "hh:mm:ss.fffffff"
                                                 : "hh:mm:ss";
  } else if (pattern.size() == 1) {
    // A lone letter would name a standard pattern, and "c" is the only one for spans. A single
    // part needs the percent sign, as in "%h".
    throw FormatError();
  }
  const size_t start = out.size();
  WalkPattern(out, pattern, [&](char c, int run) {
    switch (c) {
      case 'd':
        AppendPadded(out, days, run);
        return true;
      case 'h':
        AppendPadded(out, ticks / TimeSpan::TicksPerHour % 24, run);
        return true;
      case 'm':
        AppendPadded(out, ticks / TimeSpan::TicksPerMinute % 60, run);
        return true;
      case 's':
        AppendPadded(out, ticks / TimeSpan::TicksPerSecond % 60, run);
        return true;
      case 'f':
      case 'F':
        AppendFraction(out, start, ticks % TimeSpan::TicksPerSecond, run, c == 'F');
        return true;
    }
    return false;
  });
}

std::string TimeSpan::ToString(std::string_view pattern) const {
  std::string out;
  AppendText(out, *this, pattern);
  return out;
}

bool TryParse(std::string_view text, TimeSpan& value) { return Read(text, value) == Outcome::Good; }

TimeSpan TimeSpan::Parse(std::string_view text) {
  TimeSpan value;
  const Outcome outcome = Read(text, value);
  if (outcome == Outcome::Malformed) throw FormatError("String was not recognized as a valid TimeSpan.");
  if (outcome == Outcome::TooLarge) throw OverflowError("The TimeSpan could not be parsed because a part of it is out of range.");
  return value;
}

DateTime DateTime::UtcNow() {
  // Read once into a local, so that a clock replaced between the test and the call can't leave a
  // null pointer to call.
  if (Clock::Source source = clockSource) return DateTime(source(), DateTimeKind::Utc);
  timespec now;
  clock_gettime(CLOCK_REALTIME, &now);
  return DateTime(UnixEpochTicks + now.tv_sec * TimeSpan::TicksPerSecond + now.tv_nsec / 100, DateTimeKind::Utc);
}

DateTime DateTime::Now() { return UtcNow().ToLocalTime(); }

DateTime::DateParts DateTime::Parts() const noexcept {
  // Years start in March here, so that the leap day is a year's last.
  const int days = static_cast<int>(ticks_ / TimeSpan::TicksPerDay) + 306;  // since 0000-03-01
  // 400 years have 146097 days and four years 1461; the 3 added to the fourfold count puts the
  // longer century or year last.
  const int century = (4 * days + 3) / 146097;
  const int dayOfCentury = days - century * 146097 / 4;
  const int yearOfCentury = (4 * dayOfCentury + 3) / 1461;
  const int dayOfYear = dayOfCentury - yearOfCentury * 1461 / 4;
  // Five months from March on have 153 days together, and the division follows their pattern of 31
  // and 30. For 0001-01-01, dayOfYear is 306 and month (1530 + 2) / 153 = 10, which is January of
  // the next year, with day 306 - 306 + 1 = 1.
  const int month = (5 * dayOfYear + 2) / 153;  // 0 is March
  return {century * 100 + yearOfCentury + (month >= 10), month < 10 ? month + 3 : month - 9, dayOfYear - (153 * month + 2) / 5 + 1};
}

int DateTime::DayOfYear() const noexcept { return static_cast<int>(ticks_ / TimeSpan::TicksPerDay) - DaysBefore(Year(), 1) + 1; }

DateTime DateTime::AddMonths(int months) const {
  const DateParts parts = Parts();
  const int64_t month = int64_t{parts.year} * 12 + parts.month - 1 + months;
  // January of year 1 is 12 and December 9999 is 119999. The sum is 64 bits wide, so any int can
  // be added before this test.
  if (month < 12 || month >= 120000) ThrowDateTimeRange();
  const int newYear = static_cast<int>(month / 12), newMonth = static_cast<int>(month % 12) + 1;
  // The day is cut to the length of the new month: January 31 plus one month is the last day of
  // February.
  return DateTime(newYear, newMonth, std::min(parts.day, DaysInMonth(newYear, newMonth)), 0, 0, 0, kind_) + TimeOfDay();
}

DateTime DateTime::AddYears(int years) const {
  // Tested before the multiplication, which could overflow an int; a larger step would leave the
  // range anyway.
  if (std::abs(int64_t{years}) > 9999) ThrowDateTimeRange();
  return AddMonths(years * 12);
}

DateTime DateTime::ToUniversalTime() const {
  // An unspecified time counts as local here, but as UTC in ToLocalTime.
  return kind_ == DateTimeKind::Utc ? *this : Shifted(*this, -OffsetAtLocal(ticks_), DateTimeKind::Utc);
}
DateTime DateTime::ToLocalTime() const {
  return kind_ == DateTimeKind::Local ? *this : Shifted(*this, OffsetAt(ticks_), DateTimeKind::Local);
}

void AppendText(std::string& out, const DateTime& value, std::string_view pattern) {
  if (pattern.empty()) pattern = "G";
  if (pattern.size() == 1) pattern = StandardPattern(pattern[0]);
  const size_t start = out.size();
  auto number = [&](int part, int run) { AppendPadded(out, part, std::min(run, 2)); };
  // Three letters give the short name, such as "Mar", and more give the whole.
  auto name = [&](std::string_view text, int run) { out += text.substr(0, run == 3 ? 3 : text.size()); };
  auto offset = [&](int run) {
    const int64_t ahead = value.Kind() == DateTimeKind::Utc ? 0 : OffsetAtLocal(value.Ticks());
    // An offset of 330 minutes becomes 5 and 30: "z" writes +5, "zz" +05 and "zzz" +05:30.
    const int64_t minutes = std::abs(ahead) / TimeSpan::TicksPerMinute;
    out += ahead < 0 ? '-' : '+';
    number(static_cast<int>(minutes / 60), run);
    if (run < 3) return;
    out += ':';
    number(static_cast<int>(minutes % 60), 2);
  };
  WalkPattern(out, pattern, [&](char c, int run) {
    switch (c) {
      case 'y':
        // For 2024 "yy" gives 24, "yyy" 2024 and "yyyyy" 02024.
        AppendPadded(out, run < 3 ? value.Year() % 100 : value.Year(), run);
        return true;
      case 'M':
        run < 3 ? number(value.Month(), run) : name(kMonths[value.Month() - 1], run);
        return true;
      case 'd':
        run < 3 ? number(value.Day(), run) : name(kDays[static_cast<int>(value.DayOfWeek())], run);
        return true;
      case 'H':
        number(value.Hour(), run);
        return true;
      case 'h':
        // Hour 0 gives 11 % 12 + 1 = 12, and hour 13 gives 24 % 12 + 1 = 1.
        number((value.Hour() + 11) % 12 + 1, run);
        return true;
      case 'm':
        number(value.Minute(), run);
        return true;
      case 's':
        number(value.Second(), run);
        return true;
      case 'f':
      case 'F':
        AppendFraction(out, start, value.Ticks(), run, c == 'F');
        return true;
      case 't':
        out += std::string_view(value.Hour() < 12 ? "AM" : "PM").substr(0, run);
        return true;
      case 'z':
        offset(run);
        return true;
      case 'K':
        // An unspecified time gets no suffix, and TryParse reads a text without one as unspecified
        // again.
        if (value.Kind() == DateTimeKind::Utc) out += 'Z';
        if (value.Kind() == DateTimeKind::Local) offset(3);
        return true;
    }
    return false;
  });
}

std::string DateTime::ToString(std::string_view pattern) const {
  std::string out;
  AppendText(out, *this, pattern);
  return out;
}

bool TryParse(std::string_view text, DateTime& value) {
  value = {};
  Reader in{text};
  in.SkipBlanks();
  int year, month, day;
  // The count of digits decides the order: four mean year, month, day; one or two mean month, day,
  // year.
  const int digits = in.Number(year, 4);
  const char separator = in.rest.starts_with('/') ? '/' : '-';
  if (!digits || !in.Take(separator) || !in.Number(month, 2) || !in.Take(separator)) return false;
  if (digits == 4) {
    if (!in.Number(day, 2)) return false;
  } else {
    // "3/14/2024" has put 3 into year and 14 into month, so both move on before the real year is
    // read.
    day = month;
    month = year;
    if (digits > 2 || in.Number(year, 4) != 4) return false;
  }
  int hour = 0, minute = 0, second = 0, fraction = 0, zoneHours = 0, zoneMinutes = 0;
  bool zone = false, west = false;
  DateTimeKind kind = DateTimeKind::Unspecified;
  // Noted before AtEnd skips the blanks. Exactly one of 'T' and a space must stand before the
  // time, so "T 10:00" fails, as does a time that follows directly.
  const bool joined = in.Take('T'), apart = in.rest.starts_with(' ');
  if (joined || !in.AtEnd()) {
    if (joined == apart || !in.Number(hour, 2) || !in.Take(':') || !in.Number(minute, 2)) return false;
    if (in.Take(':') && (!in.Number(second, 2) || (in.Take('.') && !in.Fraction(fraction)))) return false;
    in.SkipBlanks();
    if (in.Take('Z')) {
      kind = DateTimeKind::Utc;
    } else if ((west = in.Take('-')) || in.Take('+')) {
      zone = true;
      if (in.Number(zoneHours, 2) != 2) return false;
      // The colon is optional, and so are the minutes: "+05:30", "+0530" and "+05" are all read.
      in.Take(':');
      if (!in.rest.empty() && in.Number(zoneMinutes, 2) != 2) return false;
    }
    if (!in.AtEnd()) return false;
  }
  // The month is tested before DaysInMonth is asked about it.
  if (year < 1 || month < 1 || month > 12 || day < 1 || day > DateTime::DaysInMonth(year, month) || hour > 23 || minute > 59 ||
      second > 59 || zoneHours > 14 || zoneMinutes > 59)
    return false;
  DateTime read = DateTime(year, month, day, hour, minute, second, kind) + TimeSpan(fraction);
  if (zone) {
    // West of Greenwich the clock is behind, so "-05:00" adds five hours to reach UTC. The result
    // is then local time, whereas a text with 'Z' stays UTC.
    const int64_t utc = read.Ticks() - TimeSpan(zoneHours, zoneMinutes, 0).Ticks() * (west ? -1 : 1);
    if (utc < 0 || utc > DateTime::MaxTicks) return false;
    read = DateTime(utc, DateTimeKind::Utc).ToLocalTime();
  }
  value = read;
  return true;
}

DateTime DateTime::Parse(std::string_view text) {
  DateTime value;
  if (!TryParse(text, value)) throw FormatError("String was not recognized as a valid DateTime.");
  return value;
}

// Hands back the former source, so that the caller can restore it.
Clock::Source Clock::Replace(Source source) noexcept { return clockSource.exchange(source); }

HeldClock::HeldClock(DateTime utc) {
  // The ticks go in first; otherwise a reader could see the new source with an old time.
  Set(utc);
  before_ = Clock::Replace([] { return heldTicks.load(); });
}
// Nested clocks must end in reverse order. As they share heldTicks, the outer one goes on from the
// last time of the inner.
HeldClock::~HeldClock() { Clock::Replace(before_); }
void HeldClock::Set(DateTime utc) noexcept { heldTicks = utc.Ticks(); }
void HeldClock::Advance(TimeSpan span) { heldTicks += span.Ticks(); }

}  // namespace base
