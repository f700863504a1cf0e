#include "base/Numbers.h"

#include <charconv>
#include <cmath>
#include <limits>

#include "base/Errors.h"

namespace base {
namespace {

enum class Outcome { Good, Malformed, TooLarge };

bool IsBlank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

std::string_view WithoutBlanks(std::string_view text) {
  while (!text.empty() && IsBlank(text.front())) text.remove_prefix(1);
  while (!text.empty() && IsBlank(text.back())) text.remove_suffix(1);
  return text;
}

template <class T>
Outcome ReadInteger(std::string_view text, T& value) noexcept {
  value = 0;
  text = WithoutBlanks(text);
  bool negative = !text.empty() && text.front() == '-';
  if (negative || (!text.empty() && text.front() == '+')) text.remove_prefix(1);
  if (text.empty()) return Outcome::Malformed;
  T sum = 0;
  bool fits = true;
  for (char c : text) {
    if (!IsDigit(c)) return Outcome::Malformed;
    T digit = static_cast<T>(c - '0');
    // Counts down for a negative number, so that the lowest value fits and an
    // unsigned type takes "-0" but nothing below.
    fits = fits && !__builtin_mul_overflow(sum, T{10}, &sum) &&
           !(negative ? __builtin_sub_overflow(sum, digit, &sum) : __builtin_add_overflow(sum, digit, &sum));
  }
  if (!fits) return Outcome::TooLarge;
  value = sum;
  return Outcome::Good;
}

// The result of the grammar scan of a real.
struct RealScan {
  bool good = false, groups = false;
  bool belowOne = true;  // the number's magnitude, exponent included
};

RealScan ScanReal(std::string_view text) {
  RealScan scan;
  size_t i = 0, size = text.size();
  bool digits = false, nonZero = false;
  int64_t magnitude = 0;  // of the first digit that isn't 0: 1 for 1 to 9, 0 for 0.1
  for (; i < size && (IsDigit(text[i]) || (digits && text[i] == ',')); ++i) {
    if (text[i] == ',') {
      scan.groups = true;
      continue;
    }
    digits = true;
    nonZero = nonZero || text[i] != '0';
    if (nonZero) ++magnitude;
  }
  if (i < size && text[i] == '.') {
    for (++i; i < size && IsDigit(text[i]); ++i) {
      digits = true;
      nonZero = nonZero || text[i] != '0';
      if (!nonZero) --magnitude;
    }
  }
  if (!digits) return scan;
  if (i < size && (text[i] == 'e' || text[i] == 'E')) {
    ++i;
    bool negative = i < size && text[i] == '-';
    if (negative || (i < size && text[i] == '+')) ++i;
    if (i == size) return scan;
    int64_t exponent = 0;
    for (; i < size && IsDigit(text[i]); ++i)
      if (exponent < int64_t{1} << 50) exponent = exponent * 10 + (text[i] - '0');
    magnitude += negative ? -exponent : exponent;
  }
  scan.good = i == size;
  scan.belowOne = magnitude <= 0;
  return scan;
}

template <class T>
Outcome ReadReal(std::string_view text, T& value) {
  value = 0;
  text = WithoutBlanks(text);
  bool negative = !text.empty() && text.front() == '-';
  std::string_view digits = text;
  if (negative || (!text.empty() && text.front() == '+')) digits.remove_prefix(1);
  RealScan scan = ScanReal(digits);
  if (!scan.good) {
    if (text == "NaN")
      value = std::numeric_limits<T>::quiet_NaN();
    else if (text == "Infinity" || text == "-Infinity")
      value = negative ? -std::numeric_limits<T>::infinity() : std::numeric_limits<T>::infinity();
    else
      return Outcome::Malformed;
    return Outcome::Good;
  }
  std::string plain;
  if (scan.groups) {
    for (char c : digits)
      if (c != ',') plain += c;
    digits = plain;
  }
  T read = 0;
  if (std::from_chars(digits.data(), digits.data() + digits.size(), read).ec == std::errc::result_out_of_range) {
    if (!scan.belowOne) return Outcome::TooLarge;
    read = 0;
  }
  value = negative ? -read : read;
  return Outcome::Good;
}

template <class T>
T OrThrow(Outcome outcome, T value, const char* tooLarge) {
  if (outcome == Outcome::Malformed) throw FormatError();
  if (outcome == Outcome::TooLarge) throw OverflowError(tooLarge);
  return value;
}

// The shape of %.{digits}G.
template <class T>
std::string_view General(char (&buffer)[40], T value, int digits) {
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
  char* end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::general, digits).ptr;
  for (char* p = buffer; p != end; ++p)
    if (*p == 'e') *p = 'E';
  return {buffer, static_cast<size_t>(end - buffer)};
}

// Most reals in tables and packets are small whole numbers, for which every
// form is the same and an integer's is many times quicker to make.
template <class T>
bool AppendWhole(std::string& out, T value, T limit) {
  if (!(value > -limit && value < limit)) return false;
  int64_t whole = static_cast<int64_t>(value);
  if (static_cast<T>(whole) != value || (whole == 0 && std::signbit(value))) return false;
  char buffer[24];
  out.append(buffer, std::to_chars(buffer, buffer + sizeof buffer, whole).ptr);
  return true;
}

template <class T>
void AppendShort(std::string& out, T value, int digits, T limit) {
  if (value == 0) value = 0;
  if (AppendWhole(out, value, limit)) return;
  char buffer[40];
  out += General(buffer, value, digits);
}

template <class T>
void AppendExact(std::string& out, T value, int digits, int allDigits, T limit) {
  if (AppendWhole(out, value, limit)) return;
  char buffer[40];
  std::string_view text = General(buffer, value, digits);
  if (std::isfinite(value)) {
    T back = 0;
    // Rounding up to 15 digits can leave the type's range, which reads as a failure.
    if (std::from_chars(text.data(), text.data() + text.size(), back).ec != std::errc() || back != value)
      text = General(buffer, value, allDigits);
  }
  out += text;
}

}  // namespace

