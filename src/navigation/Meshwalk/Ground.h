// Plane geometry on the ground: X and Z count, heights are left out.
#pragma once

#include "navigation/Meshwalk/Vector3.h"

namespace Meshwalk::Geometry {

constexpr double Cross2D(const Vector3& a, const Vector3& b) noexcept { return a.X * b.Z - a.Z * b.X; }
// Twice the signed area of the triangle: above 0 if c is left of the way from a to b,
// with X to the right and Z up.
constexpr double Turn2D(const Vector3& a, const Vector3& b, const Vector3& c) noexcept { return Cross2D(b - a, c - a); }

constexpr double DistanceSquared2D(const Vector3& a, const Vector3& b) noexcept {
  const double x = b.X - a.X, z = b.Z - a.Z;
  return x * x + z * z;
}
inline double Distance2D(const Vector3& a, const Vector3& b) noexcept { return __builtin_sqrt(DistanceSquared2D(a, b)); }

// Where on the segment, as a part of its length, it is nearest to the point.
constexpr double NearestOnSegment2D(const Vector3& a, const Vector3& b, const Vector3& point) noexcept {
  const double length = DistanceSquared2D(a, b);
  const double t = length > 0 ? ((point.X - a.X) * (b.X - a.X) + (point.Z - a.Z) * (b.Z - a.Z)) / length : 0;
  return t < 0 ? 0 : t > 1 ? 1 : t;
}
constexpr double SegmentDistanceSquared2D(const Vector3& a, const Vector3& b, const Vector3& point) noexcept {
  return DistanceSquared2D(Lerp(a, b, NearestOnSegment2D(a, b, point)), point);
}

}  // namespace Meshwalk::Geometry
