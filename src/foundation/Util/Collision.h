// Whether targets, colliders and shapes touch. A target is a circle; it reaches into a
// region when some point of it lies there.
#pragma once

#include "foundation/Util/MATH.h"
#include "foundation/Util/Shapes.h"

namespace Util {

namespace Collision {

inline bool CheckCircleToCircle(Vec2 centerA, double radiusA, Vec2 centerB, double radiusB) noexcept {
  return centerA.DistanceTo(centerB) <= radiusA + radiusB;
}

// A ring around the source.
inline bool IsInCircle(Vec2 sourcePos, double minRange, double maxRange, Vec2 targetPos, double targetRadius) noexcept {
  const double distance = sourcePos.DistanceTo(targetPos);
  return distance <= maxRange + targetRadius && distance + targetRadius >= minRange;
}

// The part of the ring within half of `angle` degrees to either side of the direction. The
// target's centre must lie there: its radius counts for the distance only.
inline bool IsInFan(Vec2 sourcePos, Vec2 direction, Vec2 targetPos, double targetRadius, double minRange, double maxRange,
                    double angle) noexcept {
  // A target at the source has no direction: NaN, which passes.
  return IsInCircle(sourcePos, minRange, maxRange, targetPos, targetRadius) &&
         !(__builtin_fabs(MATH::AngleWithTwoDirection(direction, targetPos - sourcePos)) > angle * 0.5);
}

// A rectangle from minRange to maxRange along the direction at `angle` radians, `height` wide.
inline bool IsInSquare(Vec2 sourcePos, Vec2 targetPos, double targetRadius, double minRange, double maxRange, double height,
                       double angle) noexcept {
  const double sin = __builtin_sin(angle), cos = __builtin_cos(angle);
  const Vec2 center = sourcePos + Vec2((minRange + maxRange) * 0.5, 0).RotateAntiClockwise(sin, cos);
  // The target as the rectangle sees it, and the rectangle's point nearest to it.
  const Vec2 target = (targetPos - center).Rotate(sin, cos);
  const auto nearest = [](double value, double half) {
    const double size = __builtin_fabs(value) < half ? __builtin_fabs(value) : half;
    return value > 0 ? size : value < 0 ? -size : 0;
  };
  const Vec2 point(nearest(target.X, (maxRange - minRange) * 0.5), nearest(target.Y, height * 0.5));
  return target.SqrDistanceTo(point) <= targetRadius * targetRadius;
}

// Coarse: in whole degrees.
bool CheckCircleToFan(Vec2 centerA, double radiusA, Vec2 pivotB, double radiusB, Vec2 dirB, int32_t angle) noexcept;
inline bool CheckCircleToFan(Vec2 centerA, double radiusA, const Fan& fan) noexcept {
  return CheckCircleToFan(centerA, radiusA, fan.pivot, fan.radius, fan.dir, fan.angle);
}
bool CheckCircleToLineSegment(Vec2 circleA, double radiusA, Vec2 start, Vec2 end) noexcept;
inline bool CheckCircleToLineSegment(Vec2 circleA, double radiusA, const LineSegment& segment) noexcept {
  return CheckCircleToLineSegment(circleA, radiusA, segment.pointA, segment.pointB);
}

// Convex polygons. Touching isn't enough, and one without points is never hit.
bool CheckPolygonToPolygon(std::span<const Vec2> pointsA, std::span<const Vec2> pointsB) noexcept;
// Coarse: a circle near a corner may count as touching it.
bool CheckCircleToPolygon(std::span<const Vec2> pointsA, Vec2 centerB, double radiusB) noexcept;
void CalculateProjectionPoints(Vec2 axis, std::span<const Vec2> points, double& min, double& max) noexcept;

// How a circle must move to touch another one from outside, if their radii add up to `reach`, or from inside, if `reach` is
// how far apart the centres may be. `way` leads to it from the other one; from the same place it goes along X.
inline Vec2 CircleDepth(Vec2 way, double reach) noexcept {
  const double length = way.magnitude();
  return length > 0 ? way / length * (reach - length) : Vec2(reach - 1, 0);
}

// A rectangle and a circle, seen from the rectangle's centre along its sides.
struct BoxAndCircle {
  Vec2 axis;  // of its first side
  Vec2 high, low, center;
  double radius;

