/*
 * Fixes the arithmetic, comparison, indexing and text forms of Vec2 and Vec3, down to how NaN,
 * infinity and tiny components behave. Results are compared exactly where rounding can't show and
 * with a tolerance for angles that aren't exact.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <unordered_set>

#include "base/Errors.h"
#include "base/Format.h"
#include "foundation/Util/Vec3.h"

using Util::Vec2, Util::Vec3;

namespace {

const double nan = std::nan(""), infinity = INFINITY, pi = std::numbers::pi;

TEST(Vec2, ComponentsNearZeroAreZero) {
  // The cut lies between 1e-12, which becomes 0, and 1e-11, which is kept with its sign.
  EXPECT_EQ(Vec2(1e-12, 5).X, 0);
  EXPECT_EQ(Vec2(-1e-11, 0).X, -1e-11);
  EXPECT_TRUE(std::isnan(Vec2(nan, 1).X));
  EXPECT_EQ(Vec2(1, 1).DistanceTo({1 + 1e-12, 1}), 0);
  // The marker travels as floats.
  EXPECT_EQ(Vec2::Invalid, Vec2(-1e13f, -1e13f));
  // Floats of this size are 1048576 apart, so -1e13f is really -9999999827968 and not equal to the
  // double.
  EXPECT_NE(Vec2::Invalid, Vec2(-1e13, -1e13));
}

TEST(Vec2, TurnsBothWays) {
  const Vec2 right = Vec2::right;
  // The cosine of pi / 2 comes out near 6e-17 in doubles; the exact comparison relies on so small
  // a component counting as zero.
  EXPECT_EQ(right.Rotate(pi / 2), Vec2(0, -1));
  EXPECT_EQ(right.RotateAntiClockwise(pi / 2), Vec2(0, 1));
  EXPECT_EQ(right.RotateAngle(90), Vec2(0, -1));
  EXPECT_EQ(right.RotateAngleAntiClockwise(90), Vec2(0, 1));
  EXPECT_EQ(right.Orthogonal(true), Vec2(0, 1));
  EXPECT_EQ(right.Orthogonal(false), Vec2(0, -1));
  // Degrees from 0 up to 360: the angle of -90 is reported as 270.
  EXPECT_NEAR(Vec2(0, -1).PositiveAtan2(), 270, 1e-3);
  EXPECT_NEAR(Vec2(-1, -1).PositiveAtan2(), 225, 1e-2);
  EXPECT_TRUE(std::isnan(Vec2().PositiveAtan2()));
  // The angles are subtracted without wrapping: -(pi - 0.001) - (pi - 0.001) = -2 pi + 0.002,
  // though the directions are nearly the same.
  EXPECT_NEAR(Vec2::GetRadian({-1, 0.001}, {-1, -0.001}), -2 * pi + 0.002, 1e-6);
}

TEST(Vec2, ComputesAndCompares) {
  // The dot product, 1*3 + 2*4 = 11; below, ^ is the cross product, 1*4 - 2*3 = -2.
  EXPECT_EQ(Vec2(1, 2) * Vec2(3, 4), 11);
  EXPECT_EQ((Vec2(1, 2) ^ Vec2(3, 4)), -2);
  EXPECT_EQ(Vec2(3, 4).Normalize(), Vec2(0.6, 0.8));
  EXPECT_EQ(Vec2().Normalize(), Vec2::zero);
  EXPECT_EQ((Vec2(3, 4) / 0.0).X, infinity);
  EXPECT_TRUE(std::isnan((Vec2() / 0.0).X));
  const Vec2 odd(1, nan);
  // With NaN both operators are false, so neither can be written as the negation of the other.
  EXPECT_FALSE(odd == odd);
  EXPECT_FALSE(odd != odd);
  // -0.0 and 0 are equal and must therefore hash alike; five entries shrink to three.
  EXPECT_EQ(std::unordered_set<Vec2>({{1, 2}, {2, 1}, {1, 2}, {-0.0, 1}, {0, 1}}).size(), 3u);
}

TEST(Vec2, ReadsAndWritesByIndex) {
  EXPECT_EQ(Vec2(1, 2)[1], 2);
  EXPECT_EQ(Vec2(1, 2).Set(1, 5), Vec2(1, 5));
  EXPECT_THROW(Vec2()[2], IndexError);
  // Vec2 reports a bad index differently when writing than when reading; Vec3 uses IndexError for
  // both.
  EXPECT_THROW(Vec2().Set(2, 1), ArgumentError);
  EXPECT_EQ(Vec3(1, 2, 3)[2], 3);
  EXPECT_EQ(Vec3(1, 2, 3).Set(2, 5), Vec3(1, 2, 5));
  EXPECT_THROW(Vec3()[-1], IndexError);
  EXPECT_THROW(Vec3().Set(3, 1), IndexError);
}

TEST(Vec3, TheGroundIsXAndZ) {
  EXPECT_EQ(Vec2(1, 2).XOY(), Vec3(1, 0, 2));
  EXPECT_EQ(Vec3(1, 9, 2).XZ(), Vec2(1, 2));
  EXPECT_EQ(Vec3(0, 0, 5).DistanceTo({0, 0, 2}), 3);
  EXPECT_EQ(Vec3(1, 0, 0).CrossProduct({0, 1, 0}), Vec3(0, 0, 1));
  EXPECT_EQ(Vec3().Normalize(), Vec3::zero);
  EXPECT_TRUE(Vec3(1, 2, 3).IsValid());
  EXPECT_FALSE(Vec3(1, 2, infinity).IsValid());
  const Vec3 odd(1, 1, nan);
  EXPECT_FALSE(odd == odd);
  EXPECT_FALSE(odd != odd);
}

TEST(Vectors, Texts) {
  EXPECT_EQ(Vec2(1.5, -2).ToXmlString(), "(1.5,-2)");
  EXPECT_EQ(Vec2(1.5, -2).ToString(), "1.5, -2");
  EXPECT_EQ(Vec2(1.5, -2).ToString("{1:0.0}|{0}"), "-2.0|1.5");
  EXPECT_EQ(Format("at {0}", Vec2(1.5, -2)), "at 1.5, -2");
  EXPECT_EQ(Vec3(1e15, 0.1, -2).ToIESFormString(), "(1E+15,0.1,-2)");
  EXPECT_EQ(Vec3(1, 2, 3).ToString(), "1, 2, 3");
  EXPECT_EQ(Vec3::ToIESFormStringSafe({}), "");
  const Vec3 two[] = {{1, 2, 3}, {4, 5, 6}};
  EXPECT_EQ(Vec3::ToIESFormStringSafe(two), "{(1,2,3),(4,5,6)}");
  // Components are cut to integers and written without leading zeros: ff, 0 and 10 (16) join to
  // ff010. Below, -1 appears as its 32 bits, ffffffff.
  EXPECT_EQ(Vec3(255, 0, 16.9).ToStringHaxColor(), "#ff010");
  EXPECT_EQ(Vec3(-1, 0, 0).ToStringHaxColor(), "#ffffffff00");
}

}  // namespace
