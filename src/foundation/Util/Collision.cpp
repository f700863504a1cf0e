/*
 * Tests circles, fans, segments and convex polygons for contact. The polygon checks project both
 * shapes onto the normals of the edges and stop at the first axis that separates them.
 * CircleConvexTest instead walks the edges, and also finds the move that frees the circle.
 */
#include "foundation/Util/Collision.h"

#include <cmath>
#include <numbers>

#include "base/Numbers.h"

namespace Util {

namespace Collision {

namespace {

// For each edge, the direction across it.
template <class Test>
bool AllNormals(std::span<const Vec2> points, Test test) {
  for (size_t i = 0; i < points.size(); ++i)
    if (!test((points[i + 1 < points.size() ? i + 1 : 0] - points[i]).Orthogonal(true).Normalize())) return false;
  return !points.empty();
}

// The gap between two ranges must be negative: 0 to 2 and 2 to 5 have a gap of 0 and don't
// overlap.
bool Overlap(double minA, double maxA, double minB, double maxB) { return !((minA < minB ? minB - maxA : minA - maxB) >= 0); }

}  // namespace

bool CheckCircleToFan(Vec2 centerA, double radiusA, Vec2 pivotB, double radiusB, Vec2 dirB, int32_t angle) noexcept {
  if (centerA.DistanceTo(pivotB) > radiusA + radiusB) return false;
  const auto degrees = [](double radian) { return ToInt(radian * 57.295780181884766); };
  const int32_t width = degrees(std::atan2(radiusA, radiusB));
  const int32_t off = degrees(std::fabs(Vec2::GetRadian(dirB, centerA - pivotB)));
  // Folds angles beyond 180, so 270 counts as 90. With both radii 1, width is 45, and a fan of 60
  // accepts an off below 120.
  return 2 * (off < 181 ? off : 360 - off) < angle + 4 * width;
}

bool CheckCircleToLineSegment(Vec2 circleA, double radiusA, Vec2 start, Vec2 end) noexcept {
  return circleA.DistanceTo(start) <= radiusA || circleA.DistanceTo(end) <= radiusA || MATH::IntersectSegment(circleA, radiusA, start, end);
}

void CalculateProjectionPoints(Vec2 axis, std::span<const Vec2> points, double& min, double& max) noexcept {
  // Starting from the first point matters: a start at 0 would stretch the range of a polygon away
  // from the origin.
  min = max = points.empty() ? 0 : axis * points[0];
  for (Vec2 point : points) {
    const double place = axis * point;
    if (place < min) min = place;
    if (place > max) max = place;
  }
}

bool CheckPolygonToPolygon(std::span<const Vec2> pointsA, std::span<const Vec2> pointsB) noexcept {
  const auto overlap = [&](Vec2 axis) {
    double minA, maxA, minB, maxB;
    CalculateProjectionPoints(axis, pointsA, minA, maxA);
    CalculateProjectionPoints(axis, pointsB, minB, maxB);
    return Overlap(minA, maxA, minB, maxB);
  };
  return AllNormals(pointsA, overlap) && AllNormals(pointsB, overlap);
}

// No axis towards the nearest corner is tested. A circle of radius 1 at (1.9, 1.9) thus hits the
// square from 0 to 1, though the corner is about 1.27 away.
bool CheckCircleToPolygon(std::span<const Vec2> pointsA, Vec2 centerB, double radiusB) noexcept {
  return AllNormals(pointsA, [&](Vec2 axis) {
    double min, max;
    CalculateProjectionPoints(axis, pointsA, min, max);
    return Overlap(min, max, axis * centerB - radiusB, axis * centerB + radiusB);
  });
}

bool CircleConvexTest(const Circle& circle, const Convex& convex, Vec2& depth) {
  const auto isInCircle = [&](Vec2 p) { return IntersectionTester::Intersects(circle, p.X, p.Y); };
  const double radius = circle.radius;
  const Vec2 middle = convex.Centroid();
  Vec2 center = circle.Center;
  // Stays zero on a miss.
  depth = Vec2::zero;
  for (int32_t i = 0, count = convex.PCount(); i < count; ++i) {
    const int32_t next = i + 1 < count ? i + 1 : 0;
    const Vec2 a = convex.GetP(i), b = convex.GetP(next), edge = convex.GetV(i), along = edge.Normalize();
    // At or above 0 means on the inner side of the edge. If the centre is outside the next edge
    // only, that edge's own turn deals with it.
    const bool insideEdge = (edge ^ (center - a)) >= 0, insideNext = (convex.GetV(next) ^ (center - b)) >= 0;
    bool hit = false;
    if (insideEdge && insideNext) {
      if (isInCircle(b)) {
        // From the corner itself there is no direction to normalize, so the centre is nudged along
        // X.
        if (center == b) center = center + Vec2(0.1 * radius, 0);
        // The centre is inside, so the circle's far side must come to the corner: with radius 2
        // and the corner 1 away, it moves 3 towards it.
        depth = b - (center - (b - center).Normalize() * radius);
        return true;
      }
      // In the triangle that the edge makes with the middle.
      hit = ((middle - b) ^ (center - b)) > 0 && ((a - middle) ^ (center - middle)) > 0;
    } else if (insideNext) {
      const double place = along * (center - a);
      hit = std::fabs(along ^ (center - a)) < radius && ((0 < place && place < edge.magnitude()) || isInCircle(b) || isInCircle(a));
    } else if (!insideEdge && isInCircle(b)) {
      // The centre is outside here, so the near side moves to the corner: the same numbers give 1,
      // away from it.
      depth = b - (center + (b - center).Normalize() * radius);
      return true;
    }
    if (hit) {
      const Vec2 foot = a + along * (along * (center - a));
      // Brings the circle's innermost point, seen across the edge, onto the edge's line.
      depth = foot - (center + along.Orthogonal(true) * radius);
      return true;
    }
  }
  return false;
}

}  // namespace Collision

bool IntersectionTester::Intersects(const Convex& c, double x, double y) {
  // A point on an edge's line fails too, as IsIn wants strictly less than 0.
  for (int32_t i = 0; i < c.PCount(); ++i)
    if (!IsIn(Line(c.GetP(i), c.GetV(i)), x, y)) return false;
  return true;
}

}  // namespace Util
