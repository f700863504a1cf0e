#include <gtest/gtest.h>

#include <algorithm>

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
  EXPECT_GT(wolf.Position().DistanceTo({2, 0}), 0.5);
  EXPECT_LE(wolf.Position().DistanceTo({2, 0}), 8);

  auto home = mind.Task("WalkToGenPos");
  EXPECT_EQ(home(), Running);
  EXPECT_EQ(mind.Finish(home), Success);
  EXPECT_NEAR(wolf.Position().DistanceTo({2, 0}), 0, 0.1);
  EXPECT_NEAR(wolf.LookDirection().Y, -1, 1e-9);
  EXPECT_EQ(mind.Task("WalkToGenPos")(), Success);

  LogLines log;
  wolf.Set("GenPosPolyId", 0);
  EXPECT_EQ(mind.Task("WalkAroundGenPos", "8")(), Failure);
  EXPECT_NE(log.Take().find("E WalkAroundGenPos: Invalid GenPosPolyId"), std::string::npos);
}

TEST_F(NpcWalks, DontEndInSomebody) {
  const Vec2 hero{2, 0}, boarsGoal{2, 3};
  mind.Player.Mobility()->WarpToDest(hero, {1, 0});
  FieldObject& boar = mind.Add("Npc", "test_boar", {-2, 3});
  mind.Frame();
  boar.Mobility()->MoveViaDest(boar.Mobility()->MakeDefaultMoveDestRequest({boarsGoal, 0}));
  ASSERT_TRUE(boar.IsInMove());
  for (int round = 0; round < 60; ++round) {
    auto around = mind.Task("WalkAroundGenPos", "4");
    ASSERT_EQ(around(), Running);
    for (const Vec2 taken : {hero, boarsGoal}) ASSERT_GT(wolf.Mobility()->Destination().Point2D().DistanceTo(taken), 1);
    wolf.StopMove();
  }
}

TEST_F(NpcWalks, GoOnAfterSomethingHasStoppedThem) {
  const std::pair<const char*, const char*> walks[] = {{"WalkToGivenPos", "10,0,5,0,0"}, {"WalkToPos", "(10,5)"}};
  for (const auto& [name, args] : walks) {
    mind.Wolf.Mobility()->WarpToDest({2, 0}, {1, 0});
    auto walk = mind.Task(name, args);
    EXPECT_EQ(walk(), Running);
    mind.Run(0.5);
    EXPECT_EQ(walk(), Running);
    wolf.StopMove();
    mind.Run(1);
    EXPECT_FALSE(wolf.IsInMove());
    EXPECT_EQ(walk(), Running);
    EXPECT_EQ(mind.Finish(walk), Success) << name;
    EXPECT_LT(wolf.Position().DistanceTo({10, 5}), 1) << name;
  }
  EXPECT_EQ(mind.Task("WalkToGivenPos", "10,0,5,0")(), Failure);
}

TEST_F(NpcWalks, EndWhenTheNpcIsHit) {
  auto walk = mind.Task("WalkAroundGenPosition", "8");
  EXPECT_EQ(walk(), Running);
  mind.Run(0.3);
  EXPECT_EQ(walk(), Running);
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
  EXPECT_EQ(mind.Task("SaveTargetPos", handle + ",SX,SY,SZ,SP")(), Success);
  EXPECT_EQ(wolf.Get("SX"), -5);
  EXPECT_NE(wolf.GetInt("SP"), 0);
}

TEST_F(NpcWalks, FollowersLeaveWhereTheyTouchTheirLeader) {
  const std::string handle = Format("{0}", mind.Player.Handle());
  auto isInTheWay = mind.Task("IsInTheWayOfTarget", handle);
  wolf.Mobility()->WarpToDest(mind.Player.Position(), {1, 0});
  EXPECT_EQ(isInTheWay(), Success);
  auto roam = mind.Task("RoamingAroundTarget", handle + ",45,0,0");
  EXPECT_EQ(roam(), Running);
  EXPECT_EQ(mind.Finish(roam), Success);
  EXPECT_GT(wolf.Position().DistanceTo(mind.Player.Position()), 0.8);
  EXPECT_EQ(isInTheWay(), Failure);
  EXPECT_EQ(mind.Task("WarpToFieldChar", handle + ",2")(), Success);
  EXPECT_EQ(isInTheWay(), Failure);
}

