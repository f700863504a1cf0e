/*
 * Builds rectangles and convex polygons from their corners. A Convex takes its points one by one,
 * each checked against the corners before it, while the same loop sums up area and centroid.
 * GrowBy and ColliderBox only compute new corners and hand them to that constructor, so their
 * results pass the same checks.
 */
#include "foundation/Util/Shapes.h"

#include <cmath>
#include <string>

#include "base/Format.h"
#include "foundation/Util/Collections.h"

namespace Util {

Str Aabb::ToString() const { return Format("{0},{1},{2},{3}", Left(), Top(), Right(), Bottom()); }
Str OvkRect::ToString() const { return Format("({0}, {1}, {2}, {3})", x, y, width, height); }
Str LineSegment::ToString() const { return Format("{0} - {1}", pointA, pointB); }

OBB::OBB(Vec2 center, double width, double height, double radian) noexcept {
  const double cos = std::cos(radian), sin = std::sin(radian);
  // Half the width and half the height along the turned axes. For a 4 by 2 box at (0, 0) and angle
  // 0 the corners are (-2, -1), (2, -1), (2, 1) and (-2, 1).
  const Vec2 x = Vec2(cos, sin) * (width * 0.5), y = Vec2(-sin, cos) * (height * 0.5);
  corners[0] = center - x - y;
  corners[1] = center + x - y;
  corners[2] = center + x + y;
  corners[3] = center - x + y;
}

void OBB::Relocate(Vec2 center) noexcept {
  // The mean of the corners is the present centre, so none has to be stored; moving all four alike
  // keeps size and angle.
  const Vec2 way = center - (corners[0] + corners[1] + corners[2] + corners[3]) / 4;
  for (Vec2& corner : corners) corner = corner + way;
}

void Geometry::RectPoints(std::span<Vec2> buffer, Vec2 c, double w, double h, bool anticlockwise) {
  if (buffer.size() < 4) ThrowIndex();
  const double hw = w * 0.5, hh = h * 0.5;
  buffer[0] = {c.X - hw, c.Y - hh};
  buffer[1] = {c.X + hw, c.Y - hh};
  buffer[2] = {c.X + hw, c.Y + hh};
  buffer[3] = {c.X - hw, c.Y + hh};
  // Swapping the second and fourth corners reverses the direction and keeps the first in place.
  if (anticlockwise) std::swap(buffer[1], buffer[3]);
}

Convex::Convex(std::span<const Vec2> points) {
  pts_.reserve(points.size());
  double area = 0, x = 0, y = 0;  // minus twice the area, and its moments
  for (const Vec2& p : points) {
    // The first point's predecessor is the last one, which closes the outline.
    const Vec2& before = &p == points.data() ? points.back() : *(&p - 1);
    try {
      Add(p);
    } catch (InvalidPointException& e) {
      // Whoever catches this gets the whole intended outline and the point that broke it.
      e.Points.assign(points.begin(), points.end());
      e.AbnormalPoint = p;
      throw;
    }
    // The cross product of neighbouring corners, negated. For the square (0, 0), (2, 0), (2, 2),
    // (0, 2) the area sum is -8 and both moments are -24, so the centroid is -24 / -24 = 1 on each
    // axis; the sign cancels for either direction.
    const double f = p.X * before.Y - before.X * p.Y;
    area += f;
    x += f * (p.X + before.X);
    y += f * (p.Y + before.Y);
  }
  // Catches an empty list, fewer than three points and points on one line, before the division.
  if (std::fabs(area) < 1e-7f) throw IndexError("Avoid division by zero");
  centroid_ = {x / (3 * area), y / (3 * area)};
}

void Convex::Add(Vec2 p) {
  const int32_t count = PCount();
  if (count >= 2 && Contains(pts_, p)) throw InvalidPointException("Point duplication.");
  if (count >= 3) {
    const Vec2 last = GetV(count - 2), toPoint = p - pts_.back(), toStart = pts_[0] - p;
    const double turn = toPoint ^ toStart;
    // The turns at the last corner and at the start must have the same sign as the turn at the new
    // point. After (0, 0), (2, 0), (2, 2), the point (1.5, 0.5) turns by -2 where the last corner
    // turns by 1, so it is refused. A product of 0 passes, so points along a straight edge are
    // allowed.
    if ((last ^ toPoint) * turn < 0 || turn * (toStart ^ GetV(0)) < 0)
      throw InvalidPointException("The last point requested addition won't make the shape convex.");
  }
  pts_.push_back(p);
}

Convex Convex::GrowBy(double length) const {
  std::vector<Vec2> moved;
  for (int32_t i = 0; i < PCount(); ++i) {
    const Vec2 arriving = GetV(i ? i - 1 : PCount() - 1).Normalize(), leaving = GetV(i).Normalize();
    // The difference of the two unit edges points outwards along the corner's bisector, whichever
    // way the outline runs. The corner itself moves by the length, the edges by less: at a right
    // angle about 0.707 of it.
    moved.push_back(GetP(i) + (arriving - leaving).Normalize() * length);
  }
  return Convex(moved);
}

Convex Geometry::ColliderBox(Vec2 center, Vec2 lookDir, double width, double height) {
  Vec2 corners[4];
  RectPoints(corners, {}, width, height, false);
  const double angle = lookDir.PositiveAtan2();
  // The box is built around (0, 0), so it has to be turned before it is moved; the other order
  // would swing it around the origin.
  for (Vec2& corner : corners) corner = corner.RotateAngleAntiClockwise(angle) + center;
  return Convex(corners);
}

}  // namespace Util
