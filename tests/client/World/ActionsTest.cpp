/*
 * Checks how the objects of a field take up what the zone reports about them: states, attacks,
 * jumps, buffs and the areas that skills will hit. The fixture gives a Meadow a few skills and one
 * set of animation times. Typically a test lets the zone say something, runs the client for some
 * hundredths of a second and then looks at the object. Reported actions take effect about 0.05
 * seconds late, so the length of each run matters as much as the values, and many runs last 0.06.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "client/Control/Movement.h"
#include "client/Control/SkillManager.h"
#include "client/Control/SkillRequests.h"
#include "client/Session/PlayerRequests.h"
#include "client/Session/WorldClock.h"
#include "client/World/SkillObjectManager.h"
#include "tests/client/Meadow.h"
#include "wire/Packet/Message/DataObject.h"

namespace ClientLib {
namespace {

using namespace Packet::Message;
using GameCommon::ACTIONFSMSTATE;
using GameCommon::CasterState;
using GameCommon::EIdspace;
using Tests::Info;
using Util::Vec2;

// The expected times in the tests are worked out from these tables. Swing lasts 2 seconds, with
// hits at 0.5 and 1; its third hit is disabled and must not show up. Whoever changes a number here
// has to work out the expectations anew.
struct ActionsTest : testing::Test {
  Tests::Meadow field{
      R"x(<idspace id="Skill">
           <class ClassId="1" ClassName="Hit" SkillType="NormalAttack" ActiveType="Shot" ActiveCondition="target" AnimNameAtShot="{Swing;Stab}"
             SkillTargetRelation="Enemy" MaxTargetRange="3"/>
           <class ClassId="2" ClassName="Quake" SkillType="ActiveSkillAttack" ActiveType="Casting" ActiveCondition="groundwait" CooldownActivateType="end"
             AnimNameAtCast="{Raise}" AnimNameAtShot="{Swing}" AreaShape="fan" AreaMax="4" AreaVisible="true"/>
           <class ClassId="3" ClassName="Rain" SkillType="ActiveSkillAttack" ActiveType="Shot" ActiveCondition="ground" AnimNameAtShot="{Swing}"
             AreaVisible="true" AreaShape="circle" CastingDuration="1" AddAreaMax="0.5" SkillObject="{Drop;None;Drop}"
             CreateSkillObjectAngle="{90}" CreateSkillObjectDist="{2}"/>
           <class ClassId="4" ClassName="Dash" SkillType="ActiveSkillAttack" ActiveType="Shot" ActiveCondition="target" AnimNameAtShot="{Swing}"
             IsMovement="true" MoveAfterDelay="0.1" MoveDistDuration="0.2" MoveDistVector="(0,0,3)"/>
         </idspace>)x",
      R"(<idspace id="SkillObject"><class ClassId="1" ClassName="Drop" AreaShape="circle" AreaMax="2"/>
           <class ClassId="2" ClassName="None" AreaShape="none"/></idspace>)",
      R"(<idspace id="AnimList"><class ClassId="1" ClassName="Wolf" length_Swing="2" length_Raise="1"/></idspace>)",
      R"(<idspace id="event_Wolf"><category name="Swing">
           <class ClassId="1" ClassName="a" Enable="true" Type="HitTime" AniTime="0.5" HitDelay="0.1"/>
           <class ClassId="2" ClassName="b" Enable="true" Type="HitTime" AniTime="1"/>
           <class ClassId="3" ClassName="c" Enable="false" Type="HitTime" AniTime="1.5"/>
           <class ClassId="4" ClassName="d" Enable="true" Type="AttackHoldDuration" AniTime="1.8"/>
           <class ClassId="5" ClassName="e" Enable="true" Type="MoveHoldDuration" AniTime="9"/></category></idspace>)"};
  Client& client = field.client;

  // Both fields are needed for an attack's times: the AnimList row tells how long an animation
  // lasts, the event table when its hits and holds come.
  void Animate(FieldObject& fo) {
    fo.AnimList = IES::IESTableManager::GetClass("AnimList", "Wolf");
    fo.AnimEventTable = IES::IESTableManager::GetTable("event_Wolf");
  }
  // The handle is the class id plus 100, so Quake, class 2, gets 102, which is what
  // ThePlayersAttack later finds awaited. The returned instance is the very one the manager holds,
  // so a test can change it afterwards.
  Ref<SkillInstance> Learn(int32_t classId) {
    const auto skill = SkillFactory::CreateInstance(classId, classId + 100);
    client.SkillManager->Add(skill);
    return skill;
  }
};

TEST_F(ActionsTest, StatesComeLateOneByOneAndTheWeightiestFirst) {
  FieldObject& wolf = field.Enter(Info(EIdspace::Npc, 2));
  field.SayAction(2, ACTIONFSMSTATE::STUN);
  auto death = field.Action(2, ACTIONFSMSTATE::DEAD);
  death.killerHandle = 1;
  field.zone.Say(death);
  // After 0.04 seconds both reports are still held back; 0.02 later the first one is due. The
  // delay therefore lies between 0.04 and 0.06.
  field.Run(0.04);
  EXPECT_EQ(wolf.CurrentAction(), ACTIONFSMSTATE::IDLE);
  field.Run(0.02);
  EXPECT_TRUE(wolf.IsStun());
  // Stun and death were reported together, yet each frame takes one of them, so death needs a
  // further frame. It also brings the killer's handle along.
  field.Run(0.01);
  EXPECT_EQ(wolf.CurrentAction(), ACTIONFSMSTATE::DEAD);
  EXPECT_EQ(wolf.KillerHandle, 1);
  EXPECT_FALSE(wolf.IsAlive());

  FieldObject& other = field.Enter(Info(EIdspace::Npc, 3));
  // Triggers set directly skip the delay of reported actions and count in the next frame. Of two
  // set in the same frame the weightier wins and the other is dropped rather than kept for later.
  other.SetStateTrigger(ACTIONFSMSTATE::MOVE);
  other.SetStateTrigger(ACTIONFSMSTATE::FREEZE);
  field.Run(0.01);
  EXPECT_EQ(other.CurrentAction(), ACTIONFSMSTATE::FREEZE);
  field.Run(0.01);
  EXPECT_EQ(other.CurrentAction(), ACTIONFSMSTATE::FREEZE);  // the move is forgotten
}

TEST_F(ActionsTest, ABadReportSparesTheOtherObjects) {
  field.Enter(Info(EIdspace::Npc, 2));
  FieldObject& other = field.Enter(Info(EIdspace::Npc, 3));
  field.log.Take();
  // Both actions need details of their own, attack_info and attached_info, which SayAction doesn't
  // send. Each must end in a log line, and the stun of object 3, said after them, must still
  // arrive.
  for (const auto action : {ACTIONFSMSTATE::ATTACK, ACTIONFSMSTATE::ATTACHED}) field.SayAction(2, action);
  field.SayAction(3, ACTIONFSMSTATE::STUN);
  field.Run(0.1);
  EXPECT_TRUE(other.IsStun());
  const std::string log = field.log.Take();
  EXPECT_NE(log.find("invalid packet values. not found 'attack_info'"), std::string::npos) << log;
  EXPECT_NE(log.find("invalid packet values. not found 'attached_info'"), std::string::npos);
}

TEST_F(ActionsTest, WhatIsNoActionIsRefused) {
  const FieldObject& wolf = field.Enter(Info(EIdspace::Npc, 2));
  field.log.Take();
  // The values from NONE up to 99, and -1 after them, name no action that an object could take.
  for (int32_t action = static_cast<int32_t>(ACTIONFSMSTATE::NONE); action < 100; ++action) field.SayAction(2, ACTIONFSMSTATE{action});
  field.SayAction(2, ACTIONFSMSTATE{-1});
  // The run is shorter than the delay of reported actions. A valid report would still be waiting
  // in ActionRequest now, so an empty queue shows that these were refused on arrival and not
  // merely worked off.
  field.Run(0.01);
  EXPECT_TRUE(wolf.ActionRequest.empty());
  EXPECT_NE(field.log.Take().find("FIELDOBJECT_ACTIONFSM has no action 99\n"), std::string::npos);
}

TEST_F(ActionsTest, TheTimesOfAnAttacksAnimation) {
  FieldObject& wolf = field.Enter(Info(EIdspace::Npc, 2));
  FieldObject& player = field.Player();
  Animate(wolf);
  Animate(player);
  // The interval has to be set before OverwriteAttackInstance, which derives the speed from it.
  // The times are then asked for by Walkshot although the skill was set up for Shot, and they are
  // still those of Swing.
  const auto timesOf = [](FieldObject& fo, int32_t skillId, double interval) {
    const auto skill = SkillFactory::CreateInstance(skillId, 0);
    skill->Interval = interval;
    fo.OverwriteAttackInstance(*skill, CasterState::Shot, 0);
    const auto event = skill->GetAnimEvent(CasterState::Walkshot);
    return Format("{0} {1} {2} | {3} {4} | {5} {6}", event.AnimLength, event.SkillLength, skill->SpeedRate, event.HitTimeArray[0],
                  event.HitTimeArray[1], event.AttackHoldDuration, event.MoveHoldDuration);
  };
  // Swing's 2 seconds are squeezed into 1, so the rate is 2 and every time is halved: 0.5 becomes
  // 0.25 and 1.8 becomes 0.9. The move hold of 9 would be 4.5 and is cut to the skill's length, 1.
  EXPECT_EQ(timesOf(player, 1, 0), "1 1 2 | 0.25 0.5 | 0.9 1");  // a blow takes a second
  // A given interval replaces the second of a blow: 2 / 4 gives the rate 0.5 and the hits move out
  // to 1 and 2.
  EXPECT_EQ(timesOf(player, 1, 4), "1 4 0.5 | 1 2 | 3.6 4");
  EXPECT_EQ(timesOf(player, 3, 0), "2 2 1 | 0.5 1 | 1.8 2");
  // For the Npc the same blow keeps its natural 2 seconds, and the attack hold covers the whole
  // length instead of ending at 1.8.
  EXPECT_EQ(timesOf(wolf, 1, 0), "2 2 1 | 0.5 1 | 2 2");
}

// A skill may have animations for its cast and its shot, but none for what lies between. The figure has to go on moving then, by
// steps that are numbers.
TEST_F(ActionsTest, APhaseWithoutAnimationKeepsTheUsualSpeed) {
  FieldObject& player = field.Player();
  Animate(player);
  for (const int32_t skillId : {1, 3})  // a blow and a skill
    for (const double interval : {0., 2.}) {
      const auto skill = SkillFactory::CreateInstance(skillId, 0);
      skill->Interval = interval;
      player.OverwriteAttackInstance(*skill, CasterState::Casting, 0);
      EXPECT_EQ(skill->SpeedRate, 1) << skillId << " " << interval;
    }
}

TEST_F(ActionsTest, AnotherObjectsAttack) {
  FieldObject& wolf = field.Enter(Info(EIdspace::Npc, 2));
  Animate(wolf);
  int changes = 0;
  const auto subscription = wolf.ChangeActionState.Subscribe([&] { ++changes; });
  field.SayAttack(2, 2, CasterState::Cast, 1);
  field.Run(0.06);
  ASSERT_TRUE(wolf.IsInAttack());
  const auto cast = wolf.CurrentAttackInstance;
  EXPECT_EQ(cast->ClassName(), "Quake");
  // Quake reaches 4 (AreaMax), and the wolf looks along X, so the effect belongs 4 ahead of it.
  EXPECT_EQ(wolf.dummyPosForEffect, Vec2(4, 0));
  EXPECT_EQ(wolf.DelayedAnimEvent.SkillLength, 1);
  EXPECT_TRUE(wolf.IsCurrentMoveHolding());
  EXPECT_FALSE(wolf.IsCurrentAttackHolding());  // a cast doesn't

  // The shot that follows belongs to the same attack.
  wolf.Position({5, 5});
  field.SayAttack(2, 2, CasterState::Shot, 2);
  // The wolf has moved to (5, 5) in the meantime. The effect's position must stay at (4, 0),
  // because it was fixed when the attack began with its cast.
  field.Run(0.06);
  EXPECT_EQ(wolf.CasterState(), CasterState::Shot);
  EXPECT_EQ(wolf.PrevCasterState, CasterState::Cast);
  EXPECT_EQ(wolf.dummyPosForEffect, Vec2(4, 0));
  // This is still the 1 second of Raise, the cast's animation, and not the 2 of Swing.
  EXPECT_EQ(wolf.DelayedAnimEvent.SkillLength, 1);
  EXPECT_EQ(changes, 2);
  // The end of the attack resets the caster state without raising ChangeActionState, so the count
  // stays at the two raised by cast and shot.
  field.SayAttack(2, 2, CasterState::None);
  field.Run(0.06);
  EXPECT_EQ(wolf.CasterState(), CasterState::None);
  EXPECT_EQ(changes, 2);

  field.log.Take();
  field.SayAttack(2, 99, CasterState::Shot);
  field.Run(0.06);
  EXPECT_EQ(field.log.Take(), "E SkillFactory: not found skill : 99\n");
  // An unknown skill leaves the object with a caster state but without an instance. Code that sees
  // Shot must still check CurrentAttackInstance before using it.
  EXPECT_FALSE(wolf.CurrentAttackInstance);
  EXPECT_EQ(wolf.CasterState(), CasterState::Shot);
}

TEST_F(ActionsTest, ThePlayersAttack) {
  FieldObject& player = field.Player();
  Animate(player);
  const auto quake = Learn(2);
  // A reserved skill, a cooldown group, a use count and a position are set up first, so that the
  // test can follow what becomes of each through request, start and end.
  client.SkillManager->ReservedSkill = quake;
  GameCommon::CooldownGroupManager cooldowns;
  cooldowns.Add(*quake);
  quake->Set("CooldownTime", 5);
  quake->Set("SkillUseCount", 3);
  quake->Position = {2, 0};
  field.Run(0.01);
  field.Requests();
  // Without a skill the request is turned down. With one, it carries the skill's own position (X
  // is 2), and the client then waits for the answer to handle 102.
  EXPECT_FALSE(RequestSkillUse(client, nullptr, {1, 0}, 2));
  EXPECT_TRUE(RequestSkillUse(client, quake, {0, 1}, 2));
  EXPECT_EQ(field.zone.LastRequest<PKS_CZ_FIELDOBJECT_ATTACKSTART_NOTIFY>().skillPosX, 2);
  EXPECT_TRUE(client.SkillRequests->IsWaitingFor(102));

  field.SayAttack(1, 2, CasterState::Shot, 1, 2);
  field.Run(0.06);
  ASSERT_TRUE(player.IsInAttack());
  // For the player the learned instance itself is used, so the cooldown and the use count set on
  // it above stay valid. Starting the attack also clears the reservation and ends the waiting.
  EXPECT_EQ(player.CurrentAttackInstance, quake);
  EXPECT_EQ(client.SkillManager->SkillInven.LastUsedSkillInstance, quake);
  EXPECT_FALSE(player.NextAttackInstance);
  EXPECT_FALSE(client.SkillManager->ReservedSkill);
  EXPECT_FALSE(client.SkillRequests->IsWaiting());
  EXPECT_TRUE(SkillUsage::IsAimingAtGroundSkill);
  EXPECT_EQ(quake->GetRestCooldown(client.Clock->Now()), 0);  // it starts with the end

  // A second attack message alone doesn't start anything; its end does what remains.
  field.SayAction(1, ACTIONFSMSTATE::IDLE);
  field.Run(0.06);
  EXPECT_FALSE(player.CurrentAttackInstance);
  EXPECT_FALSE(SkillUsage::IsAimingAtGroundSkill);
  // Quake has CooldownActivateType "end", so its 5 seconds begin when the attack ends. The
  // tolerance of 0.2 allows for the time that has passed since then within the run.
  EXPECT_NEAR(quake->GetRestCooldown(client.Clock->Now()), 5, 0.2);
  EXPECT_EQ(quake->SkillUseCount(), 0);

  field.SayAttack(1, 1, CasterState::Shot);  // not learned
  field.Run(0.06);
  // The wolf could attack with any skill found in the table; the player needs to have learned it,
  // so this report starts nothing.
  EXPECT_FALSE(player.IsInAttack());

  // What he can no longer do ends all the same, else the next attack wouldn't begin.
  player.CasterState(CasterState::Shot);
  field.SayAttack(1, 1, CasterState::None);
  field.Run(0.06);
  EXPECT_EQ(player.CasterState(), CasterState::None);
}

TEST_F(ActionsTest, AnAttackMovesItsUser) {
  FieldObject& other = field.Enter(Info(EIdspace::PC, 2));
  PKS_ZC_FIELDOBJECT_FIXEDMOVE_INFO dash;
  dash.Handle = 2;
  dash.DistX = 3;
  dash.Duration = 0.2f;
  field.SayAttack(2, 4, CasterState::Shot, 1);
  field.Run(0.06);
  // The attack has to be under way before the distance arrives. Dash waits 0.1 seconds and then
  // moves for 0.2, so the checks 0.05, 0.2 and 0.4 seconds after this packet fall before, within
  // and after the movement.
  field.zone.Say(dash);
  field.Run(0.05);
  EXPECT_EQ(other.Position(), Vec2());
  field.Run(0.15);
  EXPECT_GT(other.Position().X, 1);
  field.Run(0.2);
  EXPECT_NEAR(other.Position().X, 3, 1e-6);
}

TEST_F(ActionsTest, AJumpRisesAndFalls) {
  FieldObject& player = field.Player();
  client.IsBattle = true;
  field.SayAction(1, ACTIONFSMSTATE::JUMP);
  field.Run(0.06);
  EXPECT_EQ(player.JumpState(), JumpState::Start);
  // In battle the next jump is possible 3 seconds after the last one.
  EXPECT_NEAR(client.Movement->NextJump() - client.Movement->LastJump(), 3, 1e-9);
  // The rise lasts a little over 0.6 seconds: the figure is still rising here and falls after
  // another 0.06. Landing is not timed by the client in this test; the report of IDLE ends the
  // jump.
  field.Run(0.6);
  EXPECT_EQ(player.JumpState(), JumpState::Start);
  field.Run(0.06);
  EXPECT_EQ(player.JumpState(), JumpState::Fall);
  field.SayAction(1, ACTIONFSMSTATE::IDLE);
  field.Run(0.06);
  EXPECT_EQ(player.JumpState(), JumpState::None);
}

TEST_F(ActionsTest, DeathEndsBuffsButNotAFellows) {
  field.tables.Add(
      R"(<idspace id="Buff"><class ClassId="1" ClassName="Mark" IsMaintainOnDead="true"/><class ClassId="2" ClassName="Rage"/></idspace>)");
  auto fellow = Info(EIdspace::Npc, 3);
  // Apart from the handle, the class id is what sets the fellow apart from the first Npc, and it
  // decides whether death takes the buffs away.
  fellow.classid = 2;
  FieldObject* objects[] = {&field.Enter(Info(EIdspace::Npc, 2)), &field.Enter(fellow)};
  for (FieldObject* fo : objects) {
    // Rage comes before and after Mark, so buffs have to be removed on both sides of one that
    // stays. Handles are counted up from the size of the list, which keeps the two Rages apart.
    for (const int32_t classId : {2, 1, 2}) {
      PKS_ZC_IESOBJECT buff;
      buff.classid = classId;
      buff.handle = static_cast<int32_t>(fo->BuffList.size()) + 1;
      fo->AddBuff(buff);
    }
    field.SayAction(fo->Handle, ACTIONFSMSTATE::DEAD);
  }
  field.Run(0.06);
  ASSERT_EQ(objects[0]->BuffList.size(), 1u);
  EXPECT_TRUE(objects[0]->HasBuff("Mark"));
  EXPECT_EQ(objects[1]->BuffList.size(), 3u);
}

TEST_F(ActionsTest, DirectionsOfAWalkshot) {
  FieldObject& player = field.Player();
  FieldObject& wolf = field.Enter(Info(EIdspace::Npc, 2));
  player.CurrentAttackInstance = SkillFactory::CreateInstance(1, 0);
  player.CurrentAttackInstance->TargetHandle = 2;
  player.InitWalkshot();
  EXPECT_EQ(player.WalkshotDirection(), WalkshotDirection::Dir5);  // it stands

  // A nonzero state makes the player count as moving; otherwise each case below would give Dir5,
  // as for one who stands.
  player.LastProcessed.state = 1;
  constexpr double kDegrees = 3.14159265 / 180;
  const struct {
    double move, look;  // degrees
    WalkshotDirection direction;
  } cases[] = {{0, 0, WalkshotDirection::Dir1},     {0, 180, WalkshotDirection::Dir3},  {0, 90, WalkshotDirection::Dir1},
               {0, 135, WalkshotDirection::Dir7},   {0, -135, WalkshotDirection::Dir9}, {45, 0, WalkshotDirection::Dir2},
               {-45, 0, WalkshotDirection::Dir4},   {90, 0, WalkshotDirection::Dir3},   {180, 0, WalkshotDirection::Dir9},
               {-90, -45, WalkshotDirection::Dir1}, {25, 0, WalkshotDirection::Dir12}};
  for (const auto& c : cases) {
    player.MoveDir({std::cos(c.move * kDegrees), std::sin(c.move * kDegrees)});
    // The look is given by where the target stands, here 5 away from the player, and not by the
    // player's own look direction. Both have to be set before InitWalkshot, which works out the
    // direction once per call.
    wolf.Position(player.Position() + Vec2(std::cos(c.look * kDegrees), std::sin(c.look * kDegrees)) * 5);
    player.InitWalkshot();
    EXPECT_EQ(player.WalkshotDirection(), c.direction) << c.move << ' ' << c.look;
  }
  // The skill's TargetHandle still names the wolf, which is gone now. A direction must come out
  // all the same; the movement is still that of the last case, 25 degrees.
  client.RemoveFieldObject(2);
  player.InitWalkshot();
  EXPECT_EQ(player.WalkshotDirection(), WalkshotDirection::Dir2);

  // Each component is moved to a step of pi / 8 and keeps its sign: 1 becomes 3 pi / 8, 0.7071
  // becomes pi / 4 and -0.3 becomes -pi / 8. The 5 lies outside a unit vector's range and becomes
  // 1.
  EXPECT_EQ(FieldObject::CalibratedDirection({1, 0}), Vec2(1.178097, 0));
  EXPECT_EQ(FieldObject::CalibratedDirection({0.7071, -0.7071}), Vec2(0.785398, -0.785398));
  EXPECT_EQ(FieldObject::CalibratedDirection({5, -0.3}), Vec2(1, -0.3926991));
}

TEST_F(ActionsTest, TheAreasOfAnAttackAreKnownUntilItHits) {
  FieldObject& wolf = field.Enter(Info(EIdspace::Npc, 2));
  Animate(wolf);
  field.SayAttack(2, 3, CasterState::Shot, 2);
  field.Run(0.1);
  const SkillObjectManager& areas = *client.SkillObjectManager;
  // Keys are made of the owner's handle and the index in SkillObject. Of {Drop;None;Drop} the
  // middle one gets no area, but it keeps its index, so the second area is "2_2".
  ASSERT_EQ(areas.SkillAreaList.size(), 2u);
  EXPECT_FALSE(areas.TryGetSkillArea("2_1"));  // has no shape
  const auto area = areas.TryGetSkillArea("2_2");
  ASSERT_TRUE(area);
  // The lists of angles and distances have one entry each, and it serves the third object too: 2
  // ahead, turned by 90 degrees from X, is (0, 2).
  EXPECT_LT(area->AreaPos.DistanceTo({0, 2}), 1e-6);
  // Drop's AreaMax of 2 is widened by Rain's AddAreaMax of 0.5.
  EXPECT_EQ(area->AreaMax, 2.5);
  EXPECT_EQ(area->HitTime, 2);  // the second hit, after the cast

  // The target's radius counts: the area's centre is at Y = 2, so it touches up to 2 + 2.5 + 0.5 =
  // 5. Both areas lie in the same place, and the first one is returned.
  EXPECT_EQ(areas.IsTargetOnTheSkillArea(2, {1, 0}, {0, 4.9}, 0.5)->SkillObjKey, "2_0");
  EXPECT_FALSE(areas.IsTargetOnTheSkillArea(2, {1, 0}, {0, 5.1}, 0.5));
  EXPECT_FALSE(areas.IsTargetOnTheSkillArea(1, {1, 0}, {0, 2}, 0.5));
  // The first hit comes 1 + 0.5 seconds after the start, the second 1 + 1. With the delay of the
  // report, the run up to 1.6 outlives one area and the run up to 2.2 both.
  field.Run(1.5);
  EXPECT_EQ(areas.SkillAreaList.size(), 1u);
  field.Run(0.6);
  EXPECT_TRUE(areas.SkillAreaList.empty());
}

TEST_F(ActionsTest, ARectangleLiesWhereItsOwnerLooks) {
  SkillObjectManager& areas = *client.SkillObjectManager;
  Packet::Message::PKS_CC_SKILL_AREA_SHOW area;
  area.AreaShape = "rectangle";
  area.AreaMax = 6;
  area.AreaWidth = 1;
  for (const float turned : {0.0f, 90.0f}) {
    // Owner 1 gets the unturned rectangle and owner 2 the one turned by 90 degrees. The key is
    // made from the angle so that the second does not share the key of the first.
    area.OwnerHandle += 1;
    area.AreaAngle = turned;
    area.SkillObjKey = Format("{0}", turned);
    areas.AddSkillAreaDrawEvent(area);
  }
  // The rectangle starts at the owner and reaches 6 along the direction it looks in, with
  // AreaAngle added. A target at (0, 5) is thus hit when looking along Y unturned, or along X with
  // 90 degrees.
  EXPECT_TRUE(areas.IsTargetOnTheSkillArea(1, {0, 1}, {0, 5}, 0.5));
  EXPECT_FALSE(areas.IsTargetOnTheSkillArea(1, {1, 0}, {0, 5}, 0.5));
  EXPECT_TRUE(areas.IsTargetOnTheSkillArea(2, {1, 0}, {0, 5}, 0.5));
}

}  // namespace
}  // namespace ClientLib
