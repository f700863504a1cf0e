/*
 * Sends a player walking, warping, chasing and flying through a simulated fight and checks where
 * it ends up and what its client is told. Requests go in through the player's move component or
 * its navigator, fight.Run and fight.Frame let time pass, and Answers turns the walk packets into
 * text. As Answers also empties the client's list, its calls have to follow the order in which the
 * answers are expected. The last test lets no time pass and compares pairs of colliders from a
 * table.
 */
#include <gtest/gtest.h>

#include "navigation/Meshwalk/GridMesh.h"
#include "navigation/PathFinder/NavInfo.h"
#include "navigation/PathFinder/PathAgent.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "wire/Packet/Message/Movement.h"
#include "zone/Combat/FocCollider.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/FocFieldCharMove.h"
#include "zone/Combat/FocNavigator.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Console/FocTraceLogCollector.h"
#include "zone/Contracts/CollisionData.h"
#include "zone/Contracts/Messages/HitMessage.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using namespace Tests;
using PathFinder::NavigationPoint;

namespace {

// Ground with a wall between (0, 0) and (10, 0), which leaves ways around both its ends.
auto GroundWithWall() {
  // The wall covers x from 4 to 6 and y from -5 to 5, so a way around it has to go more than 5 to
  // one side.
  const Meshwalk::GroundRect ground{-20, -20, 20, 20}, wall{4, -5, 6, 5};
  return Meshwalk::MakeGroundMesh(ground, {&wall, 1});
}

struct Movement : testing::Test {
  // Has to stay the first member: the references below are bound to its player, and members are
  // initialised in the order of their declaration.
  Fight fight;
  FieldObject& player = fight.Player;
  FocFieldCharMove& move = *player.Mobility();
  FocNavigator& navigator = *player.Navigator();

  NavigationPoint At(Vec2 position) {
    NavigationPoint point;
    fight.Map->CalcNearNavPoint({position, 0}, point);
    return point;
  }
  // The handles of the requests that were cancelled and completed since the last call.
  std::string Answers() {
    std::string text;
    for (const auto& packet : fight.Client.Received) {
      if (const auto* cancel = dynamic_cast<PKS_ZC_FIELDOBJECT_MOVEDEST_CANCEL*>(packet.get()))
        text += Format("cancelled {0} ", cancel->reqHandle);
      if (const auto* complete = dynamic_cast<PKS_ZC_FIELDOBJECT_MOVEDEST_COMPLETE*>(packet.get()))
        text += Format("complete {0} ", complete->reqHandle);
    }
    // Packets of other kinds are dropped here too, so a test that needs them has to take them
    // before it calls Answers.
    fight.Client.Received.clear();
    return text;
  }
};

}  // namespace

TEST_F(Movement, ClientsHearOfTheEndOfTheirWalks) {
  move.OnReceiveMoveDestMsg({At({0, 5})}, 7);
  fight.Run(0.5);
  EXPECT_EQ(Answers(), "");
  EXPECT_TRUE(player.IsInMove());
  EXPECT_GT(player.LookDirection().Y, 0.9);
  move.OnReceiveMoveDestMsg({At({0, -5})}, 8);
  // Request 7 is cancelled within the call that replaces it, before another frame runs.
  EXPECT_EQ(Answers(), "cancelled 7 ");
  fight.Run(5);
  EXPECT_NEAR(player.Position().Y, -5, 0.25);
  // A walk that reaches its destination sends a cancel and then a completion for the same handle,
  // so a cancel by itself doesn't mean that the walk failed.
  EXPECT_EQ(Answers(), "cancelled 8 complete 8 ");
  EXPECT_FALSE(player.IsInMove());
  // The player is at the destination already.
  move.OnReceiveMoveDestMsg({At(player.Position())}, 9);
  EXPECT_EQ(Answers(), "complete 9 ");
}

