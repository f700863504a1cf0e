// The mesh's own vector: Y is the height, X and Z span the ground. Unlike Util::Vec3
// it keeps every bit, so that points survive the way through a mesh unchanged.
#pragma once

namespace Meshwalk::Geometry {

struct Vector3 {
  double X = 0, Y = 0, Z = 0;

  friend constexpr Vector3 operator+(const Vector3& a, const Vector3& b) noexcept { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
  friend constexpr Vector3 operator-(const Vector3& a, const Vector3& b) noexcept { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
  friend constexpr Vector3 operator*(const Vector3& a, double scale) noexcept { return {a.X * scale, a.Y * scale, a.Z * scale}; }
  friend constexpr bool operator==(const Vector3& a, const Vector3& b) noexcept = default;

  constexpr double LengthSquared() const noexcept { return X * X + Y * Y + Z * Z; }
  double Length() const noexcept { return __builtin_sqrt(LengthSquared()); }
};

constexpr Vector3 Lerp(const Vector3& from, const Vector3& to, double t) noexcept { return from + (to - from) * t; }

// On the ground plane, heights left out.
constexpr double DistanceSquared2D(const Vector3& a, const Vector3& b) noexcept {
  const double x = b.X - a.X, z = b.Z - a.Z;
  return x * x + z * z;
}
inline double Distance2D(const Vector3& a, const Vector3& b) noexcept { return __builtin_sqrt(DistanceSquared2D(a, b)); }

}  // namespace Meshwalk::Geometry
