/*
 * Lets a wolf walk by its movement tasks and checks where it ends up and what the tasks return. A
 * walk's first call sets the wolf moving and gives Running; the same task object is then called
 * again, directly or through mind.Finish, until it gives Success or Failure. Between the calls,
 * mind.Run lets time pass, and the tests use it to stop or disturb the wolf in the middle of a
 * walk.
 */
#include <gtest/gtest.h>

#include "foundation/Util/Vec3.h"
#include "tests/support/LogLines.h"
#include "tests/zone/Ai/Mind.h"
#include "zone/Combat/FocFieldCharMove.h"

using namespace ZoneServerLib;
using namespace Tests;

namespace {

struct NpcWalks : testing::Test {
  Mind mind;
  FieldObject& wolf = mind.Wolf;
};

TEST_F(NpcWalks, AroundTheBirthplaceAndBack) {
  auto around = mind.Task("WalkAroundGenPos", "8");
  EXPECT_EQ(around(), Running);
  mind.Run(0.5);
  EXPECT_TRUE(wolf.IsInMove());
  EXPECT_EQ(mind.Finish(around), Success);
  // The wolf's birthplace is (2, 0). It must have really left it, but by no more than the 8 in the
  // arguments.
  EXPECT_GT(wolf.Position().DistanceTo({2, 0}), 0.5);
  EXPECT_LE(wolf.Position().DistanceTo({2, 0}), 8);

  auto home = mind.Task("WalkToGenPos");
  EXPECT_EQ(home(), Running);
  EXPECT_EQ(mind.Finish(home), Success);
  EXPECT_NEAR(wolf.Position().DistanceTo({2, 0}), 0, 0.1);
  // Coming home also includes turning back to the direction the wolf had at birth.
  EXPECT_NEAR(wolf.LookDirection().Y, -1, 1e-9);
  // Whoever is home already is done at the first call.
  EXPECT_EQ(mind.Task("WalkToGenPos")(), Success);

  LogLines log;
  wolf.Set("GenPosPolyId", 0);
  EXPECT_EQ(mind.Task("WalkAroundGenPos", "8")(), Failure);
  EXPECT_NE(log.Take().find("E WalkAroundGenPos: Invalid GenPosPolyId"), std::string::npos);
}

TEST_F(NpcWalks, GoOnAfterSomethingHasStoppedThem) {
  // The first three numbers are a place in space with the height in the middle, so 10,0,5 is the
  // same goal as the flat (10, 5).
  const std::pair<const char*, const char*> walks[] = {{"WalkToGivenPos", "10,0,5,0,0"}, {"WalkToPos", "(10,5)"}};
  for (const auto& [name, args] : walks) {
    mind.Wolf.Mobility()->WarpToDest({2, 0}, {1, 0});
    auto walk = mind.Task(name, args);
    EXPECT_EQ(walk(), Running);
    mind.Run(0.5);
    EXPECT_EQ(walk(), Running);
    // During the next second the task isn't called, so the wolf stands still. The call after that
    // has to notice this and set it moving again, or the walk would never end.
    wolf.StopMove();
    mind.Run(1);
    EXPECT_FALSE(wolf.IsInMove());
    EXPECT_EQ(walk(), Running);
    EXPECT_EQ(mind.Finish(walk), Success) << name;
    EXPECT_LT(wolf.Position().DistanceTo({10, 5}), 1) << name;
  }
  // One number is missing, so the task fails at once.
  EXPECT_EQ(mind.Task("WalkToGivenPos", "10,0,5,0")(), Failure);
}

TEST_F(NpcWalks, EndWhenTheNpcIsHit) {
  auto walk = mind.Task("WalkAroundGenPosition", "8");
  EXPECT_EQ(walk(), Running);
  mind.Run(0.3);
  EXPECT_EQ(walk(), Running);
  // Getting a target is what ends the walk here. The task gives Failure and also has to stop the
  // wolf, which would otherwise go on to its old goal.
  wolf.ChaseTarget(&mind.Player);
  EXPECT_EQ(walk(), Failure);
  mind.Run(0.3);
  EXPECT_FALSE(wolf.IsInMove());
}

TEST_F(NpcWalks, BesideAndToOthers) {
  mind.Player.Mobility()->WarpToDest({-5, 0}, {1, 0});
  const std::string handle = Format("{0}", mind.Player.Handle());
  auto roam = mind.Task("RoamingAroundTarget", handle + ",90,2,0");
  EXPECT_EQ(roam(), Running);
  EXPECT_EQ(mind.Finish(roam), Success);
  // Either to the right or to the left of the player's look direction.
  EXPECT_NEAR(std::abs(wolf.Position().Y), 2 + mind.Player.Radius(), 0.1);
  EXPECT_NEAR(wolf.Position().X, -5, 0.1);

  auto approach = mind.Task("MoveToTarget", handle + ",0");
  EXPECT_EQ(approach(), Running);
  EXPECT_EQ(mind.Finish(approach), Success);
  EXPECT_NEAR(wolf.Position().DistanceTo({-5, 0}), 0, 0.1);

  EXPECT_EQ(mind.Task("WarpToFieldChar", "999")(), Failure);
  // The names after the handle say under which properties the wolf keeps the result.
  EXPECT_EQ(mind.Task("SaveTargetPos", handle + ",SX,SY,SZ,SP")(), Success);
  EXPECT_EQ(wolf.Get("SX"), -5);
  EXPECT_NE(wolf.GetInt("SP"), 0);
}

TEST_F(NpcWalks, LeadToTheirSideOfSomebody) {
  const double radius = mind.Player.Radius();
  // The offset is counted from the edge of the player, so his radius is added: angle 0 and offset
  // 2 lead to 2 + radius in front of him. At angle 0, an offset of 0 or less leads behind him. At
  // angle 90 the wolf stays on the side it came from, whatever the sign.
  const struct {
    int angle, offset;
    Vec2 place;  // from him, who looks along X, for one who comes from the left
  } cases[] = {{0, 2, {2 + radius, 0}},  {0, 0, {-radius, 0}}, {0, -1, {-1 - radius, 0}},
               {90, 2, {0, 2 + radius}}, {90, 0, {0, radius}}, {90, -1, {0, 1 + radius}}};
  for (const auto& each : cases) {
    for (const int side : {1, -1}) {
      SCOPED_TRACE(Format("angle {0}, offset {1}, side {2}", each.angle, each.offset, side));
      mind.Player.Mobility()->WarpToDest({-5, 0}, {1, 0});
      wolf.Mobility()->WarpToDest({-5, 5. * side}, {1, 0});
      const std::string args = Format("{0},{1},{2},0", mind.Player.Handle(), each.angle, each.offset);
      auto roam = mind.Task("RoamingAroundTarget", args);
      EXPECT_EQ(roam(), Running);
      EXPECT_EQ(mind.Finish(roam), Success);
      const Vec2 there = wolf.Position();
      // For one who comes from the right, the expected place is mirrored by turning the sign of Y.
      EXPECT_LT(there.DistanceTo(Vec2(-5 + each.place.X, each.place.Y * side)), 0.1);
      // The same order given at the goal must not send the wolf round to another place.
      auto again = mind.Task("RoamingAroundTarget", args);
      again();
      mind.Run(0.5);
      EXPECT_LT(wolf.Position().DistanceTo(there), 0.01);
    }
  }
}

TEST_F(NpcWalks, FleeOnTheirOwnSide) {
  using BehaviorLib::BehaviorLibrary::TryGetNavPointAwayFromTarget;
  // The place is drawn at random, and a fixed seed gives the same draw in each run.
  Util::RAND::Inst() = Util::Random(7);
  PathFinder::NavigationPoint place;
  EXPECT_TRUE(TryGetNavPointAwayFromTarget(mind.Player, wolf, 5, 8, place));
  EXPECT_GT(place.Point.X, 0);
  EXPECT_GT(place.Point2D().magnitude(), 5);
  // From the very same place there is no direction that leads away, so no point is found.
  wolf.Position(mind.Player.Position());
  EXPECT_FALSE(TryGetNavPointAwayFromTarget(mind.Player, wolf, 5, 8, place));
}

}  // namespace