TEST_F(Movement, RefusedRequestsAreAnsweredAndChangeNothing) {
  move.OnReceiveMoveDestMsg({At({0, 5})}, 7);
  fight.Run(0.3);
  LogLines log;
  const auto request = move.LastMoveDestRequest();
  const auto destination = move.Destination();
  const auto isSame = [&] { return move.LastMoveDestRequest() == request && move.Destination() == destination; };

  move.OnReceiveMoveDestMsg({NavigationPoint(Vec2(3, 3), 0)}, 8);
  EXPECT_EQ(Answers(), "cancelled 8 ");
  EXPECT_TRUE(isSame());
  move.OnReceiveMoveDestMsg({NavigationPoint(Vec2(500, 500), 12345), true}, 9);
  EXPECT_EQ(Answers(), "cancelled 9 ");
  EXPECT_TRUE(isSame());
  auto far = move.MakeDefaultMoveDestRequest({Vec2(500, 500), 0});
  far.reqHandle = 10;
  move.MoveViaDest(far);
  EXPECT_EQ(Answers(), "cancelled 10 ");
  EXPECT_TRUE(isSame());
  EXPECT_NE(log.Take().find("E SetDestination: Invalid NavigationPoint("), std::string::npos);

  fight.Run(3);
  // Walk 7 still ends under its own handle, so none of the three refusals interrupted it.
  EXPECT_EQ(Answers(), "cancelled 7 complete 7 ");
}

TEST_F(Movement, WhoStopsCanWalkInTheSameFrame) {
  move.MoveViaDest(Vec2(0, 5));
  fight.Run(0.3);
  navigator.ResetMove("test");
  navigator.RequestMoveTarget(At({0, -5}), "test");
  fight.Frame();
  fight.Frame();
  // The player was heading for positive Y, so a speed below -1 shows that the target requested
  // after the reset was kept.
  EXPECT_LT(navigator.AgentVel().Y, -1);
}

TEST_F(Movement, DirectionsStopCastersOnly) {
  move.OnReceiveMoveDirMsg({{0, 3}});
  EXPECT_EQ(move.MoveDirection(), Vec2(0, 1));
  fight.Run(1);
  EXPECT_GT(player.Position().Y, 3);
  move.OnReceiveMoveDirMsg({});
  // An empty direction asks for a stop. The player gets 0.3 seconds to come to rest, because its
  // position is compared exactly afterwards.
  fight.Run(0.3);
  const Vec2 stop = player.Position();
  fight.Run(1);
  EXPECT_EQ(player.Position(), stop);
  EXPECT_EQ(move.CurrentMovementType(), MovementRequestType::None);
  fight.Map->IsAutoField = true;
  move.OnReceiveMoveDirMsg({{1, 0}});
  EXPECT_EQ(move.MoveDirection(), Vec2::zero);
}

TEST_F(Movement, WaysLeadAroundWalls) {
  fight.Map->Remove(player, false);
  const auto field = std::exchange(fight.Map, fight.MakeMap("test_field", 1, GroundWithWall()));
  fight.Client.State = ClientState::Loading;
  fight.Map->Add(player, nullptr);
  // Discards what the change of maps may have sent, so that the answers below belong to request 5.
  Answers();

  move.OnReceiveMoveDestMsg({At({10, 0}), true}, 5);
  double aside = 0;
  for (int i = 0; i < 100; ++i) {
    fight.Frame();
    aside = std::max(aside, std::abs(player.Position().Y));
  }
  EXPECT_EQ(Answers(), "cancelled 5 complete 5 ");
  EXPECT_NEAR(player.Position().X, 10, 0.25);
  EXPECT_GT(aside, 5);
}

TEST_F(Movement, AFullMapTakesNobodyIn) {
  const auto map = fight.MakeMap("test_field", 1, GroundWithWall(), 2);
  LogLines log;
  for (int i = 0; i < 3; ++i) map->Add(*fight.Make("Npc", "Wolf", {-5, i * 2.0}), nullptr);
  EXPECT_NE(log.Take().find("E FocNavigator: Fail initialize PathAgent (Wolf). Fieldmap(test_field) object count over 512"),
            std::string::npos);
  map->Update(0.1);
  EXPECT_EQ(map->Objects().size(), 2);
}

