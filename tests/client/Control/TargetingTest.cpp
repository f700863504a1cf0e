/*
 * Checks how the client picks, keeps and drops targets, and where the player has to stand to reach
 * them. Hunt adds two buffs that interfere with targeting and records the events of the main
 * target. Targets holds what was chosen or touched, and the free search functions read that state
 * together with the objects in the field. The Destination tests then work out paths, ranges and
 * places. The player has handle 1 and starts at the origin, so most coordinates can be read as
 * distances.
 */
#include <gtest/gtest.h>

#include "client/Control/AutoCombatSetting.h"
#include "client/Control/AutoMode.h"
#include "client/Control/Destination.h"
#include "client/Control/Movement.h"
#include "client/Control/SkillManager.h"
#include "client/Control/SkillRequests.h"
#include "client/Control/Targeting.h"
#include "client/Session/PlayerRequests.h"
#include "client/Session/WorldClock.h"
#include "tests/client/Meadow.h"
#include "wire/Packet/Message/DataObject.h"

namespace ClientLib {
namespace {

using GameCommon::EIdspace;
using Tests::Info;
using Util::Vec2;

// A search that finds nothing gives 0, so one comparison covers both a wrong object and a miss.
int32_t HandleOf(Ptr<FieldObject> fo) { return fo ? fo->Handle : 0; }

struct Hunt : Tests::Meadow {
  std::string told;
  // Declared after told and hence destroyed before it, since the callback writes into told. It
  // also captures this, so a Hunt must stay where it was built.
  Subscription listener = client.Targets->OnMain.Subscribe([this](int32_t handle) { told += std::to_string(handle) + ' '; });