TEST_F(NpcWalks, FollowersLetTheirLeaderPass) {
  const std::string handle = Format("{0}", mind.Player.Handle());
  mind.Player.Mobility()->WarpToDest({-5, 0}, {1, 0});
  wolf.Mobility()->WarpToDest({-3, 0}, {1, 0});
  auto isInTheWay = mind.Task("IsInTheWayOfTarget", handle);
  EXPECT_EQ(isInTheWay(), Failure);
  mind.Player.Mobility()->MoveViaDest(mind.Player.Mobility()->MakeDefaultMoveDestRequest({{5, 0}, 0}));
  mind.Run(0.1);
  EXPECT_EQ(isInTheWay(), Success);
  auto roam = mind.Task("RoamingAroundTarget", handle + ",45,1,2");
  EXPECT_EQ(roam(), Running);
  mind.Run(0.2);
  EXPECT_GT(std::abs(wolf.Position().Y), 0.3);
}

struct NpcFollowers : testing::Test {
  Mind mind;
  FieldObject &wolf = mind.Wolf, &hero = mind.Player;

  void Follow(FieldObject& npc, Vec2 start) {
    BehaviorLib::BehaviorLibrary::SetMoveSpeedTo(npc, 7);  // faster than the hero
    npc.Mobility()->WarpToDest(start, {1, 0});
    npc.BTHost()->SetBehavior("follower_test");
  }
  void SetUp() override {
    hero.Mobility()->WarpToDest({-15, 0}, {1, 0});
    Mind::Register("follower_test",
                   Format("<Sequence><Selector><Task func='IsFoOutOfRange' arg='{0},5'/><Task func='IsInTheWayOfTarget' arg='{0}'/>"
                          "</Selector><Task func='RoamingAroundTarget' arg='{0},45,1,2'/></Sequence>",
                          hero.Handle()));
  }
  void Walk(Vec2 corner, const Func<void()>& check) {
    hero.Mobility()->MoveViaDest(corner);
    for (int i = 0; i < 100 && hero.Position().DistanceTo(corner) > 0.5; ++i) {
      mind.Frame();
      check();
    }
    EXPECT_LT(hero.Position().DistanceTo(corner), 1);
  }
};

TEST_F(NpcFollowers, NeverOvertakeThroughTheirLeader) {
  Follow(wolf, {-20.5, 0.2});
  double nearest = 99, farthest = 0;
  for (const Vec2 corner : {Vec2(10, 1), Vec2(10, 20), Vec2(-10, 15)}) {
    Walk(corner, [&] {
      const double distance = wolf.Position().DistanceTo(hero.Position());
      nearest = std::min(nearest, distance);
      farthest = std::max(farthest, distance);
    });
  }
  EXPECT_GT(nearest, 0.9);
  EXPECT_LT(farthest, 8);
}

TEST_F(NpcFollowers, RunOnBothSides) {
  FieldObject& other = mind.Add("Npc", "Wolf", {-20, 3});
  mind.Run(0.3);
  Follow(wolf, {-20.5, 0.5});
  Follow(other, {-20.5, 1.5});
  Walk({0, 0}, [] {});
  double nearest = 99;
  Walk({25, 0}, [&] { nearest = std::min(nearest, wolf.Position().DistanceTo(other.Position())); });
  EXPECT_GT(nearest, 1);
}

TEST_F(NpcWalks, FleeOnTheirOwnSide) {
  using BehaviorLib::BehaviorLibrary::TryGetNavPointAwayFromTarget;
  Util::RAND::Inst() = Util::Random(7);
  PathFinder::NavigationPoint place;
  EXPECT_TRUE(TryGetNavPointAwayFromTarget(mind.Player, wolf, 5, 8, place));
  EXPECT_GT(place.Point.X, 0);
  EXPECT_GT(place.Point2D().magnitude(), 5);
  wolf.Position(mind.Player.Position());
  EXPECT_FALSE(TryGetNavPointAwayFromTarget(mind.Player, wolf, 5, 8, place));
}

}  // namespace
