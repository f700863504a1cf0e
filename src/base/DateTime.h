// Spans and moments in ticks of 100 ns. A moment knows whether it is UTC, local
// time or neither, but nothing converts it or asks for its kind unless told to:
// comparison and subtraction go by the ticks alone.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/Enum.h"

namespace base {

ENUM(DateTimeKind, int32_t, Unspecified, Utc, Local);
ENUM(DayOfWeek, int32_t, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday);

[[noreturn]] void ThrowTimeSpanRange();
[[noreturn]] void ThrowDateTimeRange();

class TimeSpan {
 public:
  static constexpr int64_t TicksPerMillisecond = 10'000, TicksPerSecond = 1000 * TicksPerMillisecond, TicksPerMinute = 60 * TicksPerSecond,
                           TicksPerHour = 60 * TicksPerMinute, TicksPerDay = 24 * TicksPerHour;
  static const TimeSpan Zero, MinValue, MaxValue;

  constexpr TimeSpan() noexcept = default;
  constexpr explicit TimeSpan(int64_t ticks) noexcept : ticks_(ticks) {}
  constexpr TimeSpan(int hours, int minutes, int seconds) : TimeSpan(0, hours, minutes, seconds) {}
  constexpr TimeSpan(int days, int hours, int minutes, int seconds, int milliseconds = 0) {
    const int64_t total = (((int64_t{days} * 24 + hours) * 60 + minutes) * 60 + seconds) * 1000 + milliseconds;
    if (__builtin_mul_overflow(total, TicksPerMillisecond, &ticks_)) ThrowTimeSpanRange();
  }
  // To the nearest tick; OverflowError if it doesn't fit.
  static TimeSpan FromDays(double value);
  static TimeSpan FromHours(double value);
  static TimeSpan FromMinutes(double value);
  static TimeSpan FromSeconds(double value);
  static TimeSpan FromMilliseconds(double value);

  constexpr int64_t Ticks() const noexcept { return ticks_; }
  // The parts of the text form; all are negative in a negative span.
  constexpr int Days() const noexcept { return static_cast<int>(ticks_ / TicksPerDay); }
  constexpr int Hours() const noexcept { return static_cast<int>(ticks_ / TicksPerHour % 24); }
  constexpr int Minutes() const noexcept { return static_cast<int>(ticks_ / TicksPerMinute % 60); }
  constexpr int Seconds() const noexcept { return static_cast<int>(ticks_ / TicksPerSecond % 60); }
  constexpr int Milliseconds() const noexcept { return static_cast<int>(ticks_ / TicksPerMillisecond % 1000); }
  constexpr double TotalDays() const noexcept { return static_cast<double>(ticks_) / TicksPerDay; }
  constexpr double TotalHours() const noexcept { return static_cast<double>(ticks_) / TicksPerHour; }
  constexpr double TotalMinutes() const noexcept { return static_cast<double>(ticks_) / TicksPerMinute; }
  constexpr double TotalSeconds() const noexcept { return static_cast<double>(ticks_) / TicksPerSecond; }
  constexpr double TotalMilliseconds() const noexcept { return static_cast<double>(ticks_) / TicksPerMillisecond; }

  constexpr TimeSpan operator-() const { return TimeSpan() - *this; }
  friend constexpr TimeSpan operator+(TimeSpan a, TimeSpan b) {
    if (__builtin_add_overflow(a.ticks_, b.ticks_, &a.ticks_)) ThrowTimeSpanRange();
    return a;
  }
  friend constexpr TimeSpan operator-(TimeSpan a, TimeSpan b) {
    if (__builtin_sub_overflow(a.ticks_, b.ticks_, &a.ticks_)) ThrowTimeSpanRange();
    return a;
  }
  constexpr TimeSpan& operator+=(TimeSpan other) { return *this = *this + other; }
  constexpr TimeSpan& operator-=(TimeSpan other) { return *this = *this - other; }
  friend constexpr auto operator<=>(TimeSpan, TimeSpan) noexcept = default;

  // "[-][d.]hh:mm:ss[.fffffff]", or a pattern: "mm\:ss", "hh\:mm\:ss\.fff".
  std::string ToString(std::string_view pattern = {}) const;
  // Reads that form, also without seconds ("1.02:30") and as whole days ("5").
  static TimeSpan Parse(std::string_view text);

 private:
  int64_t ticks_ = 0;
};

inline constexpr TimeSpan TimeSpan::Zero, TimeSpan::MinValue{INT64_MIN}, TimeSpan::MaxValue{INT64_MAX};

// From 0001-01-01 to the end of the year 9999; what leads beyond is an OutOfRangeError.
class DateTime {
 public:
  static constexpr int64_t MaxTicks = 3'155'378'975'999'999'999, UnixEpochTicks = 621'355'968'000'000'000;
  static const DateTime MinValue, MaxValue;