bool TryParse(std::string_view text, int32_t& value) noexcept { return ReadInteger(text, value) == Outcome::Good; }
bool TryParse(std::string_view text, int64_t& value) noexcept { return ReadInteger(text, value) == Outcome::Good; }
bool TryParse(std::string_view text, uint32_t& value) noexcept { return ReadInteger(text, value) == Outcome::Good; }
bool TryParse(std::string_view text, uint64_t& value) noexcept { return ReadInteger(text, value) == Outcome::Good; }
bool TryParse(std::string_view text, float& value) { return ReadReal(text, value) == Outcome::Good; }
bool TryParse(std::string_view text, double& value) { return ReadReal(text, value) == Outcome::Good; }

int32_t ParseInt32(std::string_view text) {
  int32_t value;
  Outcome outcome = ReadInteger(text, value);
  return OrThrow(outcome, value, "Value was either too large or too small for an Int32.");
}
int64_t ParseInt64(std::string_view text) {
  int64_t value;
  Outcome outcome = ReadInteger(text, value);
  return OrThrow(outcome, value, "Value was either too large or too small for an Int64.");
}
uint32_t ParseUInt32(std::string_view text) {
  uint32_t value;
  Outcome outcome = ReadInteger(text, value);
  return OrThrow(outcome, value, "Value was either too large or too small for a UInt32.");
}
uint64_t ParseUInt64(std::string_view text) {
  uint64_t value;
  Outcome outcome = ReadInteger(text, value);
  return OrThrow(outcome, value, "Value was either too large or too small for a UInt64.");
}
float ParseFloat(std::string_view text) {
  float value;
  Outcome outcome = ReadReal(text, value);
  return OrThrow(outcome, value, "Value was either too large or too small for a Single.");
}
double ParseDouble(std::string_view text) {
  double value;
  Outcome outcome = ReadReal(text, value);
  return OrThrow(outcome, value, "Value was either too large or too small for a Double.");
}

void AppendG15(std::string& out, double value) { AppendShort(out, value, 15, 1e15); }
void AppendG7(std::string& out, float value) { AppendShort(out, value, 7, 1e7f); }
void AppendR(std::string& out, double value) { AppendExact(out, value, 15, 17, 1e15); }
void AppendR(std::string& out, float value) { AppendExact(out, value, 7, 9, 1e7f); }

std::string G15(double value) {
  std::string out;
  AppendG15(out, value);
  return out;
}
std::string G7(float value) {
  std::string out;
  AppendG7(out, value);
  return out;
}
std::string R(double value) {
  std::string out;
  AppendR(out, value);
  return out;
}
std::string R(float value) {
  std::string out;
  AppendR(out, value);
  return out;
}

double RoundHalfEven(double value, int digits) {
  if (digits < 0 || digits > 15) throw OutOfRangeError("digits", "Rounding digits must be between 0 and 15, inclusive.");
  // Such values have no fraction that the decimals could cut.
  if (!(std::fabs(value) < 1e16)) return value;
  constexpr double kPowers[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14, 1e15};
  return std::nearbyint(value * kPowers[digits]) / kPowers[digits];
}

}  // namespace base
