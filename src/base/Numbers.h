// Reading, writing and rounding of numbers in the system's exact forms, the
// same on every machine and under every locale.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace base {

constexpr bool IsDigit(char c) noexcept { return c >= '0' && c <= '9'; }

// White space (U+0009-000D and the space) may stand around a number, a sign
// before it. Reals also take an exponent, "," after any digit before the point
// ("1,200.5", but "1,2" is 12 too) and exactly NaN, Infinity and -Infinity; what
// is too small for the type reads as 0. False, and a value of 0, where the text
// is no number or the type can't hold it.
bool TryParse(std::string_view text, int32_t& value) noexcept;
bool TryParse(std::string_view text, int64_t& value) noexcept;
bool TryParse(std::string_view text, uint32_t& value) noexcept;
bool TryParse(std::string_view text, uint64_t& value) noexcept;
bool TryParse(std::string_view text, float& value);
bool TryParse(std::string_view text, double& value);

// The same, but throw FormatError or OverflowError.
int32_t ParseInt32(std::string_view text);
int64_t ParseInt64(std::string_view text);
uint32_t ParseUInt32(std::string_view text);
uint64_t ParseUInt64(std::string_view text);
float ParseFloat(std::string_view text);
double ParseDouble(std::string_view text);

// 15 significant digits (7 for a float), without closing zeros: 0.1, 1E+20,
// 1.5E-07. Vectors, ranges and lists are written so. -0 is "0".
void AppendG15(std::string& out, double value);
void AppendG7(std::string& out, float value);
std::string G15(double value);
std::string G7(float value);

// The same if it reads back as the same value, else 17 digits (9 for a float):
// 1/3 is 0.33333333333333331. Property values are written so. -0 is "-0".
void AppendR(std::string& out, double value);
void AppendR(std::string& out, float value);
std::string R(double value);
std::string R(float value);

// Cuts off the fraction. Values beyond the type's range become its nearest value,
// NaN becomes 0; a plain cast is undefined there.
constexpr int32_t ToInt(double value) noexcept {
  return value >= 0x1p31 ? INT32_MAX : value > -0x1p31 ? static_cast<int32_t>(value) : value != value ? 0 : INT32_MIN;
}
constexpr int64_t ToInt64(double value) noexcept {
  return value >= 0x1p63 ? INT64_MAX : value > -0x1p63 ? static_cast<int64_t>(value) : value != value ? 0 : INT64_MIN;
}
constexpr uint32_t ToUInt(double value) noexcept { return value >= 0x1p32 ? UINT32_MAX : value > 0 ? static_cast<uint32_t>(value) : 0; }
constexpr uint64_t ToUInt64(double value) noexcept { return value >= 0x1p64 ? UINT64_MAX : value > 0 ? static_cast<uint64_t>(value) : 0; }

// To the nearest value with so many decimals (0 to 15); halves go to the even one.
double RoundHalfEven(double value, int digits = 0);

}  // namespace base

using namespace base;
