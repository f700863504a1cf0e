/*
 * Holds the parts of Vec2 that need trigonometry, index checks or text.
 */
#include "foundation/Util/Vec2.h"

#include <cmath>
#include <string>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "foundation/Util/MATH.h"

namespace Util {

double Vec2::operator[](int index) const {
  if (index != 0 && index != 1) ThrowIndex();
  return index == 0 ? X : Y;
}

Vec2 Vec2::Set(int index, double value) const {
  if (index != 0 && index != 1) throw ArgumentError("index must be 0 or 1");
  return index == 0 ? SetX(value) : SetY(value);
}

// Sine goes first and cosine second in the overload that does the work; swapped, they would still
// compile.
Vec2 Vec2::Rotate(double radian) const noexcept { return Rotate(std::sin(radian), std::cos(radian)); }
Vec2 Vec2::RotateAntiClockwise(double radian) const noexcept { return RotateAntiClockwise(std::sin(radian), std::cos(radian)); }

double Vec2::PositiveAtan2() const noexcept {
  const double angle = MATH::atan2Approximation(Y, X) * MATH::Rad2Deg;
  // Negative angles get a full turn added: -90 becomes 270.
  return angle < 0 ? angle + 360 : angle;
}

// Both angles lie between -pi and pi, and their difference is left as it is: from 170 to -170
// degrees it is -340 degrees, not 20.
double Vec2::GetRadian(Vec2 from, Vec2 to) noexcept { return std::atan2(to.Y, to.X) - std::atan2(from.Y, from.X); }

Str Vec2::ToString() const {
  std::string out;
  AppendText(out, *this, {});
  return out;
}

Str Vec2::ToString(std::string_view format) const { return Format(format, X, Y); }

Str Vec2::ToXmlString() const { return "(" + G15(X) + "," + G15(Y) + ")"; }

// The format has no effect here.
void AppendText(std::string& out, Vec2 value, std::string_view) {
  AppendG15(out, value.X);
  out += ", ";
  AppendG15(out, value.Y);
}

}  // namespace Util
