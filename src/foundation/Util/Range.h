// A closed interval of two numbers that stay in order: Range<int32_t> or Range<double>.
#pragma once

#include <iosfwd>
#include <type_traits>

#include "base/Str.h"

namespace Util {

// To the nearest one, halves to the even one. OverflowError if there is none.
int32_t RoundToInt32(double value);

template <class T>
struct Range {
  static_assert(std::is_same_v<T, int32_t> || std::is_same_v<T, double>);

  T min{}, max{};

  constexpr Range() noexcept = default;
  constexpr explicit Range(T value) noexcept : min(value), max(value) {}
  constexpr Range(T min_, T max_) noexcept { SetRange(min_, max_); }
  constexpr void SetRange(T min_, T max_) noexcept {
    const bool ordered = IsOrdered(min_, max_);
    min = ordered ? min_ : max_;
    max = ordered ? max_ : min_;
  }

  constexpr bool Inside(T value) const noexcept { return IsOrdered(min, value) && IsOrdered(value, max); }
  // Of a squared value, between the squares of the ends.
  bool SqrInside(T value) const { return IsOrdered(Multiply(min, min), value) && IsOrdered(value, Multiply(max, max)); }

  // Computed as reals, then rounded to T; the ends are put in order again.
  friend Range operator*(Range a, double factor) { return {Multiply(a.min, factor), Multiply(a.max, factor)}; }
  friend Range operator*(Range a, Range b) { return {Multiply(a.min, b.min), Multiply(a.max, b.max)}; }
  friend Range operator+(Range a, double summand) { return {Add(a.min, summand), Add(a.max, summand)}; }
  friend Range operator+(Range a, Range b) { return {Add(a.min, b.min), Add(a.max, b.max)}; }
  friend constexpr bool operator==(Range a, Range b) noexcept = default;

  Str ToString() const;  // [0.5, 12]

 private:
  // NaN comes before every number.
  static constexpr bool IsOrdered(T a, T b) noexcept { return a <= b || a != a; }
  static T Convert(double value) {
    if constexpr (std::is_same_v<T, double>) {
      return value;
    } else {
      return RoundToInt32(value);
    }
  }
  static T Multiply(double a, double b) { return Convert(a * b); }
  static T Add(double a, double b) { return Convert(a + b); }
};

extern template struct Range<int32_t>;
extern template struct Range<double>;

template <class T>
void AppendText(std::string& out, Range<T> value, std::string_view) {
  out += value.ToString().view();
}

}  // namespace Util
