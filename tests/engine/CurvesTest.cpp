#include <gtest/gtest.h>

#include "engine/Curves.h"

namespace engine {
namespace {

TEST(Curves, FollowingTakesTheSameWayInStepsOfAnyLength) {
  for (const float frame : {1 / 120.f, 1 / 30.f}) {
    float now = 0, speed = 0;
    for (float time = 0; time < .3f - frame / 2; time += frame) now = Follow(now, 10, speed, .3f, frame);
    EXPECT_NEAR(now, 5.9f, .15f) << frame;
    // A frame without time changes nothing, and what comes after it goes on.
    const float before = now, fast = speed;
    EXPECT_EQ(Follow(now, 10, speed, .3f, 0), before);
    EXPECT_EQ(speed, fast);
    for (int i = 0; i < 1000; ++i) {
      now = Follow(now, 10, speed, .3f, frame);
      ASSERT_LE(now, 10);
    }
    EXPECT_NEAR(now, 10, 1e-4f);
  }
}

TEST(Curves, TurnsCanBeReadBack) {
  for (const Vector3 angles : {Vector3{0, 0, 0}, {20, 135, 0}, {350, 10, 300}, {80, 200, 45}, {90, 30, 0}, {270, 30, 0}}) {
    const Quaternion turn = Quaternion::Euler(angles.x, angles.y, angles.z);
    const Vector3 read = AnglesOf(turn);
    EXPECT_NEAR(AngleBetween(read.x, angles.x), 0, .1f);
    EXPECT_NEAR(AngleBetween(read.y, angles.y), 0, .1f);
    EXPECT_NEAR(AngleBetween(read.z, angles.z), 0, .1f);
    const Quaternion looked = LookAlong(turn * Vector3{0, 0, 3}, turn * Vector3{0, 1, 0});
    EXPECT_LT((looked * Vector3{1, 2, 3} - turn * Vector3{1, 2, 3}).Length(), 1e-4f);
  }
  EXPECT_LT((LookAlong({0, 5, 0}) * Vector3{0, 0, 1} - Vector3{0, 1, 0}).Length(), 1e-4f);
}

TEST(Curves, HalfwayIsOnTheShorterWay) {
  const Quaternion half = Between(Quaternion::Euler(0, 350, 0), Quaternion::Euler(0, 30, 0), .5f);
  EXPECT_NEAR(AnglesOf(half).y, 10, .01f);
  EXPECT_LT((Between(Vector3{0, 0, 2}, {4, 0, 0}, .5f) - Vector3{2.1213f, 0, 2.1213f}).Length(), 1e-3f);
  EXPECT_EQ(AngleBetween(350, 10), 20);
  const Curve curve{{{1, 5}, {2, 7, 0, 4}, {3, 11, 4}}};
  for (const auto& [time, value] : {std::pair{0.f, 5.f}, {1.5f, 6.f}, {2.f, 7.f}, {2.5f, 9.f}, {9.f, 11.f}})
    EXPECT_FLOAT_EQ(curve.At(time), value);
}

}  // namespace
}  // namespace engine