  Hunt()
      : Meadow{
            R"(<idspace id="Buff"><class ClassId="1" ClassName="Ghost" IgnoreTargeting="true"/>
                 <class ClassId="2" ClassName="Taunted" IgnoreTargetChange="true"/></idspace>)",
            R"(<idspace id="StaticNpc"><class ClassId="1" ClassName="Bush"/><class ClassId="2" ClassName="Chest" UseClick="true"/></idspace>)"} {
    // The distances of the taps further down rely on this circle of 1.
    Player().BaseClass->ReplaceProperty("RadiusOfTouchCircle", 1);
  }
  static void AddBuff(FieldObject& fo, int32_t classId) { fo.BuffList.push_back(BuffFactory::CreateInstance(classId, classId)); }
  // Chooses a target; returns the events for the screens and the requests to the zone.
  std::string Choose(int32_t handle) {
    // Both logs are emptied by reading them, so the result covers this one call.
    client.Targets->Choose(handle);
    return std::exchange(told, "") + Requests();
  }
};

TEST(Targeting, WhoeverIsChosenIsToldOnce) {
  Hunt field;
  for (const int32_t handle : {2, 3, 4}) field.Enter(Info(EIdspace::Npc, handle, 2, {double(handle), 0}));
  field.AddBuff(*field.client.GetFieldObject(4), 1);
  EXPECT_EQ(field.Choose(2), "2 CHASE_TARGET_CHANGED ");
  EXPECT_EQ(field.Choose(2), "");
  EXPECT_EQ(field.Choose(1), "");  // the player
  EXPECT_EQ(field.Choose(3), "3 CHASE_TARGET_CHANGED ");
  EXPECT_EQ(field.Choose(4), "0 CHASE_TARGET_CHANGED ");  // can't be a target
  EXPECT_EQ(field.Choose(4), "");
  field.Choose(2);
  // With this buff on the player the target cannot change: 3 is turned away without an event, and
  // 2 stays until Clear.
  field.AddBuff(field.Player(), 2);
  EXPECT_EQ(field.Choose(3), "");

  // The zone has gone, and its player with it.
  field.client.Targets->Touch(3);
  // The player goes first, so Clear has to work without one. The screens still hear of 0, but no
  // request is sent.
  field.client.Player = nullptr;
  field.client.Targets->Clear();
  EXPECT_EQ(field.told, "0 ");
  EXPECT_EQ(field.Requests(), "");
  EXPECT_EQ(field.client.Targets->MainHandle(), 0);
  EXPECT_EQ(field.client.Targets->TouchedHandle(), 0);
}

TEST(Targeting, HitsAreRemembered) {
  Hunt field;
  for (const int32_t handle : {2, 3}) field.Enter(Info(EIdspace::Npc, handle, 2, {double(handle), 0}));
  EXPECT_EQ(HandleOf(MostThreatenTarget(field.client)), 0);
  // The 31 hits come at 0 to 30, but the list holds 30: the one at 0 falls out, and 1 moves to the
  // front.
  for (int i = 0; i < 31; ++i) RecordTargetContext(field.client, 1, 2, 5, i);
  const auto& hits = field.client.GetFieldObject(2)->RecentHitList;
  EXPECT_EQ(hits.size(), 30u);
  EXPECT_EQ(hits.front().timeStamp, 1);
  EXPECT_EQ(HandleOf(MostThreatenTarget(field.client)), 2);  // the player's own victim
  // Whoever struck the player comes before the player's own victim, even with an older stamp, 10
  // against 30.
  RecordTargetContext(field.client, 3, 1, 5, 10);
  EXPECT_EQ(HandleOf(MostThreatenTarget(field.client)), 3);
  // Of two who struck the player the later one wins, 11 over 10. Once it is dead, the search goes
  // back to 3.
  RecordTargetContext(field.client, 2, 1, 5, 11);
  EXPECT_EQ(HandleOf(MostThreatenTarget(field.client)), 2);
  field.client.GetFieldObject(2)->Set("HP", 0);
  EXPECT_EQ(HandleOf(MostThreatenTarget(field.client)), 3);
}

TEST(Targeting, TheNearestOfEachKind) {
  Hunt field;
  const auto enter = [&](int32_t handle, Vec2 at, const char* grade, int32_t faction = 2) -> FieldObject& {
    FieldObject& fo = field.Enter(Info(EIdspace::Npc, handle, faction, at));
    fo.Set("MonsterGrade", grade);
    return fo;
  };
  enter(2, {1, 0}, "Common", 1);  // a friend
  enter(3, {2, 0}, "StageBoss").Set("IsHostile", 1);
  enter(4, {3, 0}, "Common");
  enter(5, {4, 0}, "Elite").Set("IsHostile", 1);
  // Nearer than 3, at about 1.41 against 2, but dead, so the searches for enemies pass over it.
  enter(6, {1, 1}, "Common").Set("HP", 0);
  enter(7, {0, 12}, "Common").Set("DialogExtend", "Hello");
  const Client& client = field.client;
  // One field gives three answers: 3 is the nearest enemy, 4 the nearest once the StageBoss is
  // barred, and 5 the nearest of those marked IsHostile. In a dungeon the boss is let in, and 3 is
  // found again.
  EXPECT_EQ(HandleOf(NearestHostileFo(client)), 3);
  EXPECT_EQ(HandleOf(NearestCommonEliteHostileTarget(client)), 4);
  EXPECT_EQ(HandleOf(NearestCommonEliteHostileNpc(client)), 5);
  field.client.CurrentMapType = GameCommon::FieldMapType::Dungeon;
  EXPECT_EQ(HandleOf(NearestCommonEliteHostileNpc(client)), 3);
  // A search by name does not ask for the faction, so the friend at distance 1 wins. An empty name
  // matches nobody.
  EXPECT_EQ(HandleOf(GetNearestTarget(client, "Wolf")), 2);
  EXPECT_EQ(HandleOf(GetNearestTarget(client, "")), 0);
  EXPECT_EQ(HandleOf(GetNearTargetWithDialogExtend(client, "Hello")), 7);
  EXPECT_EQ(HandleOf(GetNearestNotHostileFieldObj(client, 1, {0, 0}, "PC", 5)), 2);

  // Quests look farther.
  for (int32_t handle = 2; handle <= 5; ++handle) field.client.RemoveFieldObject(handle);
  EXPECT_EQ(HandleOf(GetNearestAliveTarget(client, std::vector<Str>{"Bear", "Wolf"})), 0);
  field.client.AutoPlay->Mode(PlayerAutoMode::AutoProgress);
  EXPECT_EQ(HandleOf(GetNearestAliveTarget(client, std::vector<Str>{"Bear", "Wolf"})), 7);
  EXPECT_THROW(GetNearestTarget(client, "Wolf", 0), InvalidOperationError);
}

TEST(Targeting, WhoIsFoughtUnasked) {
  Hunt field;
  field.Player().LookDir({1, 0});
  const auto unasked = [&] { return HandleOf(GetTargetByAutoTargeting(field.client)); };
  EXPECT_EQ(unasked(), 0);
  field.Enter(Info(EIdspace::Npc, 2, 2, {-2, 0}));
  EXPECT_EQ(unasked(), 2);  // behind, but nobody is ahead
  // 3 at 4.4 beats 2 at 2 because it lies ahead. Direction goes before distance, except for an
  // enemy that overlaps the player.
  field.Enter(Info(EIdspace::Npc, 3, 2, {4.4, 0}));
  EXPECT_EQ(unasked(), 3);
  field.Enter(Info(EIdspace::Npc, 4, 2, {-0.4, 0}));
  EXPECT_EQ(unasked(), 4);  // the player stands in it
  // With the lock, a chosen target that is near enough stops the automatic choice, hence the 0. At
  // distance 9 it no longer does, and 4 is found.
  field.client.PlayerAutoCombatSetting->TargetLock = true;
  field.client.Targets->Choose(3);
  EXPECT_EQ(unasked(), 0);
  field.client.GetFieldObject(3)->Position({9, 0});
  EXPECT_EQ(unasked(), 4);
  field.client.Targets->Touch(3);  // it is held from farther away
  EXPECT_EQ(unasked(), 0);
}

TEST(Targeting, TapsOnObjectsAndOnTheGround) {
  Hunt field;
  field.Enter(Info(EIdspace::Npc, 2, 2, {5, 0}));
  field.Enter(Info(EIdspace::Npc, 3, 2, {7, 0})).Set("HP", 0);
  field.Enter(Info(EIdspace::StaticNpc, 4, 0, {10, 0}));
  auto chest = Info(EIdspace::StaticNpc, 5, 0, {12, 0});
  chest.classid = 2;
  field.Enter(chest);
  const auto tap = [&](Vec2 at, bool justMove = false) {
    field.client.Clock->Advance(1);
    const bool isChosen = OnDestTouch(field.client, {at, 0}, justMove, false, false);
    // Read before Stop, which ends the movement so that the next tap starts from rest.
    const bool moves = field.client.Movement->Destination().has_value();
    field.client.Movement->Stop();
    return Format("{0} {1} {2}", isChosen ? "object" : "ground", field.client.Targets->TouchedHandle(), moves ? "move" : "stay");
  };
  EXPECT_EQ(tap({5.8, 0}), "object 2 stay");
  // A tap meant just for moving ignores the object under it, and lets go of the one touched
  // before.
  EXPECT_EQ(tap({5.8, 0}, true), "ground 0 move");
  // The tap is 1.1 from 2 and 0.9 from 3. It counts as a tap on an object, but a dead one is not
  // touched, and the player does not walk there either.
  EXPECT_EQ(tap({6.1, 0}), "object 0 stay");  // the dead one is nearer
  EXPECT_EQ(tap({9.8, 0}), "ground 0 move");  // not to be clicked
  EXPECT_EQ(tap({12, 0}), "object 5 stay");
  EXPECT_EQ(tap({0, 8}), "ground 0 move");
  // While SkillRequests waits, a tap on the living 2 neither touches it nor moves the player.
  field.client.SkillRequests->Await(1);
  EXPECT_EQ(tap({5, 0}), "object 0 stay");
}

// Places.

TEST(Destination, TheWayFollowsTheMesh) {
  Hunt field;
  field.client.Clock->Set(200);
  ASSERT_TRUE(field.client.Movement->GoTo({Vec2(10, 5), 0}, true));
  // Has to end the test on failure, because an empty path has no front or back to read.
  ASSERT_GE(field.client.Movement->Corners().size(), 2u);
  EXPECT_LT(field.client.Movement->Corners().front().Point2D().magnitude(), 0.01);
  EXPECT_LT(field.client.Movement->Corners().back().Point2D().DistanceTo({10, 5}), 0.01);
  // A copy, since the second GoTo replaces the request. Comparing leaves ReqHandle out: the same
  // place asked for a second later is equal, yet has a new handle.
  const DestRequest first = *field.client.Movement->Destination();
  field.client.Clock->Set(201);
  field.client.Movement->GoTo({Vec2(10, 5), 0}, true);
  EXPECT_EQ(first, *field.client.Movement->Destination());
  EXPECT_NE(first.ReqHandle, field.client.Movement->Destination()->ReqHandle);
}

TEST(Destination, HowNearASkillMustBeUsed) {
  // The radius of 1 widens [2,6] to 3 to 7. So 2.9 is too near, 7.5 calls for a step but still
  // allows the attack, and 8.1 is too far for both. A minimum of 0 sets no lower bound, as 0.5
  // shows.
  const struct {
    double distance, min, max;
    bool needsMove, mayAttack;
  } cases[] = {{5, 2, 6, false, true},   {7.5, 2, 6, true, true},  {8.1, 2, 6, true, false},
               {2.9, 2, 6, true, false}, {0.5, 0, 6, false, true}, {0.5, 1, 6, true, false}};
  for (const auto& c : cases) {
    EXPECT_EQ(NeedToMove({}, {c.distance, 0}, 1, {c.min, c.max}), c.needsMove) << c.distance;
    EXPECT_EQ(NeedToAttack({}, {c.distance, 0}, 1, {c.min, c.max}), c.mayAttack) << c.distance;
  }
  // The range for arriving is a little shorter than the one given, but does not shrink to nothing:
  // 0.05 gives 0.06.
  EXPECT_FLOAT_EQ(static_cast<float>(CollectArriveRange(2)), 1.8f);
  EXPECT_FLOAT_EQ(static_cast<float>(CollectArriveRange(0.05)), 0.06f);
}

TEST(Destination, WhereToStand) {
  Hunt field;
  field.tables.Add(R"(<idspace id="Skill"><class ClassId="1" ClassName="Shoot" ActiveType="Shot" ActiveCondition="target"
      AutoUseTargetRange="[2,6]"/><class ClassId="2" ClassName="Stroll" Extend="Shoot" ActiveType="Walkshot"/></idspace>)");
  field.Player().LookDir({0, 1});
  const auto place = [&](int32_t classId, Vec2 from) {
    const auto skill = SkillFactory::CreateInstance(classId, 0);
    const auto found = CalcProperPos(field.client, from, {0, 0}, 1, *skill);
    return found ? Format("{0:0.##} {1:0.##}", found->Point.X, found->Point.Z) : Str("stay");
  };
  // With the radius of 1, [2,6] again reaches from 3 to 7, and 5 lies within. From outside, the
  // place is half a unit inside the nearer edge: 6.5 coming from 10, and 3.5 coming from 1.
  EXPECT_EQ(place(1, {5, 0}), "stay");
  EXPECT_EQ(place(1, {10, 0}), "6.5 0");
  field.client.Targets->Center({-9, 0});
  EXPECT_EQ(place(1, {10, 0}), "stay");  // outside the combat's area
  field.client.Targets->Center({});
  EXPECT_EQ(place(1, {1, 0}), "3.5 0");
  // A Walkshot heads for the far edge even when it starts too near. From the target's very centre
  // there is no direction to keep, so the player's look direction (0, 1) decides.
  EXPECT_EQ(place(2, {1, 0}), "6.5 0");
  EXPECT_EQ(place(1, {0, 0}), "0 3.5");

  FieldObject& bush = field.Enter(Info(EIdspace::StaticNpc, 2, 0, {5, 0}));
  EXPECT_FALSE(Arrived(field.client, bush));
  const auto beside = CalcArrivePos(field.client, bush);
  ASSERT_TRUE(beside);
  EXPECT_LT(beside->Point2D().DistanceTo({4.75, 0}), 0.01) << "who stops a quarter before it has arrived";
  FieldObject& wolf = field.Enter(Info(EIdspace::Npc, 3, 2, {0, 5}));
  const auto around = CalcArrivePos(field.client, wolf);
  ASSERT_TRUE(around);
  // Just the distance is bounded here, at about 0.75, which leaves the side open.
  EXPECT_LT(around->Point2D().DistanceTo({0, 5}), 0.76);
}

}  // namespace
}  // namespace ClientLib