  constexpr DateTime() noexcept = default;
  constexpr explicit DateTime(int64_t ticks, DateTimeKind kind = DateTimeKind::Unspecified) : ticks_(ticks), kind_(kind) {
    if (ticks < 0 || ticks > MaxTicks) ThrowDateTimeRange();
  }
  constexpr DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
                     DateTimeKind kind = DateTimeKind::Unspecified)
      : DateTime(year, month, day, hour, minute, second, 0, kind) {}
  constexpr DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond,
                     DateTimeKind kind = DateTimeKind::Unspecified)
      : kind_(kind) {
    if (year < 1 || year > 9999 || month < 1 || month > 12 || day < 1 || day > DaysInMonth(year, month) || hour < 0 || hour > 23 ||
        minute < 0 || minute > 59 || second < 0 || second > 59 || millisecond < 0 || millisecond > 999)
      ThrowDateTimeRange();
    ticks_ = TimeSpan(DaysBefore(year, month) + day - 1, hour, minute, second, millisecond).Ticks();
  }

  static DateTime UtcNow();
  static DateTime Now();

  constexpr int64_t Ticks() const noexcept { return ticks_; }
  constexpr DateTimeKind Kind() const noexcept { return kind_; }
  int Year() const noexcept { return Parts().year; }
  int Month() const noexcept { return Parts().month; }
  int Day() const noexcept { return Parts().day; }
  int DayOfYear() const noexcept;
  constexpr int Hour() const noexcept { return TimeOfDay().Hours(); }
  constexpr int Minute() const noexcept { return TimeOfDay().Minutes(); }
  constexpr int Second() const noexcept { return TimeOfDay().Seconds(); }
  constexpr int Millisecond() const noexcept { return TimeOfDay().Milliseconds(); }
  constexpr base::DayOfWeek DayOfWeek() const noexcept { return static_cast<base::DayOfWeek>((ticks_ / TimeSpan::TicksPerDay + 1) % 7); }
  constexpr DateTime Date() const noexcept { return DateTime(ticks_ - ticks_ % TimeSpan::TicksPerDay, kind_); }
  constexpr TimeSpan TimeOfDay() const noexcept { return TimeSpan(ticks_ % TimeSpan::TicksPerDay); }

  DateTime AddDays(double value) const { return *this + TimeSpan::FromDays(value); }
  DateTime AddHours(double value) const { return *this + TimeSpan::FromHours(value); }
  DateTime AddMinutes(double value) const { return *this + TimeSpan::FromMinutes(value); }
  DateTime AddSeconds(double value) const { return *this + TimeSpan::FromSeconds(value); }
  DateTime AddMilliseconds(double value) const { return *this + TimeSpan::FromMilliseconds(value); }
  // A day that the month doesn't have becomes its last one.
  DateTime AddMonths(int months) const;
  DateTime AddYears(int years) const;
  // A sum beyond the ticks' own range comes out negative, and so is refused too.
  friend constexpr DateTime operator+(DateTime a, TimeSpan b) {
    return DateTime(static_cast<int64_t>(static_cast<uint64_t>(a.ticks_) + static_cast<uint64_t>(b.Ticks())), a.kind_);
  }
  friend constexpr DateTime operator-(DateTime a, TimeSpan b) {
    return DateTime(static_cast<int64_t>(static_cast<uint64_t>(a.ticks_) - static_cast<uint64_t>(b.Ticks())), a.kind_);
  }
  friend constexpr TimeSpan operator-(DateTime a, DateTime b) noexcept { return TimeSpan(a.ticks_ - b.ticks_); }
  constexpr DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
  constexpr DateTime& operator-=(TimeSpan span) { return *this = *this - span; }
  friend constexpr bool operator==(DateTime a, DateTime b) noexcept { return a.ticks_ == b.ticks_; }
  friend constexpr auto operator<=>(DateTime a, DateTime b) noexcept { return a.ticks_ <=> b.ticks_; }

  // A moment of no kind is taken for local time by the first, for UTC by the second.
  // Local times that occur twice as clocks go back mean the second time.
  DateTime ToUniversalTime() const;
  DateTime ToLocalTime() const;

  // "MM/dd/yyyy HH:mm:ss"; a standard letter: "s" (sortable), "o" (reads back as
  // it was, kind and all), "t" (HH:mm) and so on; or a pattern: "yyyyMMdd_HHmmss".
  std::string ToString(std::string_view pattern = {}) const;
  // Reads the forms without names: "2021-05-01", "2021-05-01 12:00", also with
  // "T", seconds and their fraction, "/" for "-", and "05/01/2021" for the date.
  // "Z" behind the time makes it UTC; an offset makes it the same moment in local time.
  static DateTime Parse(std::string_view text);

  static constexpr bool IsLeapYear(int year) noexcept { return year % 4 == 0 && (year % 100 != 0 || year % 400 == 0); }
  static constexpr int DaysInMonth(int year, int month) noexcept {
    return month == 2 ? (IsLeapYear(year) ? 29 : 28) : 30 + ((month + month / 8) & 1);
  }

 private:
  struct DateParts {
    int year, month, day;
  };
  DateParts Parts() const noexcept;
  // Days from 0001-01-01 to the month's first.
  static constexpr int DaysBefore(int year, int month) noexcept {
    const int past = year - 1;
    int days = past * 365 + past / 4 - past / 100 + past / 400;
    for (int m = 1; m < month; ++m) days += DaysInMonth(year, m);
    return days;
  }

  int64_t ticks_ = 0;
  DateTimeKind kind_ = DateTimeKind::Unspecified;
};

inline constexpr DateTime DateTime::MinValue, DateTime::MaxValue{DateTime::MaxTicks};

// False, and a value of zero, where Parse throws.
bool TryParse(std::string_view text, TimeSpan& value);
bool TryParse(std::string_view text, DateTime& value);

// For Format: "{0:yyyy-MM-dd}".
void AppendText(std::string& out, const TimeSpan& value, std::string_view pattern);
void AppendText(std::string& out, const DateTime& value, std::string_view pattern);

// Where the moment comes from that UtcNow and Now give.
struct Clock {
  using Source = int64_t (*)();  // the UTC moment's ticks; called from any thread
  // Returns the source until now; null stands for the system's clock.
  static Source Replace(Source source) noexcept;
};

// Holds the clock at a UTC moment while it lives; for tests, one at a time.
class HeldClock {
 public:
  explicit HeldClock(DateTime utc);
  HeldClock(const HeldClock&) = delete;
  ~HeldClock();
  void Set(DateTime utc) noexcept;
  void Advance(TimeSpan span);

 private:
  Clock::Source before_;
};

}  // namespace base

using namespace base;
