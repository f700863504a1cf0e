#include "base/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "base/Errors.h"
#include "base/Numbers.h"
#include "base/Text.h"

namespace base {
namespace {

bool IsLetter(char c) { return (c | 0x20) >= 'a' && (c | 0x20) <= 'z'; }

// 0.d1d2d3... times ten to the power of `point`; zero has no digits.
struct Decimal {
  char digits[24];
  int count = 0, point = 0;
  bool negative = false;

  Decimal(uint64_t value, bool negative) : negative(negative) {
    count = point = static_cast<int>(std::to_chars(digits, digits + sizeof digits, value).ptr - digits);
    Round(count);
  }
  Decimal(double value, int precision) : negative(value < 0) {
    char buffer[40];
    const char* end = std::to_chars(buffer, buffer + sizeof buffer, std::fabs(value), std::chars_format::scientific, precision - 1).ptr;
    const char* p = buffer;
    for (; *p != 'e'; ++p)
      if (*p != '.') digits[count++] = *p;
    std::from_chars(p[1] == '+' ? p + 2 : p + 1, end, point);
    ++point;
    Round(count);
  }

  int Decimals() const { return std::max(0, count - point); }
  char operator[](int i) const { return i >= 0 && i < count ? digits[i] : '0'; }

  // Keeps so many digits, none if below 1; halves go away from zero.
  void Round(int keep) {
    if (keep < count) {
      bool up = keep >= 0 && digits[keep] >= '5';
      count = std::max(keep, 0);
      while (up && count > 0 && digits[count - 1] == '9') --count;
      if (up && count > 0) {
        ++digits[count - 1];
      } else if (up) {
        digits[count++] = '1';
        ++point;
      }
    }
    while (count > 0 && digits[count - 1] == '0') --count;
    if (count == 0 || digits[0] == '0') {
      count = point = 0;
      negative = false;
    }
  }
};

void AppendExponent(std::string& out, char letter, bool plus, int exponent, int minDigits) {
  out += letter;
  if (exponent < 0)
    out += '-';
  else if (plus)
    out += '+';
  std::string text = std::to_string(std::abs(exponent));
  out.append(std::max(0, minDigits - static_cast<int>(text.size())), '0');
  out += text;
}

void AppendFixed(std::string& out, Decimal number, int decimals, bool groups) {
  number.Round(number.point + decimals);
  if (number.negative) out += '-';
  for (int place = std::max(number.point, 1); place > 0; --place) {
    out += number[number.point - place];
    if (groups && place > 1 && place % 3 == 1) out += ',';
  }
  if (decimals > 0) out += '.';
  for (int i = 0; i < decimals; ++i) out += number[number.point + i];
}

void AppendScientific(std::string& out, const Decimal& number, int decimals, char letter, int minExponentDigits) {
  if (number.negative) out += '-';
  out += number[0];
  if (decimals > 0) out += '.';
  for (int i = 1; i <= decimals; ++i) out += number[i];
  AppendExponent(out, letter, true, number.count ? number.point - 1 : 0, minExponentDigits);
}

void AppendGeneral(std::string& out, Decimal number, int digits, char letter) {
  number.Round(digits);
  if (number.point > digits || number.point < -3)
    AppendScientific(out, number, number.count - 1, letter, 2);
  else
    AppendFixed(out, number, number.Decimals(), false);
}

// A piece of a custom pattern. The kind is the character itself, 'x' for text
// that stands for itself, 0 at the end.
struct Token {
  char kind;
  std::string_view text;
};

Token TakeToken(std::string_view& pattern) {
  if (pattern.empty()) return {0, {}};
  char c = pattern.front();
  size_t size = 1;
  Token token{'x', pattern.substr(0, 1)};
  if (c == '\\') {
    size = std::min<size_t>(2, pattern.size());
    token.text = pattern.substr(1, 1);
  } else if (c == '\'' || c == '"') {
    size_t end = std::min(pattern.find(c, 1), pattern.size());
    size = std::min(end + 1, pattern.size());
    token.text = pattern.substr(1, end - 1);
  } else if (c == 'E' || c == 'e') {
    size_t zeros = pattern.size() > 1 && (pattern[1] == '+' || pattern[1] == '-') ? 2 : 1;
    size_t end = std::min(pattern.find_first_not_of('0', zeros), pattern.size());
    if (end > zeros) {
      size = end;
      token = {'E', pattern.substr(0, size)};
    }
  } else if (std::string_view("0#.,%;").find(c) != std::string_view::npos) {
    token.kind = c;
  }
  pattern.remove_prefix(size);
  return token;
}

// The pattern's sections are for positive numbers, negative ones and zero. One
// that is missing or empty is stood in for by the first.
std::string_view Section(std::string_view pattern, int index) {
  std::string_view rest = pattern;
  for (int i = 0; i < index;) {
    char kind = TakeToken(rest).kind;
    if (kind == 0) return pattern;
    if (kind == ';') ++i;
  }
  return rest.empty() || rest.front() == ';' ? pattern : rest;
}

struct Layout {
  int before = 0, after = 0;          // places for digits on either side of the point
  int minWhole = 0, minDecimals = 0;  // digits that show even if they are 0
  int power = 0;                      // of ten, by which the number is shown larger
  bool groups = false, scientific = false;

