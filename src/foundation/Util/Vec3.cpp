/*
 * Gives Vec3 its access by index and its texts, which share the number formatting of Vec2.
 */
#include "foundation/Util/Vec3.h"

#include <charconv>
#include <string>

#include "base/Errors.h"
#include "base/Numbers.h"

namespace Util {

double Vec3::operator[](int index) const {
  switch (index) {
    case 0:
      return X;
    case 1:
      return Y;
    case 2:
      return Z;
    default:
      ThrowIndex();
  }
}

Vec3 Vec3::Set(int index, double value) const {
  switch (index) {
    case 0:
      return SetX(value);
    case 1:
      return SetY(value);
    case 2:
      return SetZ(value);
    default:
      ThrowIndex();
  }
}

Str Vec3::ToString() const {
  std::string out;
  AppendText(out, *this, {});
  return out;
}

Str Vec3::ToIESFormString() const { return "(" + G15(X) + "," + G15(Y) + "," + G15(Z) + ")"; }

Str Vec3::ToIESFormStringSafe(std::span<const Vec3> vectors) {
  // Without this, the loop would write no opening brace and the result would be a lone closing
  // one.
  if (vectors.empty()) return "";
  std::string out;
  for (const Vec3& vector : vectors) {
    // Empty output marks the first vector, which gets the brace; each later one gets a comma.
    out += out.empty() ? '{' : ',';
    out += vector.ToIESFormString().view();
  }
  return out + '}';
}

Str Vec3::ToStringHaxColor() const {
  std::string out = "#";
  for (double component : ToDoubleArray()) {
    // Eight digits are the most that 32 bits need. A negative integer fills them: -1 becomes
    // ffffffff.
    char digits[8];
    out.append(digits, std::to_chars(digits, std::end(digits), static_cast<uint32_t>(ToInt(component)), 16).ptr);
  }
  return out;
}

void AppendText(std::string& out, Vec3 value, std::string_view format) {
  // Resolves to the Vec2 overload, which writes X and Y.
  AppendText(out, value.XY(), format);
  out += ", ";
  AppendG15(out, value.Z);
}

}  // namespace Util
