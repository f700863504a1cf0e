/*
 * Checks three parts of skill use: whom a skill picks as its target, how the zone's skill objects
 * move and disappear, and what a skill instance remembers between calls. The first two enter
 * objects into a meadow and compare handles or positions as more of them come and go. The third
 * works on instances made straight from a table, without a zone. State builds up within each test,
 * so the checks depend on their order.
 */
#include <gtest/gtest.h>

#include "client/Control/AutoCombatSetting.h"
#include "client/Control/SkillInstance.h"
#include "client/Session/WorldClock.h"
#include "client/World/SkillObjectManager.h"
#include "tests/client/Meadow.h"

namespace ClientLib {
namespace {

using namespace Packet::Message;
using GameCommon::EIdspace;
using Tests::Info;
using Util::Vec2;

TEST(SkillTargets, TheNearestAheadElseTheNearest) {
  Tests::Meadow field{R"(<idspace id="Skill"><class ClassId="1" ClassName="Hit" ActiveType="Shot" ActiveCondition="target"
      SkillTargetRelation="Enemy" MaxTargetRange="5" ChaseSight="8" AutoAlignLimitAngle="-60"/></idspace>)"};
  FieldObject& player = field.Player();
  const auto skill = SkillFactory::CreateInstance(1, 0);
  // Looks along the x axis and returns the handle of the target, or 0 if there is none.
  const auto target = [&] {
    const auto found = player.GetSkillTarget(*skill, {1, 0});
    return found ? found->Handle : 0;
  };
  EXPECT_EQ(target(), 0);
  field.Enter(Info(EIdspace::Npc, 2, 2, {-1, 0}));
  // Nobody stands ahead, so even the one behind is taken.
  EXPECT_EQ(target(), 2);
  field.Enter(Info(EIdspace::Npc, 3, 2, {4, 2}));    // 27 degrees
  field.Enter(Info(EIdspace::Npc, 4, 2, {2, 1.5}));  // 37 degrees
  // Handle 4 is nearer, at 2.5 against 4.47, but 37 degrees are too far off the axis. The row's
  // limit of -60 thus fits 30 degrees to either side.
  EXPECT_EQ(target(), 3);
  field.Enter(Info(EIdspace::Npc, 5, 2, {4, -2}));
  EXPECT_EQ(target(), 5);                          // of equals the later one
  field.Enter(Info(EIdspace::Npc, 6, 1, {2, 0}));  // a friend
  // The friend at distance 2 and the one without HP at 3 are both nearer than 5, and are passed
  // over.
  field.Enter(Info(EIdspace::Npc, 7, 2, {3, 0})).Set("HP", 0);
  EXPECT_EQ(target(), 5);

  FieldObject& far = field.Enter(Info(EIdspace::Npc, 8, 2, {7, 0}));
  // The target is 7 away: outside the range of 5, inside the chase sight of 8. It is chased only
  // if the setting allows it, and with a sight of 6 not even then.
  EXPECT_EQ(player.GetCurrentSkillAction(5, 8, &far), FieldObject::SkillAction::Miss);
  field.client.PlayerAutoCombatSetting->EnableSkillChase = true;
  EXPECT_EQ(player.GetCurrentSkillAction(5, 8, &far), FieldObject::SkillAction::Chase);
  EXPECT_EQ(player.GetCurrentSkillAction(5, 6, &far), FieldObject::SkillAction::Miss);
}

TEST(SkillObjects, MoveByTheZonesClock) {
  Tests::Meadow field{R"(<idspace id="SkillObject">
    <class ClassId="1" ClassName="Arrow" MoveType="fire" Speed="5"/><class ClassId="2" ClassName="Ball" MoveType="arrive" Speed="5"/>
    <class ClassId="3" ClassName="Wave" MoveType="move" Xt="Linear" XAmp="4" Yt="SinHalf" YAmp="2"/>
    <class ClassId="4" ClassName="Aura" MoveType="attach" EventName="Glow"/><class ClassId="5" ClassName="Trap" MoveType="none"/></idspace>)",
                      R"(<idspace id="SkillObjectEvent"><category name="Glow"><class ClassId="1" ClassName="a"/></category></idspace>)"};
  SkillObjectManager& objects = *field.client.SkillObjectManager;
  field.Enter(Info(EIdspace::Npc, 2, 2, {5, 4}));
  // Positions one second after the start at (1, 1), fired along +y. Arrow flies 5 * 1 up to (1,
  // 6). Ball covers the distance of 5 to its target at (5, 4), and flies on like Arrow if that is
  // gone. Wave is at half of its 2 seconds: 4 * 0.5 = 2 forward and 2 * sin(90 degrees) = 2 to the
  // left give (-1, 3). Aura sits at (5, 4) and stays there alone. Trap and the unknown 99 don't
  // move.
  const struct {
    int32_t classId;
    Vec2 after1, after1Alone;  // seconds; alone: target and owner are gone
  } cases[] = {{1, {1, 6}, {1, 6}}, {2, {5, 4}, {1, 6}}, {3, {-1, 3}, {-1, 3}},
               {4, {5, 4}, {5, 4}}, {5, {1, 1}, {1, 1}}, {99, {1, 1}, {1, 1}}};
  for (const auto& c : cases) {
    PKS_ZC_SKILLOBJECT_SPAWNED spawned;
    spawned.handle = c.classId;
    spawned.ownerHandle = spawned.targetHandle = 2;
    spawned.classId = c.classId;
    spawned.sx = spawned.sy = 1;
    spawned.firedAngle = 1.57079633f;
    // The object is already half a second old on arrival, so Run(0.5) brings it to an age of 1.
    spawned.timestamp = field.client.Clock->Now() - 0.5;
    spawned.remainLifeTime = 2;
    field.zone.Say(spawned);
  }
  field.log.Take();
  field.Run(0.5);
  EXPECT_EQ(field.log.Take(), "E SkillObjectInfo: Invalid SkillObject ClassId: 99\n");
  const auto expectAt = [&](int32_t handle, Vec2 pos) {
    EXPECT_LT(objects.FindSkillObject(handle)->Pos.DistanceTo(pos), 1e-5)
        << handle << ": " << objects.FindSkillObject(handle)->Pos.ToString().c_str();
  };
  for (const auto& c : cases) expectAt(c.classId, c.after1);
  EXPECT_EQ(objects.FindSkillObject(4)->SkillEventList.size(), 1u);
  field.client.RemoveFieldObject(2);
  // No time passes here, so a changed position can only come from the removed target.
  objects.Update(0);
  for (const auto& c : cases) expectAt(c.classId, c.after1Alone);

