// Plain 2D shapes on the ground plane. Negative sizes are taken as they are.
#pragma once

#include <span>
#include <vector>

#include "base/Errors.h"
#include "foundation/Util/Vec2.h"

namespace Util {

// Its corner (x, y) is the one with the smallest coordinates.
struct Aabb {
  double x = 0, y = 0, width = 0, height = 0;

  constexpr double Left() const noexcept { return x; }
  constexpr double Top() const noexcept { return y; }
  constexpr double Right() const noexcept { return x + width; }
  constexpr double Bottom() const noexcept { return y + height; }
  constexpr double CenterX() const noexcept { return x + width * 0.5; }
  constexpr double CenterY() const noexcept { return y + height * 0.5; }
  constexpr Vec2 Center() const noexcept { return {CenterX(), CenterY()}; }
  constexpr Vec2 LeftTop() const noexcept { return {Left(), Top()}; }
  constexpr Vec2 CenterTop() const noexcept { return {CenterX(), Top()}; }
  constexpr Vec2 RightTop() const noexcept { return {Right(), Top()}; }
  constexpr Vec2 RightCenter() const noexcept { return {Right(), CenterY()}; }
  constexpr Vec2 RightBottom() const noexcept { return {Right(), Bottom()}; }
  constexpr Vec2 CenterBottom() const noexcept { return {CenterX(), Bottom()}; }
  constexpr Vec2 LeftBottom() const noexcept { return {Left(), Bottom()}; }
  constexpr Vec2 LeftCenter() const noexcept { return {Left(), CenterY()}; }

  // About its centre.
  constexpr Aabb GrowBy(double dWidth, double dHeight) const noexcept {
    return {x - dWidth * 0.5, y - dHeight * 0.5, width + dWidth, height + dHeight};
  }
  Str ToString() const;  // left,top,right,bottom
};

struct OvkRect {
  double x = 0, y = 0, width = 0, height = 0;

  static const OvkRect zero;
  friend constexpr bool operator==(const OvkRect&, const OvkRect&) noexcept = default;
  Str ToString() const;  // (x, y, width, height)
};
inline constexpr OvkRect OvkRect::zero{};

struct Circle {
  Vec2 Center;
  double cx = 0, cy = 0, radius = 0;  // the centre as it was given

  constexpr Circle() noexcept = default;
  constexpr Circle(double cx, double cy, double radius) noexcept : Center(cx, cy), cx(cx), cy(cy), radius(radius) {}

  constexpr double Left() const noexcept { return cx - radius; }
  constexpr double Top() const noexcept { return cy - radius; }
  constexpr double Width() const noexcept { return radius * 2; }
  constexpr double Height() const noexcept { return radius * 2; }
  constexpr Circle Relocate(double x, double y) const noexcept { return {x, y, radius}; }
};

// A sector of a circle.
struct Fan {
  Vec2 dir;  // of length 1, or zero
  Vec2 pivot;
  int32_t angle;  // degrees, below a full turn
  double radius;

  Fan(Vec2 pivot, double radius, Vec2 dir, int32_t angle) noexcept
      : dir(dir.Normalize()), pivot(pivot), angle(angle % 360), radius(radius) {}
  friend constexpr bool operator==(const Fan&, const Fan&) noexcept = default;
};

struct Line {
  Vec2 p, d;  // a point on it, and its direction

  constexpr Line(Vec2 point, Vec2 direction) noexcept : p(point), d(direction) {}
  // The direction is +X turned clockwise, in radians.
  Line(Vec2 point, double angle) noexcept : Line(point, Vec2::right.Rotate(angle)) {}
  Line(double x, double y, double angle) noexcept : Line(Vec2(x, y), angle) {}
};

struct LineSegment {
  Vec2 pointA, pointB;

  constexpr LineSegment(Vec2 pointA, Vec2 pointB) noexcept : pointA(pointA), pointB(pointB) {}
  constexpr LineSegment(double ax, double ay, double bx, double by) noexcept : pointA(ax, ay), pointB(bx, by) {}
  // In either direction.
  friend constexpr bool operator==(const LineSegment& s, const LineSegment& o) noexcept {
    return (s.pointA == o.pointA && s.pointB == o.pointB) || (s.pointA == o.pointB && s.pointB == o.pointA);
  }
  Str ToString() const;  // 1, 2 - 3, 4
};

// A rectangle turned by an angle.
struct OBB {
  Vec2 corners[4];

  OBB(Vec2 center, double width, double height, double radian) noexcept;
  void Relocate(Vec2 center) noexcept;
};

namespace Geometry {
// The corners of a rectangle, the one with the smallest coordinates first. With `anticlockwise` they
// run clockwise (Y up), and without it anticlockwise, as hit tests need them. IndexError if there is
// no room for four.
void RectPoints(std::span<Vec2> buffer, Vec2 center, double width, double height, bool anticlockwise);
}  // namespace Geometry

// A point that would make a polygon other than convex.
class InvalidPointException : public Error {
 public:
  using Error::Error;
  std::vector<Vec2> Points;  // those that the polygon was to have
  Vec2 AbnormalPoint;
};

// A convex polygon.
class Convex {
 public:
  // InvalidPointException for a point that is there already or makes it concave, IndexError
  // for a polygon without an area.
  explicit Convex(std::span<const Vec2> points);

  int32_t PCount() const noexcept { return static_cast<int32_t>(pts_.size()); }
  // A corner, and the edge from it to the next one.
  Vec2 GetP(int32_t i) const {
    if (static_cast<size_t>(i) >= pts_.size()) ThrowIndex();
    return pts_[static_cast<size_t>(i)];
  }
  Vec2 GetV(int32_t i) const { return GetP(i + 1 < PCount() ? i + 1 : 0) - GetP(i); }
  Vec2 Centroid() const noexcept { return centroid_; }
  bool IsClockwise() const { return PCount() >= 3 && (GetV(0) ^ GetV(1)) < 0; }
  // With every corner moved outwards.
  Convex GrowBy(double length) const;

 private:
  void Add(Vec2 point);

  std::vector<Vec2> pts_;
  Vec2 centroid_;
};

namespace Geometry {
// The body of an object that others bump into: a rectangle whose width lies along the direction.
Convex ColliderBox(Vec2 center, Vec2 lookDir, double width, double height);
}  // namespace Geometry

}  // namespace Util
