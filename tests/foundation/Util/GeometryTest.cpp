/*
 * Checks shapes, overlap tests, push-out vectors and combined areas against results worked out by
 * hand. Most cases sit just inside or just outside a limit, since the functions differ in whether
 * touching counts as a hit. A unit square in both corner orders serves many of the tests, because
 * some results depend on the winding. The collider cases are repeated on turned boxes to show that
 * the results turn along.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "foundation/Util/AabbArranger.h"
#include "foundation/Util/AreaDefiner.h"
#include "foundation/Util/Collision.h"

using namespace Util;
using namespace Util::Collision;
using namespace Util::IntersectionTester;

namespace {

// Anticlockwise with y pointing up; the reversed copy below has the same corners in clockwise
// order.
const std::vector<Vec2> square = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
const std::vector<Vec2> clockwise(square.rbegin(), square.rend());

std::vector<Vec2> MovedBy(Vec2 way) {
  std::vector<Vec2> points;
  for (Vec2 p : square) points.push_back(p + way);
  return points;
}

TEST(Shapes, ConvexPolygons) {
  EXPECT_EQ(Convex(square).Centroid(), Vec2(0.5, 0.5));
  EXPECT_EQ(Convex(clockwise).Centroid(), Vec2(0.5, 0.5));
  EXPECT_FALSE(Convex(square).IsClockwise());
  EXPECT_TRUE(Convex(clockwise).IsClockwise());
  // Growing moves the corner one unit away from the centre along the diagonal, to about (-0.707,
  // -0.707), not one unit on each axis.
  EXPECT_LT(Convex(square).GrowBy(1).GetP(0).DistanceTo({-std::sqrt(0.5), -std::sqrt(0.5)}), 1e-9);
  EXPECT_THROW(Convex(square).GetP(4), IndexError);

  // The first two lists fail at a certain point, the next three enclose no area. The last one
  // passes, as a point may repeat the one directly before it.
  struct {
    std::vector<Vec2> points;
    std::string message;
  } cases[] = {
      {{{0, 0}, {1, 0}, {0.5, -1}, {0.5, 2}}, "The last point requested addition won't make the shape convex."},
      {{{0, 0}, {1, 0}, {0, 0}, {0, 1}}, "Point duplication."},
      {{{0, 0}, {1, 0}, {2, 0}}, "Avoid division by zero"},
      {{{0, 0}, {1, 0}}, "Avoid division by zero"},
      {{}, "Avoid division by zero"},
      {{{0, 0}, {0, 0}, {1, 0}, {0, 1}}, "none"},
  };
  for (const auto& c : cases) {
    std::string message = "none";
    try {
      Convex convex(c.points);
    } catch (const InvalidPointException& e) {
      message = e.what();
      EXPECT_EQ(e.Points, c.points);
      // The duplicate is at index 2 of its list, the point that breaks the convex shape at index
      // 3.
      EXPECT_EQ(e.AbnormalPoint, c.points[message.starts_with("Point") ? 2 : 3]);
    } catch (const IndexError& e) {
      message = e.what();
    }
    EXPECT_EQ(message, c.message);
  }
}

TEST(Shapes, BoxesFansAndSegments) {
  // Built from a corner, a width and a height, but printed as two corners. The growth is shared by
  // both sides: 0 - 1 = -1 and 4 + 1 = 5.
  EXPECT_EQ(Aabb(0, 0, 4, 2).GrowBy(2, 2).ToString(), "-1,-1,5,3");
  EXPECT_EQ(OvkRect(1, 2, 3, 4).ToString(), "(1, 2, 3, 4)");
  // Full turns are taken off and the sign stays: -370 becomes -10, and 450 below becomes 90. The
  // length of the direction doesn't matter either.
  EXPECT_EQ(Fan({}, 1, {}, -370).angle, -10);
  EXPECT_EQ(Fan({}, 1, {0, 5}, 90), Fan({}, 1, {0, 1}, 450));
  EXPECT_EQ(LineSegment(1, 2, 3, 4), LineSegment(3, 4, 1, 2));
  EXPECT_EQ(LineSegment(1, 2, 3, 4).ToString(), "1, 2 - 3, 4");
  EXPECT_EQ(Line({1, 2}, M_PI / 2).d, Vec2(0, -1));
  // The corners lie half the size from the centre, at (±1, ±0.5). Relocate moves them along, so
  // corner 3 becomes (5 - 1, 5 + 0.5).
  OBB box({0, 0}, 2, 1, 0);
  EXPECT_EQ(box.corners[1], Vec2(1, -0.5));
  box.Relocate({5, 5});
  EXPECT_EQ(box.corners[3], Vec2(4, 5.5));
  Vec2 corners[4];
  Geometry::RectPoints(corners, {0, 0}, 2, 2, false);
  EXPECT_FALSE(Convex(corners).IsClockwise());
  Geometry::RectPoints(corners, {0, 0}, 2, 2, true);
  EXPECT_TRUE(Convex(corners).IsClockwise());
  EXPECT_THROW(Geometry::RectPoints(std::span(corners, 3), {}, 2, 2, true), IndexError);
}

TEST(Collision, SkillAreas) {
  EXPECT_TRUE(CheckCircleToCircle({0, 0}, 1, {3, 0}, 2));
  // A ring from 4 to 10 and a target of radius 2: touching counts on both sides, at 10 + 2 = 12
  // and at 4 - 2 = 2. At 1.9 the target lies wholly in the hole.
  EXPECT_TRUE(IsInCircle({0, 0}, 4, 10, {12, 0}, 2));
  EXPECT_FALSE(IsInCircle({0, 0}, 4, 10, {12.1, 0}, 2));
  EXPECT_TRUE(IsInCircle({0, 0}, 4, 10, {2, 0}, 2));
  EXPECT_FALSE(IsInCircle({0, 0}, 4, 10, {1.9, 0}, 2));

  // The target's radius of 3 extends the reach but not the angle: a centre at 46 degrees misses
  // the half angle of 45 although the circle overlaps the fan. A zero direction accepts every
  // angle.
  const auto inFan = [](Vec2 target, Vec2 direction = {1, 0}) { return IsInFan({0, 0}, direction, target, 3, 0, 10, 90); };
  EXPECT_TRUE(inFan(MATH::AngleToVec(44.9) * 5));
  EXPECT_FALSE(inFan(MATH::AngleToVec(-46) * 5));
  EXPECT_FALSE(inFan({13.1, 0}));
  EXPECT_TRUE(inFan({0, 0}));
  EXPECT_TRUE(inFan({-5, 0}, {0, 0}));

  // The strip is 10 long and 2 wide, the target's radius 0.5, so the limits are 10.5 and 1.5. The
  // last target keeps both but is 0.57 from the corner (10, 1), hence a miss.
  const std::pair<Vec2, bool> targets[] = {
      {{10.4, 0}, true}, {{10.6, 0}, false}, {{5, 1.4}, true}, {{5, -1.6}, false}, {{10.4, 1.4}, false}};
  for (auto [target, hit] : targets) {
    EXPECT_EQ(IsInSquare({0, 0}, target, 0.5, 0, 10, 2, 0), hit);
    // The same layout, turned and shifted as a whole, must give the same answers.
    EXPECT_EQ(IsInSquare({1, 1}, target.RotateAntiClockwise(2) + Vec2(1, 1), 0.5, 0, 10, 2, 2), hit);
  }
}

TEST(Collision, CoarseTests) {
  // Half of 61 is 30.5, yet 30.9 hits and 31.1 doesn't, which fits an angle cut to whole degrees.
  const auto inFan = [](double angle) { return CheckCircleToFan(MATH::AngleToVec(angle) * 5, 0, {0, 0}, 10, {1, 0}, 61); };
  EXPECT_TRUE(inFan(30.9));
  EXPECT_FALSE(inFan(31.1));
  // The angles are about 1.1 and -5.7 degrees; across zero they are 6.9 apart, within the half
  // angle of 15.
  EXPECT_TRUE(CheckCircleToFan({5, 0.1}, 0, Fan({0, 0}, 10, {1, -0.1}, 30)));
  // A segment wholly inside the circle counts here, unlike in MATH::IntersectSegment.
  EXPECT_TRUE(CheckCircleToLineSegment({0, 0}, 5, LineSegment(-1, 0, 1, 0)));
  EXPECT_FALSE(CheckCircleToLineSegment({0, 0}, 5, {-1, 6}, {1, 6}));
  EXPECT_FALSE(CheckPolygonToPolygon(square, MovedBy({1.5, 0})));
  // Polygons that only share an edge don't collide, and an empty polygon collides with nothing.
  EXPECT_FALSE(CheckPolygonToPolygon(square, MovedBy({1, 0})));
  EXPECT_TRUE(CheckPolygonToPolygon(square, MovedBy({0.5, 0.5})));
  EXPECT_FALSE(CheckPolygonToPolygon(square, {}));
  EXPECT_TRUE(CheckCircleToPolygon(square, {1.4, 0.5}, 0.5));
  EXPECT_FALSE(CheckCircleToPolygon(square, {1.6, 0.5}, 0.5));
}

TEST(Collision, PointsInShapes) {
  // Points and boxes on the border are outside for Intersects, while IsIn accepts a box that fills
  // the outer one exactly.
  EXPECT_FALSE(Intersects(Aabb(0, 0, 1, 1), 1, 0.5));
  EXPECT_FALSE(Intersects(Aabb(0, 0, 1, 1), Aabb(1, 0, 1, 1)));
  EXPECT_TRUE(Intersects(Aabb(0, 0, 1, 1), Aabb(0.9, 0, 1, 1)));
  EXPECT_TRUE(IsIn(Aabb(0, 0, 1, 1), Aabb(0, 0, 1, 1)));
  EXPECT_FALSE(IsIn(Aabb(0, 0, 1, 1), Aabb(0, 0, 1, 1.1)));
  EXPECT_FALSE(Intersects(Circle(0, 0, 5), 3, 4));
  // The circle counts by its extent on each axis: 1.4 - 0.5 = 0.9 is below 1, though the corner is
  // 0.57 away.
  EXPECT_TRUE(Intersects(Circle(1.4, 1.4, 0.5), Aabb(0, 0, 1, 1)));
  EXPECT_FALSE(Intersects(Circle(1.5, 0, 0.5), Aabb(0, 0, 1, 1)));
  EXPECT_TRUE(Intersects(Convex(square), 0.5, 0.5));
  EXPECT_FALSE(Intersects(Convex(square), 1, 0.5));
  // The point test needs anticlockwise corners; with clockwise ones even the centre is outside.
  EXPECT_FALSE(Intersects(Convex(clockwise), 0.5, 0.5));
}

TEST(Collision, CollidersPushOutOrHoldIn) {
  // Places are relative to the centre of a box reaching 1 each way, for a circle of radius 0.5. At
  // 1.2 it gets out by 1.5 - 1.2 = 0.3 and back inside by 1.2 + 0.5 - 1 = 0.7. "leaves" means that
  // it isn't wholly inside.
  struct {
    Vec2 circle;
    bool hit;
    Vec2 out;
    bool leaves;
    Vec2 back;
  } cases[] = {
      {{1.2, 0}, true, {0.3, 0}, true, {-0.7, 0}}, {{-1.2, 0}, true, {-0.3, 0}, true, {0.7, 0}},
      {{0, 1.2}, true, {0, 0.3}, true, {0, -0.7}}, {{0, -1.2}, true, {0, -0.3}, true, {0, 0.7}},
      {{0.8, 0}, true, {0.7, 0}, true, {-0.3, 0}}, {{0, 0}, true, {1.5, 0}, false, {}},
      {{2, 0}, false, {}, true, {-1.5, 0}},
  };
  for (const double angle : {0, 30, 90, 180, 270}) {
    const auto turn = [=](Vec2 v) { return v.RotateAngleAntiClockwise(angle); };
    const Convex box = Geometry::ColliderBox({10, 0}, turn({1, 0}), 2, 2);
    for (const auto& c : cases) {
      const Vec2 at = turn(c.circle);
      const Circle circle(at.X + 10, at.Y, 0.5);
      Vec2 depth;
      EXPECT_EQ(CircleConvexAABBTest(circle, box, depth), c.hit) << at.ToString().view();
      // From the exact centre all four ways out are 1.5 long, so on a turned box rounding may pick
      // another one.
      if (angle == 0 || c.circle != Vec2::zero) {
        EXPECT_LT(depth.DistanceTo(turn(c.out)), 1e-5) << at.ToString().view();
      }
      EXPECT_EQ(ReversalCircleConvexAABBTest(circle, box, depth), c.leaves) << at.ToString().view();
      // The vector still holds the way out from the first call, so a circle wholly inside must
      // have it set back to zero.
      EXPECT_LT(depth.DistanceTo(turn(c.back)), 1e-5) << at.ToString().view();
    }
  }
}

TEST(Collision, CircleConvexTestPushesCirclesOut) {
  const Vec2 corners[] = {{0, 0}, {4, 0}, {4, 4}, {0, 4}};
  const Convex box(corners);
  const double beyond = std::sqrt(0.5);
  // Near a corner the circle is pushed along the diagonal until it is 1 away, so both coordinates
  // grow by 0.707. Inside, (2.1, 1) leaves through the nearest side, 1 + 1 = 2 downwards. A centre
  // exactly on a corner gives no direction and moves 1.1 to the left. Touching is no hit, and a
  // miss leaves the vector zero.
  struct {
    Vec2 circle;
    bool hit;
    Vec2 pushedTo;
  } cases[] = {
      {{2, -0.5}, true, {2, -1}},
      {{4.5, 3}, true, {5, 3}},
      {{4.5, 4.5}, true, {4 + beyond, 4 + beyond}},
      {{3.5, 3.5}, true, {4 + beyond, 4 + beyond}},
      {{0, 4}, true, {-1.1, 4}},
      {{2.1, 1}, true, {2.1, -1}},
      {{2, -1}, false, {2, -1}},
      {{4.8, 4.8}, false, {4.8, 4.8}},
  };
  for (const auto& c : cases) {
    Vec2 depth;
    EXPECT_EQ(CircleConvexTest(Circle(c.circle.X, c.circle.Y, 1), box, depth), c.hit) << c.circle.ToString().view();
    EXPECT_LT((c.circle + depth).DistanceTo(c.pushedTo), 1e-9) << c.circle.ToString().view() << " by " << depth.ToString().view();
  }
}

TEST(Areas, Combine) {
  const Ref<AreaDefiner> a = Ref<AabbArea>::New(0., 0., 2., 2.), b = AreaDefiner::CreateRadial(2, 1, 1), c = Ref<ConvexArea>::New(square);
  const auto inside = [&](Vec2 point) {
    std::string areas;
    // One digit per area, in this order. The operators work from left to right, so the fourth is
    // (a + b) - a. The ^ means the common part: (1.5, 1) is in both a and b and gives 1.
    for (const auto& area : {a, b, c, a + b - a, a ^ b, a - c}) areas += area->Intersects(point) ? '1' : '0';
    return areas;
  };
  EXPECT_EQ(inside({0.5, 0.5}), "101000");
  EXPECT_EQ(inside({1.5, 1}), "110011");
  EXPECT_EQ(inside({2.5, 1}), "010100");
  // On the border of both the box and the circle, which belongs to neither.
  EXPECT_EQ(inside({2, 0}), "000000");
}

TEST(Areas, ArrangesBoxesInAWindow) {
  const auto texts = [](const std::vector<Aabb>& boxes) {
    std::string text;
    for (const Aabb& box : boxes) (text += box.ToString()) += ' ';
    return text;
  };
  const Aabb small(9, 9, 10, 10), window(0, 0, 25, 25);
  // Only the sizes matter, not the places given. Boxes are kept 1 apart, hence 11 after 10, and
  // the one larger than the window is left out.
  EXPECT_EQ(texts(AabbArranger(window, {small, small, {0, 0, 30, 30}, small}).Arrange()), "0,0,10,10 11,11,21,21 0,11,10,21 ");
  EXPECT_EQ(texts(AabbArranger(window, {}).Arrange()), "");
}

}  // namespace