  explicit Layout(std::string_view section) {
    bool point = false;
    int commas = 0;  // between digits they group, behind the last one they divide by 1000
    for (;;) {
      Token token = TakeToken(section);
      switch (token.kind) {
        case '0':
        case '#':
          if (point) {
            ++after;
            if (token.kind == '0') minDecimals = after;
          } else {
            ++before;
            if (token.kind == '0' || minWhole > 0) ++minWhole;
            groups = groups || commas > 0;
            commas = 0;
          }
          break;
        case '.':
          point = true;
          break;
        case ',':
          commas += before > 0 && !point;
          break;
        case '%':
          power += 2;
          break;
        case 'E':
          scientific = true;
          break;
        case 0:
        case ';':
          power -= 3 * commas;
          return;
      }
    }
  }
};

void AppendCustom(std::string& out, const Decimal& value, std::string_view pattern) {
  std::string_view section = Section(pattern, value.count == 0 ? 2 : value.negative ? 1 : 0);
  Layout layout(section);
  Decimal number = value;
  auto arrange = [&] {
    number = value;
    if (number.count > 0) number.point += layout.power;
    number.Round(layout.scientific ? layout.before + layout.after : number.point + layout.after);
  };
  arrange();
  if (number.count == 0 && value.count > 0) {
    // A value that is rounded to zero uses the section for zero.
    section = Section(pattern, 2);
    layout = Layout(section);
    arrange();
  }
  int exponent = 0;
  if (layout.scientific && number.count > 0) {
    exponent = number.point - layout.before;
    number.point = layout.before;
  }
  if (number.negative && section.data() == pattern.data()) out += '-';

  int place = std::max(number.point, layout.minWhole);  // of the next digit before the point; 1 is the last
  auto wholeDigits = [&](int downTo) {
    for (; place >= downTo; --place) {
      out += number[number.point - place];
      if (layout.groups && place > 1 && place % 3 == 1) out += ',';
    }
  };
  const int decimals = std::max(layout.minDecimals, std::min(layout.after, number.Decimals()));
  int left = layout.before, decimal = 0;
  bool point = false;
  for (;;) {
    Token token = TakeToken(section);
    switch (token.kind) {
      case '0':
      case '#':
        if (point) {
          if (decimal < decimals) out += number[number.point + decimal++];
        } else {
          wholeDigits(left--);
        }
        break;
      case '.':
        if (point) break;
        point = true;
        wholeDigits(1);
        if (decimals > 0) out += '.';
        break;
      case ',':
        break;
      case 'E':
        AppendExponent(out, token.text[0], token.text[1] == '+', exponent, std::count(token.text.begin(), token.text.end(), '0'));
        break;
      case 0:
      case ';':
        return;
      default:
        out += token.text;
    }
  }
}

[[noreturn]] void ThrowBadSpec() { throw FormatError("Format specifier was invalid."); }

// Reads a letter with up to two digits; -1 for a precision that isn't there.
bool IsStandard(std::string_view spec, char& letter, int& precision) {
  if (spec.empty() || !IsLetter(spec[0]) || spec.size() > 3 || !std::all_of(spec.begin() + 1, spec.end(), IsDigit)) return false;
  letter = spec[0];
  precision = -1;
  std::from_chars(spec.data() + 1, spec.data() + spec.size(), precision);
  return true;
}

// True if the letter is one of those that whole numbers and reals share.
bool AppendShared(std::string& out, Decimal number, char letter, int precision) {
  switch (letter | 0x20) {
    case 'e': {
      int decimals = precision < 0 ? 6 : precision;
      number.Round(decimals + 1);
      AppendScientific(out, number, decimals, letter, 3);
      return true;
    }
    case 'f':
      AppendFixed(out, number, precision < 0 ? 2 : precision, false);
      return true;
    case 'n':
      AppendFixed(out, number, precision < 0 ? 2 : precision, true);
      return true;
    case 'p':
      if (number.count > 0) number.point += 2;
      AppendFixed(out, number, precision < 0 ? 2 : precision, true);
      out += " %";
      return true;
  }
  return false;
}

void AppendWhole(std::string& out, uint64_t bits, bool isSigned, int bytes, std::string_view spec) {
  const bool negative = isSigned && static_cast<int64_t>(bits) < 0;
  const uint64_t magnitude = negative ? 0 - bits : bits;
  char letter = 'D';
  int precision = -1;
  if (!spec.empty() && !IsStandard(spec, letter, precision)) return AppendCustom(out, Decimal(magnitude, negative), spec);
  const char kind = letter | 0x20;
  if (kind == 'g' && precision > 0) return AppendGeneral(out, Decimal(magnitude, negative), precision, letter == 'g' ? 'e' : 'E');
  if (kind == 'd' || kind == 'x' || kind == 'g' || kind == 'r') {
    const uint64_t shown = kind != 'x' ? magnitude : bytes < 8 ? bits & ((uint64_t{1} << 8 * bytes) - 1) : bits;
    char buffer[24];
    const int size = static_cast<int>(std::to_chars(buffer, buffer + sizeof buffer, shown, kind == 'x' ? 16 : 10).ptr - buffer);
    if (negative && kind != 'x') out += '-';
    if (kind == 'd' || kind == 'x') out.append(std::max(0, precision - size), '0');
    for (int i = 0; i < size; ++i) out += letter == 'X' && IsLetter(buffer[i]) ? static_cast<char>(buffer[i] & ~0x20) : buffer[i];
    return;
  }
  if (!AppendShared(out, Decimal(magnitude, negative), letter, precision)) ThrowBadSpec();
}

void AppendReal(std::string& out, double value, bool isFloat, std::string_view spec) {
  char letter = 'G';
  int precision = -1;
  const int digits = isFloat ? 7 : 15;
  const bool standard = spec.empty() || IsStandard(spec, letter, precision);
  if (!std::isfinite(value) || (standard && (letter | 0x20) == 'g' && precision <= 0))
    return isFloat ? AppendG7(out, static_cast<float>(value)) : AppendG15(out, value);
  if (!standard) return AppendCustom(out, Decimal(value, digits), spec);
  if ((letter | 0x20) == 'r') return isFloat ? AppendR(out, static_cast<float>(value)) : AppendR(out, value);
  // Only G and E can ask for more digits than are sure.
  const int asked = (letter | 0x20) == 'g' ? precision : (letter | 0x20) == 'e' ? precision + 1 : 0;
  const Decimal number(value, asked > digits ? (isFloat ? 9 : 17) : digits);
  if ((letter | 0x20) == 'g') return AppendGeneral(out, number, precision, letter == 'g' ? 'e' : 'E');
  if (!AppendShared(out, number, letter, precision)) ThrowBadSpec();
}

// Reads the number at the text's start; false if there is none or it is absurd.
bool TakeNumber(std::string_view& text, size_t& number) {
  const char* end = std::from_chars(text.data(), text.data() + text.size(), number).ptr;
  size_t size = end - text.data();
  text.remove_prefix(size);
  return size > 0 && size < 7;
}

void SkipBlanks(std::string_view& text) { text.remove_prefix(std::min(text.find_first_not_of(' '), text.size())); }

}  // namespace

void FormatArg::AppendTo(std::string& out, std::string_view spec) const {
  switch (kind_) {
    case Kind::Text:
      out += text_;
      break;
    case Kind::Signed:
    case Kind::Unsigned:
      if (names_ && (spec.empty() || spec == "G" || spec == "g"))
        out += names_().Text(static_cast<int64_t>(number_));
      else
        AppendWhole(out, number_, kind_ == Kind::Signed, bytes_, spec);
      break;
    case Kind::Float:
    case Kind::Double:
      AppendReal(out, real_, kind_ == Kind::Float, spec);
      break;
    case Kind::Other:
      other_.append(out, other_.object, spec);
      break;
  }
}

std::string FormatV(std::string_view format, const FormatArg* args, size_t count) {
  if (count == 0) return std::string(format);
  std::string out;
  for (;;) {
    size_t brace = std::min(format.find_first_of("{}"), format.size());
    out += format.substr(0, brace);
    format.remove_prefix(brace);
    if (format.empty()) return out;
    char c = format.front();
    format.remove_prefix(1);
    if (!format.empty() && format.front() == c) {
      out += c;
      format.remove_prefix(1);
      continue;
    }
    // "{index,width:spec}"; a negative width fills up on the right.
    size_t index = 0, width = 0;
    if (c == '}' || !TakeNumber(format, index)) throw FormatError();
    SkipBlanks(format);
    bool left = false;
    if (!format.empty() && format.front() == ',') {
      format.remove_prefix(1);
      SkipBlanks(format);
      left = !format.empty() && format.front() == '-';
      if (left) format.remove_prefix(1);
      if (!TakeNumber(format, width)) throw FormatError();
      SkipBlanks(format);
    }
    size_t end = format.find_first_of("{}");
    if (end == std::string_view::npos || format[end] == '{' || (end > 0 && format[0] != ':')) throw FormatError();
    if (index >= count)
      throw FormatError("Index (zero based) must be greater than or equal to zero and less than the size of the argument list.");
    const size_t start = out.size();
    args[index].AppendTo(out, end > 0 ? format.substr(1, end - 1) : std::string_view());
    format.remove_prefix(end + 1);
    if (width > 0) {
      size_t length = Utf16Length(std::string_view(out).substr(start));
      if (length < width) out.insert(left ? out.size() : start, width - length, ' ');
    }
  }
}

}  // namespace base