TEST_F(Movement, AWarpOnTheWayGoesOnBehindIt) {
  move.OnReceiveMoveDestMsg({At({0, 20}), true}, 7);
  fight.Run(0.2);
  move.SetWarp(2, {0, 3}, {0, 12}, {0, 1});
  EXPECT_EQ(player.Position(), Vec2(0, 12));
  fight.Run(3);
  EXPECT_NEAR(player.Position().Y, 20, 0.25);
  // Compares just the end of the text, as the warp may have led to other answers before the
  // completion.
  EXPECT_TRUE(Answers().ends_with("complete 7 "));

  // If there is no way, the walk ends.
  move.OnReceiveMoveDestMsg({At({0, 10})}, 8);
  fight.Run(0.2);
  move.SetWarp(1, {}, {10, 10}, {1, 0});
  fight.Run(1);
  EXPECT_EQ(player.Position(), Vec2(10, 10));
  EXPECT_EQ(Answers(), "cancelled 8 ");
}

TEST_F(Movement, ChasesFollowTheirTarget) {
  const auto skill = SkillFactory::CreateInstance(fight.Engine, "Hit");  // has a range of 3
  player.SkillInventory()->AddSkill(skill, false);
  FieldObject& wolf = fight.Wolf;
  fight.Run(0.3);
  EXPECT_EQ(move.MoveForSkill(12345, 1, skill.get(), 5), MoveRequestResult::RequestInvalid);
  EXPECT_EQ(move.MoveForSkill(wolf.Handle(), 1, skill.get(), 5), MoveRequestResult::NoNeedToMove);
  wolf.Mobility()->WarpToDest({10, 0}, {1, 0});
  // The wolf walks on to y = 15 during the chase. A player that went to the place where the wolf
  // stood at the start would stay near y = 0 and fail the check of Y below.
  wolf.Mobility()->MoveViaDest(Vec2(10, 15));
  EXPECT_EQ(move.MoveForSkill(wolf.Handle(), 1, skill.get(), 5), MoveRequestResult::Moving);
  // The first three frames run in any case, so that the loop can't end before the player has set
  // off; 50 frames are the limit if it doesn't stop.
  for (int i = 0; i < 50 && (i < 3 || player.IsInMove()); ++i) fight.Frame();
  EXPECT_GT(player.Position().Y, 3);
  EXPECT_LT(player.Position().DistanceTo(wolf.Position()), 3 + 2 * wolf.Radius() + 0.5);
  EXPECT_FALSE(player.IsInMove());
}

TEST_F(Movement, KnockBacksAddUp) {
  auto& pushes = player.Battle()->KnockbackVel;
  // An entry is a duration and a velocity, whose third component becomes Y. The ways add up to 0.2
  // * 10 = 2 and 0.1 * 10 = 1, and an entry of no duration adds nothing, however fast it is. The
  // longest duration counts for the whole push, so its velocity is (2 / 0.2, 1 / 0.2) = (10, 5).
  pushes = {{0.2, {10, 0, 0}}, {0.1, {0, 0, 10}}, {0, {0, 0, 99}}};
  double duration = 0;
  EXPECT_EQ(move.InitKnockBack(duration), Vec2(2, 1));
  EXPECT_EQ(duration, 0.2);
  EXPECT_EQ(navigator.MoveVelocity(), Vec2(10, 5));
  EXPECT_FALSE(move.UpdateKnockBack(0.15));
  // That makes 0.3 seconds, more than the 0.2 of the push, yet the end is reported by the call
  // after the one that passes it.
  EXPECT_FALSE(move.UpdateKnockBack(0.15));
  EXPECT_TRUE(move.UpdateKnockBack(0.15));
}

TEST_F(Movement, AFlightWithoutABuffEndsByItself) {
  KnockbackMessage_Location kb;
  kb.EndPos = {2, 0, 0};
  kb.KbDuration = kb.KbBuffTime = 0.5;
  player.Battle()->DoKnockBack(kb);
  fight.Run(0.3);
  EXPECT_TRUE(player.IsInKnockback());
  fight.Run(0.5);
  EXPECT_FALSE(player.IsInKnockback());
}