  PKS_ZC_SKILLOBJECT_DESPAWNED despawned;
  despawned.handle = 5;
  field.zone.Say(despawned);
  field.Run(0.01);
  // The despawn doesn't show at once: the object is still found after the first short run and gone
  // after the second.
  EXPECT_TRUE(objects.FindSkillObject(5));
  field.Run(0.01);
  EXPECT_FALSE(objects.FindSkillObject(5));
  field.Run(0.97);
  // The age is now 0.5 + 0.5 + 0.01 + 0.01 + 0.97 = 1.99 seconds, just short of the life of 2, and
  // Trap alone is missing. The next 0.04 end the other five, the unknown class included.
  EXPECT_EQ(objects.Objs.size(), 5u);
  field.Run(0.04);
  EXPECT_TRUE(objects.Objs.empty());
}

TEST(SkillInstances, WhatTheyKeepOfAUse) {
  Tests::Tables tables{R"(<idspace id="Skill">
      <class ClassId="1" ClassName="Spin" ActiveType="Channeling" ActiveCondition="lookdir" ChannelingActiveType="repeat" LoopInterval="0.5"
        BaseCastingDuration="1" CooldownGroup="Turns" CooldownTime="4" AnimNameAtChanneling="{a;b;c}" AnimNameAtShot="{s}"/>
      <class ClassId="2" ClassName="Turn" ActiveType="shot" ActiveCondition="lookdir" CooldownGroup="Turns" CooldownTime="4"/>
      <class ClassId="3" ClassName="Broken" ActiveType="Dance" ActiveCondition="lookdir"/></idspace>)"};
  const auto spin = SkillFactory::CreateInstance("Spin", 7), turn = SkillFactory::CreateInstance(2, 8);
  // "Dance" is no known ActiveType, so the row can't become an instance.
  EXPECT_ANY_THROW(SkillFactory::CreateInstance(3, 9));
  EXPECT_EQ(spin->UICasterState, GameCommon::CasterState::Casting);
  EXPECT_FALSE(SkillUsage::IsSkillCancelable(spin));
  // Turns the row's LoopInterval of 0.5 into 1, and makes the channeling skill cancelable. The
  // plain shot isn't.
  spin->Interval = 2;
  EXPECT_EQ(spin->LoopInterval(), 1);
  EXPECT_TRUE(SkillUsage::IsSkillCancelable(spin));
  EXPECT_FALSE(SkillUsage::IsSkillCancelable(turn));

  GameCommon::CooldownGroupManager cooldowns;
  EXPECT_EQ(turn->GetRestCooldown(10), 0);
  cooldowns.Add(*spin);
  cooldowns.Add(*turn);
  spin->SetCooldownStamp(10);
  // Both skills are in the group "Turns", so the stamp on spin holds turn back too: 10 + 4 - 11 =
  // 3.
  EXPECT_EQ(turn->GetRestCooldown(11), 3);

  using GameCommon::CasterState;
  EXPECT_EQ(spin->GetAnimName(CasterState::Channeling, 2), "c");
  EXPECT_EQ(spin->CurrentAnimIndex, 2);
  // The list has the indexes 0 to 2. An index beyond it gives null and leaves CurrentAnimIndex as
  // it was.
  EXPECT_TRUE(spin->GetAnimName(CasterState::Channeling, 3).IsNull());
  EXPECT_EQ(spin->CurrentAnimIndex, 2);
  // Walkshot takes its name from the list for shots.
  EXPECT_EQ(spin->GetAnimName(CasterState::Walkshot, 0), "s");

  spin->AnimTime = 100;
  const GameCommon::AnimEvent event{.AttackHoldDuration = 1, .SkillLength = 2, .HitTimeArray = {0.5, 0.75, 1}, .HitDelayArray = {0, 0.25}};
  EXPECT_EQ(spin->ApplyHitDelay(event, 0).SkillLength, 2);
  // Hit 0 has a delay of 0, so there is no span of time to be in.
  EXPECT_FALSE(spin->IsInHitDelay(100.8));
  const auto delayed = spin->ApplyHitDelay(event, 1);
  // Hit 1 has a delay of 0.25, which is added to every hit time and to the hold of 1.
  EXPECT_EQ(delayed.HitTimeArray, (Seq<double>{0.75, 1, 1.25}));
  EXPECT_EQ(delayed.AttackHoldDuration, 1.25);
  EXPECT_EQ(spin->HitDelayTime(), 0.25);
  // The hit is due at 100 + 0.75 and held for 0.25, so 100.8 lies within the delay and 101.1 after
  // it.
  EXPECT_TRUE(spin->IsInHitDelay(100.8));
  EXPECT_FALSE(spin->IsInHitDelay(101.1));
  spin->ResetHitDelayTime();
  EXPECT_FALSE(spin->IsInHitDelay(100.8));
}

}  // namespace
}  // namespace ClientLib
