/*
 * Compares approximated angles, ranges, placements, random choices, matrices and easing curves
 * with exact or separately computed values. Random results are checked by what must hold for every
 * draw, such as distances or membership. The easing tests use a second set of formulas for a move
 * from 0 to 1 and scale it to the start, change and duration under test.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "base/Errors.h"
#include "foundation/Util/Easing.h"
#include "foundation/Util/MATH.h"
#include "foundation/Util/Matrix.h"

using namespace Util;
using namespace Util::MATH;

namespace {

TEST(Math, Directions) {
  // Differs from std::atan2, which gives 0 here.
  EXPECT_TRUE(std::isnan(atan2Approximation(0, 0)));
  EXPECT_EQ(atan2Approximation(0, -1), 3.1415927410125732);
  EXPECT_EQ(atan2Approximation(-1, 0), -1.5707963267948966);
  // Stops short of ±pi, where the angle jumps from one sign to the other and a small error would
  // look like a full turn.
  for (double angle = -3.1; angle < 3.1; angle += 0.01) EXPECT_NEAR(atan2Approximation(std::sin(angle), std::cos(angle)), angle, 1e-5);
  // The sign gives the way to turn: anticlockwise is positive.
  EXPECT_NEAR(AngleWithTwoDirection({1, 0}, {0, 1}), 90, 1e-4);
  EXPECT_NEAR(AngleWithTwoDirection({0, 1}, {1, 0}), -90, 1e-4);
  // About -179.99 is cut towards zero, not rounded to -180.
  EXPECT_EQ(VecToAngleInt(-1, -0.0001), -179);
  EXPECT_NEAR(VecToDegree(AngleToVec(-123)), -123, 1e-4);
  std::string arrows;
  for (int angle = 0; angle < 360; angle += 45) arrows += ToChar(AngleToVec(angle));
  // Each arrow covers 45 degrees around its own direction, so 350 still points right, while 23 is
  // just past the limit of 22.5. A zero vector gives a dot.
  EXPECT_EQ(arrows + ToChar(AngleToVec(350)) + ToChar(AngleToVec(23)) + ToChar({}), "→↗↑↖←↙↓↘→↗.");
}

TEST(Math, ClampsAndWaves) {
  EXPECT_EQ(Clamp(5, 1, 3), 3);
  EXPECT_EQ(Clamp(0.5, 1, 3), 1.0);
  EXPECT_TRUE(std::isnan(Clamp01(NAN)));
  // The ratio isn't clamped: 1 + (3 - 1) * 2 = 5.
  EXPECT_EQ(Lerp(1, 3, 2), 5);
  EXPECT_NEAR(Sin(0.25, 2, 4), 4, 1e-9);
  EXPECT_NEAR(Cos(0, 2, 4), 4, 1e-9);
  EXPECT_NEAR(GetPowRatio(0.25, true), 0.5, 1e-9);
}

TEST(Math, Ranges) {
  // The distance is exactly 5, which the first function excludes and the second includes.
  EXPECT_FALSE(IsInRange({0, 0}, {3, 4}, 5));
  EXPECT_TRUE(IsInRadialRange({0, 0}, {3, 4}, 5));
  EXPECT_FALSE(IntersectSegment({0, 0}, 5, {-1, 0}, {1, 0}));  // wholly inside
  EXPECT_TRUE(IntersectSegment({0, 0}, 5, {-1, 0}, {9, 0}));
  EXPECT_TRUE(IntersectSegment({0, 0}, 5, {-1, 5}, {1, 5}));  // a tangent
  // The full line touches the circle at (0, 5), but the segment starts only at x = 6.
  EXPECT_FALSE(IntersectSegment({0, 0}, 5, {6, 5}, {7, 5}));
  EXPECT_FALSE(IntersectSegment({0, 0}, 5, {5, 0}, {5, 0}));
}

TEST(Math, PointsOnRings) {
  // Circles of radius 1 around a central one. Ring n holds 6 * n of them, so the rings start at 1,
  // 7 and 19, each on the positive x axis. Index 6 closes the first ring at 300 degrees.
  const std::pair<uint32_t, Vec2> packed[] = {{0, {0, 0}}, {1, {2, 0}}, {6, {1, -std::sqrt(3)}}, {7, {4, 0}}, {19, {6, 0}}};
  for (auto [index, place] : packed) EXPECT_LT(ToVec2(GetHexagonalCirclePackLocation(1, index)).DistanceTo(place), 1e-9) << index;

  std::vector<Vec2> points;
  // The end angle is left out: this call adds 0, 30 and 60 degrees, the next 90, 60 and 30, and a
  // step of zero adds nothing, which makes six points.
  PopulateArcEdgePoints(points, 2, 0, 90, 30);
  PopulateArcEdgePoints(points, 2, 90, 0, -30);
  PopulateArcEdgePoints(points, 2, 0, 90, 0);
  ASSERT_EQ(points.size(), 6u);
  EXPECT_LT(points[2].DistanceTo({1, std::sqrt(3)}), 1e-9);
  EXPECT_EQ(points[3], Vec2(0, 2));
  // A step that leads away from the end throws, and so does a radius of zero.
  for (auto [begin, end, step, radius] : {std::array{90., 0., 30., 1.}, {0, 90, -30, 1}, {0, 90, 30, 0}})
    EXPECT_THROW(PopulateArcEdgePoints(points, radius, begin, end, step), ArgumentError);

  const auto circles = PlaceUniformlySizedCirclesRandomlyOnRadialRange(12, 1, 3, 6);
  for (size_t i = 0; i < circles.size(); ++i) {
    EXPECT_GE(circles[i].magnitude(), 3 - 1e-9);
    // Circles of radius 1 may touch at a distance of 2; the allowance covers small overlaps left
    // by the placement.
    for (size_t j = 0; j < i; ++j) EXPECT_GE(circles[i].DistanceTo(circles[j]), 2 - 0.01);
  }
  // With no usable radius, or one far too large for the ring, the result still has the requested
  // length but holds only zero vectors.
  for (double radius : {0., -1., 100.}) {
    const auto none = PlaceUniformlySizedCirclesRandomlyOnRadialRange(2, radius, 3, 6);
    EXPECT_EQ(none, std::vector<Vec2>(2)) << radius;
  }
}

TEST(Math, RandomChoices) {
  // Both ends belong to the range, so three distinct picks must use up 3, 4 and 5. A fourth isn't
  // possible and throws.
  auto chosen = RandIndexChoice({3, 5}, 3);
  std::sort(chosen.begin(), chosen.end());
  EXPECT_EQ(chosen, (std::vector{3, 4, 5}));
  EXPECT_THROW(RandIndexChoice({3, 5}, 4), ArgumentError);
  std::vector<int> list = {1, 2, 3, 4, 5, 6, 7, 8};
  const auto sorted = list;
  Shuffle(list);
  // Tests only that no element is lost or doubled, since a shuffle may return the old order by
  // chance.
  EXPECT_TRUE(std::is_permutation(list.begin(), list.end(), sorted.begin()));
}

TEST(Matrix, ProductsAndDeterminants) {
  EXPECT_EQ(Matrix2::Rotation(M_PI / 2) * Vec2(1, 0), Vec2(0, 1));
  EXPECT_EQ(Matrix2({1, 2}, {3, 4}).Determinant(), -2);
  // Tells rows from columns: the first row (1, 2) times the first column (0, 1) is 2, whereas
  // swapped storage would give 3.
  EXPECT_EQ((Matrix2(1, 2, 3, 4) * Matrix2(0, 1, 1, 0)).a00, 2);
  const Matrix3 m{1, 2, 3, 4, 5, 6, 7, 8, 10};
  EXPECT_EQ(m.Determinant(), -3);
  EXPECT_EQ((m * m)(1, 2), 4 * 3 + 5 * 6 + 6 * 10);
  EXPECT_EQ((m + m - m)(2, 0), 7);
  EXPECT_THROW(m(3, 0), IndexError);
  EXPECT_EQ((PolarCoordinate{3, M_PI / 2}.ToString()), "r:3, theta:90.00");
}

// The curves' own formulas, for a move from 0 by 1 in 1.
double Formula(EasingType type, EasingFlag flag, double t) {
  // For the curves with two halves, u runs from 0 to 2 and the second half starts at 1; v and w
  // count up to zero at the end of the move.
  const double pi = M_PI, u = 2 * t, v = u - 2, w = t - 1;
  const bool first = u < 1;
  const double s = 1.70158, z = 2.5949095;
  // All three values are computed before one is picked, so each must be harmless for every t from
  // 0 to 1.
  auto pick = [&](double in, double out, double both) { return flag == EasingFlag::In ? in : flag == EasingFlag::Out ? out : both; };
  switch (type) {
    case EasingType::Quad:
      return pick(t * t, -t * (t - 2), first ? u * u / 2 : -((u - 1) * (u - 3) - 1) / 2);
    case EasingType::Quart:
      return pick(std::pow(t, 4), 1 - std::pow(w, 4), first ? std::pow(u, 4) / 2 : -(std::pow(v, 4) - 2) / 2);
    case EasingType::Sine:
      return pick(1 - std::cos(t * pi / 2), std::sin(t * pi / 2), -(std::cos(pi * t) - 1) / 2);
    case EasingType::Expo:
      return pick(std::pow(2, 10 * w), 1 - std::pow(2, -10 * t),
                  first ? std::pow(2, 10 * (u - 1)) / 2 : (2 - std::pow(2, -10 * (u - 1))) / 2);
    case EasingType::Circ:
      return pick(1 - std::sqrt(1 - t * t), std::sqrt(1 - w * w), first ? (1 - std::sqrt(1 - u * u)) / 2 : (std::sqrt(1 - v * v) + 1) / 2);
    case EasingType::Elastic: {
      const double p = 0.3, q = 0.45;
      const double wave = std::sin((u - 1 - q / 4) * 2 * pi / q) / 2;
      return pick(-std::pow(2, 10 * w) * std::sin((w - p / 4) * 2 * pi / p), std::pow(2, -10 * t) * std::sin((t - p / 4) * 2 * pi / p) + 1,
                  first ? -std::pow(2, 10 * (u - 1)) * wave : std::pow(2, -10 * (u - 1)) * wave + 1);
    }
    case EasingType::Back:
      return pick(t * t * ((s + 1) * t - s), w * w * ((s + 1) * w + s) + 1,
                  first ? u * u * ((z + 1) * u - z) / 2 : (v * v * ((z + 1) * v + z) + 2) / 2);
    default:
      // No comparison with NaN succeeds, so a type without a formula here fails the test.
      return NAN;
  }
}

TEST(Easing, FollowsTheCurves) {
  for (auto type :
       {EasingType::Quad, EasingType::Quart, EasingType::Sine, EasingType::Expo, EasingType::Circ, EasingType::Elastic, EasingType::Back})
    for (auto flag : {EasingFlag::In, EasingFlag::Out, EasingFlag::InOut})
      for (double t = 0.05; t < 1; t += 0.1)
        EXPECT_NEAR(Easing::Calculation(type, flag, 2 * t, 5, 10, 2, true), 5 + 10 * Formula(type, flag, t), 1e-5)
            << int(type) << ' ' << int(flag) << ' ' << t;
  // Only the Out curve is listed; the others follow from it. At 0.2 it gives 0.3025, so In at 0.8
  // is 0.6975 and InOut at 0.6 is 0.65125.
  const std::pair<double, double> bounces[] = {{0.2, 0.3025}, {0.5, 0.765625}, {0.8, 0.94}, {0.95, 0.984531}, {1, 1}};
  for (auto [t, height] : bounces) {
    EXPECT_NEAR(Easing::Progress(EasingType::Bounce, EasingFlag::Out, t), height, 1e-6);
    EXPECT_NEAR(Easing::Progress(EasingType::Bounce, EasingFlag::In, 1 - t), 1 - height, 1e-6);
    EXPECT_NEAR(Easing::Progress(EasingType::Bounce, EasingFlag::InOut, 0.5 + t / 2), 0.5 + height / 2, 1e-6);
  }
}

TEST(Easing, StartsAndEnds) {
  // At time 3 of 2 the safe form stops at the end, 5 + 10, while the other runs on to 5 + 10 *
  // 1.5² = 27.5.
  const auto quad = [](double time, bool safe) { return Easing::Calculation(EasingType::Quad, EasingFlag::In, time, 5, 10, 2, safe); };
  EXPECT_EQ(quad(0, true), 5);
  EXPECT_EQ(quad(3, true), 15);
  EXPECT_EQ(quad(3, false), 27.5);
  // The bare formula would start at 5 + 10 / 1024, so the exact 5 shows that time zero is handled
  // apart.
  EXPECT_EQ(Easing::Calculation(EasingType::Expo, EasingFlag::In, 0.f, 5.f, 10.f, 2.f, true), 5);
  // The second vector is the change, not the target: half of (2, 4) is added to (1, 1).
  EXPECT_EQ(Easing::PlayAction(EasingType::Linear, EasingFlag::In, 1, {1, 1}, {2, 4}, 2, true), Vec2(2, 3));
  // The flag is looked at before the type: an unknown flag gives the start value even for an
  // unknown type, which otherwise throws.
  EXPECT_EQ(Easing::Calculation(EasingType(99), EasingFlag(3), 1., 5., 10., 2., true), 5);
  EXPECT_THROW(Easing::Calculation(EasingType(99), EasingFlag::In, 1., 5., 10., 2., true), KeyNotFoundError);
}

}  // namespace