  BoxAndCircle(const Circle& circle, const Convex& box) : axis((box.GetP(1) - box.GetP(0)).Normalize()), radius(circle.radius) {
    const Vec2 corner = Turned(box.GetP(2) - box.Centroid());
    high = {__builtin_fabs(corner.X), __builtin_fabs(corner.Y)};
    low = -high;
    center = Turned(circle.Center - box.Centroid());
  }
  Vec2 Turned(Vec2 v) const noexcept { return {axis * v, axis ^ v}; }

  // The way from the circle's side to the box's, on the axis on which the circle lies farthest
  // out. Outwards it is the circle's near side that leaves the box, else its far one that returns.
  Vec2 Depth(bool outwards) const noexcept {
    const bool alongX = __builtin_fabs(center.X) >= __builtin_fabs(center.Y);
    const double place = alongX ? center.X : center.Y;
    const double out = place >= 0 ? 1 : -1;
    const Vec2 side = place >= 0 ? high : low;
    const double way = (alongX ? side.X : side.Y) - (place - (outwards ? out : -out) * radius);
    if (!(outwards ? way * out > 0 : way * out < 0)) return {};
    return (alongX ? axis : axis.Orthogonal(true)) * way;
  }
};

// Whether the circle's bounding square overlaps the box; `depth` moves the circle clear of it.
inline bool CircleConvexAABBTest(const Circle& circle, const Convex& box, Vec2& depth) {
  const BoxAndCircle t(circle, box);
  depth = t.Depth(true);
  return t.low.X <= t.center.X + t.radius && t.high.X >= t.center.X - t.radius && t.low.Y <= t.center.Y + t.radius &&
         t.high.Y >= t.center.Y - t.radius;
}
// Whether the circle's bounding square touches or crosses a side of the box that it is to stay
// in; `depth` moves it back.
inline bool ReversalCircleConvexAABBTest(const Circle& circle, const Convex& box, Vec2& depth) {
  const BoxAndCircle t(circle, box);
  depth = t.Depth(false);
  return t.low.X >= t.center.X - t.radius || t.high.X <= t.center.X + t.radius || t.low.Y >= t.center.Y - t.radius ||
         t.high.Y <= t.center.Y + t.radius;
}
// Exact, for corners that run anticlockwise; `depth` moves the circle out.
bool CircleConvexTest(const Circle& circle, const Convex& convex, Vec2& depth);

}  // namespace Collision

// Only what is truly inside counts: touching doesn't, but in the IsIn of two boxes.
namespace IntersectionTester {

constexpr bool Intersects(const Aabb& b, double x, double y) noexcept { return b.x < x && x < b.Right() && b.y < y && y < b.Bottom(); }
constexpr bool Intersects(const Aabb& a, const Aabb& b) noexcept {
  return __builtin_fabs(a.CenterX() - b.CenterX()) * 2 < a.width + b.width &&
         __builtin_fabs(a.CenterY() - b.CenterY()) * 2 < a.height + b.height;
}
constexpr bool IsIn(const Aabb& container, const Aabb& item) noexcept {
  return container.x <= item.x && container.y <= item.y && container.Right() >= item.Right() && container.Bottom() >= item.Bottom();
}
constexpr bool Intersects(const Circle& c, double x, double y) noexcept { return c.Center.SqrDistanceTo({x, y}) < c.radius * c.radius; }
// The circle counts as its bounding square.
constexpr bool Intersects(const Circle& c, const Aabb& b) noexcept {
  return Intersects(Aabb{b.x - c.radius, b.y - c.radius, b.width + 2 * c.radius, b.height + 2 * c.radius}, c.cx, c.cy);
}
// To the left of the line, with Y up.
constexpr bool IsIn(const Line& line, double x, double y) noexcept { return ((Vec2(x, y) - line.p) ^ line.d) < 0; }
// For corners that run anticlockwise; nothing is inside others.
bool Intersects(const Convex& c, double x, double y);

}  // namespace IntersectionTester
}  // namespace Util
