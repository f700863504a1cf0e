// A place on a map's navigation mesh: the point and the polygon under it.
#pragma once

#include "foundation/Util/Vec3.h"

namespace PathFinder {

struct NavigationPoint {
  Util::Vec3 Point;
  int32_t PolyId = 0;  // 0: not placed on the mesh yet

  constexpr NavigationPoint() noexcept = default;
  constexpr NavigationPoint(Util::Vec3 point, int32_t polyId) noexcept : Point(point), PolyId(polyId) {}
  // Of a place on the ground plane, at height 0.
  constexpr NavigationPoint(Util::Vec2 ground, int32_t polyId) noexcept : Point(ground.XOY()), PolyId(polyId) {}

  constexpr Util::Vec2 Point2D() const noexcept { return Point.XZ(); }
  constexpr bool HasInvalidPolyId() const noexcept { return PolyId == 0; }

  friend constexpr bool operator==(const NavigationPoint& a, const NavigationPoint& b) noexcept {
    return a.Point == b.Point && a.PolyId == b.PolyId;
  }
};

// The point alone, for log lines.
inline void AppendText(std::string& out, const NavigationPoint& value, std::string_view format) { AppendText(out, value.Point, format); }

}  // namespace PathFinder

template <>
struct std::hash<PathFinder::NavigationPoint> {
  size_t operator()(const PathFinder::NavigationPoint& p) const noexcept {
    return std::hash<Util::Vec3>()(p.Point) ^ static_cast<size_t>(p.PolyId);
  }
};
