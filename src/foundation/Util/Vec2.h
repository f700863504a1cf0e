// The ground-plane vector: positions, directions and offsets on the map. A plain
// value; every operation gives a new one.
#pragma once

#include <iosfwd>

#include "base/Str.h"

namespace Util {

struct Vec3;

namespace Constants {
// Smaller absolute values count as 0, so that rounding errors don't add up.
inline constexpr double Epsilon = 1e-11;
inline constexpr double EpsilonDouble = 2.2250738585072014e-308;

inline constexpr double RadianPerDegree = 0.017453292519943295;
}  // namespace Constants

constexpr double Snap(double value) noexcept { return __builtin_fabs(value) < Constants::Epsilon ? 0 : value; }
constexpr bool IsApart(double difference) noexcept { return difference < 0 || difference > 0; }

struct Vec2 {
  // Set through the constructor only: it snaps.
  double X = 0, Y = 0;

  static const Vec2 zero, up, right, one;
  // Marks "no position": -1e13 as a float holds it.
  static const Vec2 Invalid;

  constexpr Vec2() noexcept = default;
  constexpr Vec2(double x, double y) noexcept : X(Snap(x)), Y(Snap(y)) {}

  constexpr Vec2 YX() const noexcept { return {Y, X}; }
  // These need Vec3.h. The ground's Y is the scene's Z: XOY is the place on the map.
  constexpr Vec3 OXY() const noexcept;
  constexpr Vec3 XOY() const noexcept;
  constexpr Vec3 XYO() const noexcept;

  double operator[](int index) const;
  Vec2 Set(int index, double value) const;
  constexpr Vec2 SetX(double value) const noexcept { return {value, Y}; }
  constexpr Vec2 SetY(double value) const noexcept { return {X, value}; }
  constexpr Vec2 Translate(double x, double y) const noexcept { return {X + x, Y + y}; }

  friend constexpr Vec2 operator-(Vec2 a) noexcept { return {-a.X, -a.Y}; }
  friend constexpr Vec2 operator+(Vec2 a, Vec2 b) noexcept { return {a.X + b.X, a.Y + b.Y}; }
  friend constexpr Vec2 operator-(Vec2 a, Vec2 b) noexcept { return {a.X - b.X, a.Y - b.Y}; }
  friend constexpr Vec2 operator*(Vec2 a, double scale) noexcept { return {a.X * scale, a.Y * scale}; }
  friend constexpr Vec2 operator/(Vec2 a, double divisor) noexcept { return {a.X / divisor, a.Y / divisor}; }
  // The dot product and the cross product.
  friend constexpr double operator*(Vec2 a, Vec2 b) noexcept { return a.X * b.X + a.Y * b.Y; }
  friend constexpr double operator^(Vec2 a, Vec2 b) noexcept { return a.X * b.Y - a.Y * b.X; }
  // With a NaN both are false.
  friend constexpr bool operator==(Vec2 a, Vec2 b) noexcept { return a.X - b.X == 0 && a.Y - b.Y == 0; }
  friend constexpr bool operator!=(Vec2 a, Vec2 b) noexcept { return IsApart(a.X - b.X) || IsApart(a.Y - b.Y); }

  constexpr double sqrMagnitude() const noexcept { return X * X + Y * Y; }
  double magnitude() const noexcept { return __builtin_sqrt(sqrMagnitude()); }
  Vec2 Normalize() const noexcept {
    const double length = magnitude();
    return length > 0 ? *this / length : Vec2();
  }
  constexpr double DotProduct(Vec2 v) const noexcept { return v * *this; }
  static constexpr double CrossProduct(Vec2 a, Vec2 b) noexcept { return a ^ b; }
  double DistanceTo(Vec2 t) const noexcept { return (*this - t).magnitude(); }
  constexpr double SqrDistanceTo(Vec2 t) const noexcept { return (*this - t).sqrMagnitude(); }

  // A quarter turn: anticlockwise if inward, else clockwise.
  constexpr Vec2 Orthogonal(bool inward) const noexcept { return inward ? Vec2(-Y, X) : Vec2(Y, -X); }
  // Clockwise. "Angle" means degrees, all else is in radians.
  Vec2 Rotate(double radian) const noexcept;
  constexpr Vec2 Rotate(double sin, double cos) const noexcept { return {cos * X + sin * Y, cos * Y - sin * X}; }
  Vec2 RotateAngle(double angle) const noexcept { return Rotate(angle * Constants::RadianPerDegree); }
  Vec2 RotateAntiClockwise(double radian) const noexcept;
  constexpr Vec2 RotateAntiClockwise(double sin, double cos) const noexcept { return {cos * X - sin * Y, sin * X + cos * Y}; }
  Vec2 RotateAngleAntiClockwise(double angle) const noexcept { return RotateAntiClockwise(angle * Constants::RadianPerDegree); }
  // The direction in degrees, 0 to 360, NaN for the zero vector.
  double PositiveAtan2() const noexcept;
  // Not wrapped: from -2 pi to 2 pi.
  static double GetRadian(Vec2 from, Vec2 to) noexcept;

  Str ToString() const;                         // 1.5, -2
  Str ToString(std::string_view format) const;  // of X and Y
  Str ToXmlString() const;                      // (1.5,-2)
};

inline constexpr Vec2 Vec2::zero{0, 0}, Vec2::up{0, 1}, Vec2::right{1, 0}, Vec2::one{1, 1};
inline constexpr Vec2 Vec2::Invalid{-1e13f, -1e13f};

constexpr size_t HashReal(double value) noexcept {
  const auto bits = __builtin_bit_cast(uint64_t, value);
  return bits ^ bits >> 32;
}
void AppendText(std::string& out, Vec2 value, std::string_view format);

}  // namespace Util

template <>
struct std::hash<Util::Vec2> {
  size_t operator()(Util::Vec2 v) const noexcept { return Util::HashReal(v.X) * 397 ^ Util::HashReal(v.Y); }
};
