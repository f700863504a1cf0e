// The vector of the 3D scene: Y is the height, X and Z span the ground.
#pragma once

#include <array>
#include <span>

#include "foundation/Util/Vec2.h"

namespace Util {

// A plain value like Vec2: operations return a new vector, built by the snapping constructor, so
// tiny remainders of a calculation become exactly 0.
struct Vec3 {
  // Set through the constructor only: it snaps.
  double X = 0, Y = 0, Z = 0;

  // Only declared here, since the type is incomplete inside its own definition; the values follow
  // below it.
  static const Vec3 zero, up, right, one;

  constexpr Vec3() noexcept = default;
  // A component closer to 0 than 1e-11 becomes 0, and -0 becomes +0. NaN fails that comparison and
  // passes through unchanged.
  constexpr Vec3(double x, double y, double z) noexcept : X(Snap(x)), Y(Snap(y)), Z(Snap(z)) {}

  // The name gives the order in which components fill the result's X and Y: ZX of (1, 2, 3) is (3,
  // 1).
  constexpr Vec2 XY() const noexcept { return {X, Y}; }
  constexpr Vec2 XZ() const noexcept { return {X, Z}; }
  constexpr Vec2 YX() const noexcept { return {Y, X}; }
  constexpr Vec2 YZ() const noexcept { return {Y, Z}; }
  constexpr Vec2 ZX() const noexcept { return {Z, X}; }
  constexpr Vec2 ZY() const noexcept { return {Z, Y}; }

  double operator[](int index) const;
  Vec3 Set(int index, double value) const;
  constexpr Vec3 SetX(double value) const noexcept { return {value, Y, Z}; }
  constexpr Vec3 SetY(double value) const noexcept { return {X, value, Z}; }
  constexpr Vec3 SetZ(double value) const noexcept { return {X, Y, value}; }

  friend constexpr Vec3 operator-(Vec3 a) noexcept { return {-a.X, -a.Y, -a.Z}; }
  friend constexpr Vec3 operator+(Vec3 a, Vec3 b) noexcept { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
  friend constexpr Vec3 operator-(Vec3 a, Vec3 b) noexcept { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
  friend constexpr Vec3 operator*(Vec3 a, double scale) noexcept { return {a.X * scale, a.Y * scale, a.Z * scale}; }
  // The divisor isn't checked; Normalize rules out 0 before it divides.
  friend constexpr Vec3 operator/(Vec3 a, double divisor) noexcept { return {a.X / divisor, a.Y / divisor, a.Z / divisor}; }
  // With a NaN both are false.
  friend constexpr bool operator==(Vec3 a, Vec3 b) noexcept { return a.XY() == b.XY() && a.Z - b.Z == 0; }
  // A test of its own and not the negation of ==, which would be true for NaN.
  friend constexpr bool operator!=(Vec3 a, Vec3 b) noexcept { return a.XY() != b.XY() || IsApart(a.Z - b.Z); }

  constexpr double sqrMagnitude() const noexcept { return DotProduct(*this); }
  double magnitude() const noexcept { return __builtin_sqrt(sqrMagnitude()); }
  // A zero vector stays zero instead of being divided by 0, and a NaN length also gives zero. (3,
  // 0, 4) has length 5 and becomes (0.6, 0, 0.8).
  Vec3 Normalize() const noexcept {
    const double length = magnitude();
    return length > 0 ? *this / length : Vec3();
  }
  constexpr double DotProduct(Vec3 v) const noexcept { return v.X * X + v.Y * Y + v.Z * Z; }
  // The order matters: right with up gives (0, 0, 1), up with right gives (0, 0, -1).
  constexpr Vec3 CrossProduct(Vec3 o) const noexcept { return {Y * o.Z - Z * o.Y, Z * o.X - X * o.Z, X * o.Y - Y * o.X}; }
  double DistanceTo(Vec3 t) const noexcept { return (*this - t).magnitude(); }
  constexpr bool IsValid() const noexcept { return __builtin_isfinite(X) && __builtin_isfinite(Y) && __builtin_isfinite(Z); }

  // Narrowing to float keeps only about seven significant digits.
  std::array<float, 3> ToFloatArray() const noexcept { return {static_cast<float>(X), static_cast<float>(Y), static_cast<float>(Z)}; }
  constexpr std::array<double, 3> ToDoubleArray() const noexcept { return {X, Y, Z}; }
  Str ToString() const;         // 1.5, -2, 0
  Str ToIESFormString() const;  // (1.5,-2,0)
  // {(1,2,3);...} with "," between the vectors; the empty text for none.
  static Str ToIESFormStringSafe(std::span<const Vec3> vectors);
  // "#" and each component in as many hexadecimal digits as it needs.
  Str ToStringHaxColor() const;
};

inline constexpr Vec3 Vec3::zero{0, 0, 0}, Vec3::up{0, 1, 0}, Vec3::right{1, 0, 0}, Vec3::one{1, 1, 1};

constexpr Vec3 Vec2::OXY() const noexcept { return {0, X, Y}; }
// The O stands where the 0 goes: (3, 4) becomes (3, 0, 4), and XZ takes it back. These bodies are
// here because they need the complete Vec3.
constexpr Vec3 Vec2::XOY() const noexcept { return {X, 0, Y}; }
constexpr Vec3 Vec2::XYO() const noexcept { return {X, Y, 0}; }

void AppendText(std::string& out, Vec3 value, std::string_view format);

}  // namespace Util

template <>
struct std::hash<Util::Vec3> {
  // Vectors that compare equal must hash equally. The hash reads raw bits, in which 0 and -0
  // differ, so it relies on the constructor having turned -0 into +0. The different factors keep
  // swapped components from simply cancelling out.
  size_t operator()(Util::Vec3 v) const noexcept {
    return Util::HashReal(v.X) * 37 ^ Util::HashReal(v.Y) * 299 ^ Util::HashReal(v.Z) * 967;
  }
};