TEST_F(Movement, WatchedObjectsLeaveATrace) {
  auto& trace = player.AddComp<FocTraceLogCollector>();
  move.MoveViaDest(Vec2(0, 5));
  ASSERT_EQ(trace.EventMessages().size(), 3);
  EXPECT_TRUE(trace.EventMessages()[0].ends_with("] - [FCM] MoveViaDest(V) POS:0.00,5.00 "));
  for (int i = 0; i < 60; ++i) trace.Log(Format("{0}", i));
  // The latest 50 messages are kept. Of 3 + 60 = 63 the first 13 are gone: the three of the walk
  // and the numbers 0 to 9.
  EXPECT_EQ(trace.EventMessages().size(), 50);
  EXPECT_TRUE(trace.EventMessages()[0].ends_with("] - 10"));
}

TEST(Colliders, Touch) {
  struct Body {
    const char* type;
    double x, y, radius, width = 0, height = 0;
    Vec2 look = {1, 0};
  };
  struct Case {
    Body a, b;
    bool reversal;
    const char* depth;  // null if they don't touch
  };
  // Circles touch up to a distance equal to the sum of their radii, so 2 still touches, with depth
  // 0. With reversal the depth is how far one sticks out of the other: 2.5 + 1 - 3 = 0.5. A box's
  // width lies along its look: 2 by 4 reaches x = 1, and the circle at 1.25 begins at 0.75, which
  // gives 0.25. Turned to look along y, the box reaches x = 2, and the circle at 1.75 is 2 - 1.25
  // = 0.75 deep.
  const Case cases[] = {
      {{"Circle", 0, 0, 1}, {"Circle", 2, 0, 1}, false, "0, 0"},
      {{"Circle", 0, 0, 1}, {"Circle", 2.0001, 0, 1}, false, nullptr},
      {{"Circle", 3, 0, 1}, {"Circle", 3, 0, 0.5}, false, "0.5, 0"},
      // Colliders that keep others inside.
      {{"Circle", 1.9, 0, 1}, {"Circle", 0, 0, 3}, true, nullptr},
      {{"Circle", 0, 2.5, 1}, {"Circle", 0, 0, 3}, true, "0, 0.5"},
      {{"Obb", 0, 0, 0, 2, 2}, {"Circle", 0.75, 0, 0.5}, true, "-0.25, 0"},
      {{"Obb", 0, 0, 0, 2, 2}, {"Circle", 0.25, 0, 0.5}, true, nullptr},
      // A box lies along the direction in which its object looks.
      {{"Circle", 1.25, 0, 0.5}, {"Obb", 0, 0, 0, 2, 4}, false, "0.25, 0"},
      {{"Obb", 0, 0, 0, 2, 4}, {"Circle", 1.25, 0, 0.5}, false, "-0.25, 0"},
      {{"Circle", 1.75, 0, 0.5}, {"Obb", 0, 0, 0, 2, 4}, false, nullptr},
      {{"Circle", 1.75, 0, 0.5}, {"Obb", 0, 0, 0, 2, 4, {0, 1}}, false, "0.75, 0"},
      {{"Obb", 0, 0, 0, 2, 2}, {"Obb", 0, 0, 0, 2, 2}, false, nullptr},
      {{"Star", 0, 0, 1}, {"Circle", 0, 0, 1}, false, nullptr},
  };
  Stage stage;
  std::vector<std::shared_ptr<FieldObject>> objects;
  const auto make = [&](const Body& body) {
    // The vector keeps the objects alive while their colliders are tested. The reference is to the
    // object and not to the vector's element, so it stays valid when the vector grows.
    FieldObject& fo = *objects.emplace_back(stage.Make("Npc", "Wolf", {body.x, body.y}));
    fo.LookDirection(body.look);
    fo.Set("ColliderType", body.type);
    fo.Set("ColliderRadius", body.radius);
    fo.Set("ColliderWidth", body.width);
    fo.Set("ColliderHeight", body.height);
    return fo.Collider();
  };
  for (const Case& each : cases) {
    const auto result = make(each.a)->Test(make(each.b), each.reversal);
    const Str depth = result.collided ? Format("{0:0.###}, {1:0.###}", result.depth.X, result.depth.Y) : Str();
    // The loop variable is a reference into the table, so the difference is the index of the row
    // that failed.
    EXPECT_EQ(depth, Str(each.depth)) << &each - cases;
  }
}
