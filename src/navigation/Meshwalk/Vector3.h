// The mesh's own vector: Y is the height, X and Z span the ground. Unlike Util::Vec3
// it keeps every bit, so that points survive the way through a mesh unchanged.
#pragma once

#include "base/Fields.h"

namespace Meshwalk::Geometry {

struct Vector3 {
  double X = 0, Y = 0, Z = 0;

  friend constexpr Vector3 operator+(const Vector3& a, const Vector3& b) noexcept { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
  friend constexpr Vector3 operator-(const Vector3& a, const Vector3& b) noexcept { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
  friend constexpr Vector3 operator*(const Vector3& a, double scale) noexcept { return {a.X * scale, a.Y * scale, a.Z * scale}; }
  friend constexpr bool operator==(const Vector3& a, const Vector3& b) noexcept = default;

  constexpr double LengthSquared() const noexcept { return X * X + Y * Y + Z * Z; }
  double Length() const noexcept { return __builtin_sqrt(LengthSquared()); }

  FIELDS(X, Y, Z)
};

constexpr Vector3 Lerp(const Vector3& from, const Vector3& to, double t) noexcept { return from + (to - from) * t; }

constexpr Vector3 Min(const Vector3& a, const Vector3& b) noexcept {
  return {a.X < b.X ? a.X : b.X, a.Y < b.Y ? a.Y : b.Y, a.Z < b.Z ? a.Z : b.Z};
}
constexpr Vector3 Max(const Vector3& a, const Vector3& b) noexcept {
  return {a.X > b.X ? a.X : b.X, a.Y > b.Y ? a.Y : b.Y, a.Z > b.Z ? a.Z : b.Z};
}
constexpr Vector3 Clamp(const Vector3& value, const Vector3& low, const Vector3& high) noexcept { return Min(Max(value, low), high); }

}  // namespace Meshwalk::Geometry
