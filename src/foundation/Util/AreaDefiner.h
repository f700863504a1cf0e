// Regions of the map that tell whether a point lies in them. They combine:
// a + b (either), a - b (the first but not the second), a ^ b (both).
#pragma once

#include "base/Ref.h"
#include "foundation/Util/Shapes.h"

namespace Util {

class AreaDefiner {
 public:
  virtual bool Intersects(Vec2 point) const = 0;
  static Ref<AreaDefiner> CreateRadial(double cx, double cy, double radius);

 protected:
  ~AreaDefiner() = default;
};

// Points on the edge aren't in these.
struct AabbArea final : AreaDefiner {
  Aabb aabb;
  AabbArea(double x, double y, double width, double height) noexcept : aabb{x, y, width, height} {}
  bool Intersects(Vec2 point) const override;
};
struct RadialArea final : AreaDefiner {
  Circle circle;
  RadialArea(double cx, double cy, double radius) noexcept : circle(cx, cy, radius) {}
  RadialArea(Vec2 center, double radius) noexcept : RadialArea(center.X, center.Y, radius) {}
  bool Intersects(Vec2 point) const override;
};
// The corners must run anticlockwise; else no point is in it.
struct ConvexArea final : AreaDefiner {
  Convex convex;
  explicit ConvexArea(std::span<const Vec2> points) : convex(points) {}
  bool Intersects(Vec2 point) const override;
};

struct UnionArea final : AreaDefiner {
  Ref<AreaDefiner> a, b;
  UnionArea(Ref<AreaDefiner> a, Ref<AreaDefiner> b) noexcept : a(a), b(b) {}
  bool Intersects(Vec2 point) const override;
};
struct IntersectArea final : AreaDefiner {
  Ref<AreaDefiner> a, b;
  IntersectArea(Ref<AreaDefiner> a, Ref<AreaDefiner> b) noexcept : a(a), b(b) {}
  bool Intersects(Vec2 point) const override;
};
struct DiffArea final : AreaDefiner {
  Ref<AreaDefiner> a, b;
  DiffArea(Ref<AreaDefiner> a, Ref<AreaDefiner> b) noexcept : a(a), b(b) {}
  bool Intersects(Vec2 point) const override;
};

Ref<AreaDefiner> operator+(Ref<AreaDefiner> a, Ref<AreaDefiner> b);
Ref<AreaDefiner> operator-(Ref<AreaDefiner> a, Ref<AreaDefiner> b);
Ref<AreaDefiner> operator^(Ref<AreaDefiner> a, Ref<AreaDefiner> b);

}  // namespace Util
