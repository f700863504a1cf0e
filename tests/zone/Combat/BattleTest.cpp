/*
 * Plays through the combat state of a player and a wolf: damage, heals, mana, knockbacks, combat
 * mode, aggro and regeneration. The tests change the objects directly or send them a message, and
 * then check both the resulting values and the packets that the player's client got. Those packets
 * pile up from the moment the fight is built, so a test that counts them clears or takes them
 * first. Some effects come at once and others with the next frame, which is why Frame and Run
 * stand between certain steps.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "rules/GameCommon/HitMaskUtil.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/FieldCharBase.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/FocFieldCharBattle.h"
#include "zone/Combat/Kv7ScriptHelper.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Messages/MessageIds.h"

using namespace ZoneServerLib;
using namespace GameCommon;
using namespace Packet::Message;
using namespace Scripting;
using namespace Tests;

namespace {

HitMessage HitBy(FieldObject& attacker, double damage) {
  HitMessage hit;
  hit.AttackerHandle = attacker.Handle();
  hit.damage = damage;
  return hit;
}

TEST(Battle, DamageIsReportedAndTaken) {
  Fight fight;
  auto& battle = *fight.Wolf.Battle();
  // The maximum has to be raised first, so that it allows the 1000 HP.
  fight.Wolf.Set("FixedMaxHP", 1000);
  fight.Wolf.HP(1000);
  fight.Client.Received.clear();
  HitMessage hit = HitBy(fight.Player, 99.9);
  hit.ExtraDamages = {5, 7};
  fight.Wolf.OnReceiveBattleMsg(&fight.Player, FieldBattleMsg::hit, &hit);
  // The fraction is dropped and the extra damages are added: 1000 - 99 - 5 - 7 = 889. The report
  // keeps the extras apart from the 99.
  EXPECT_EQ(fight.Wolf.HP(), 889);
  const auto reports = fight.Client.Take<PKS_ZC_FIELDOBJECT_DAMAGE>();
  ASSERT_EQ(reports.size(), 1);
  EXPECT_EQ(reports[0].damage, 99);
  EXPECT_EQ(reports[0].ExtraDamages, hit.ExtraDamages);
  EXPECT_EQ(battle.RecentHitEnum().size(), 1);

  // A dodged hit isn't remembered among the recent ones.
  hit.IsDodge = true;
  battle.ReceiveDamage(hit);
  EXPECT_EQ(battle.RecentHitEnum().size(), 1);
  hit.IsDodge = false;
  for (int i = 0; i < 40; ++i) {
    // The 40 hits would take 111 HP each, so the wolf is healed before each one. Of the 41 hits in
    // all, the last check finds 30 remembered, the limit of the list.
    fight.Wolf.HP(1000);
    battle.ReceiveDamage(hit);
  }
  EXPECT_EQ(battle.RecentHitEnum().size(), 30);
}

TEST(Battle, NoDamageIsNoNumber) {
  Fight fight;
  LogLines log;
  HitMessage hit = HitBy(fight.Player, std::nan(""));
  fight.Wolf.OnReceiveBattleMsg(&fight.Player, FieldBattleMsg::hit, &hit);
  // HP that took in NaN would stay NaN from then on, so the whole hit is dropped and logged.
  EXPECT_EQ(fight.Wolf.HP(), 100);
  EXPECT_NE(log.Take().find("hitmessage damage is NAN"), std::string::npos);
}

TEST(Battle, AHitThatTakesAllHPKills) {
  Fight fight;
  auto& battle = *fight.Wolf.Battle();
  HitMessage hit = HitBy(fight.Player, 100);
  hit.hitType = HitType::DEAD;
  fight.Client.Received.clear();
  battle.ReceiveDamage(hit);
  EXPECT_EQ(fight.Wolf.HP(), 0);
  // HP and killer are set within the call, but the action state follows in the next frame.
  EXPECT_EQ(battle.Killer(), &fight.Player);
  const auto reports = fight.Client.Take<PKS_ZC_FIELDOBJECT_DAMAGE>();
  ASSERT_EQ(reports.size(), 1);
  EXPECT_TRUE(HitMaskUtil::HasFlag(reports[0].hitType, HitType::OVERKILL));
  fight.Frame();
  EXPECT_EQ(fight.Wolf.CurrentAction(), ACTIONFSMSTATE::DEAD);
}

TEST(Battle, HealsAndMana) {
  Fight fight;
  FieldObject& player = fight.Player;
  // The player has full HP, so there is nothing to heal and nothing is reported.
  FieldBattleMessage::HpHeal(&player, 10, "");
  EXPECT_TRUE(fight.Client.Take<PKS_ZC_FIELDOBJECT_DAMAGE>().empty());
  player.HP(100);
  FieldBattleMessage::HpHeal(&fight.Wolf, &player, 500, "");
  // HP stops at the maximum of 140, while the report still names the full 500.
  EXPECT_EQ(player.HP(), 140);
  const auto reports = fight.Client.Take<PKS_ZC_FIELDOBJECT_DAMAGE>();
  ASSERT_EQ(reports.size(), 1);
  EXPECT_EQ(reports[0].damage, 500);
  EXPECT_EQ(reports[0].attackerHandle, fight.Wolf.Handle());

  player.MP(50);
  FieldBattleMessage::MpHeal(&player, 20, false);
  EXPECT_EQ(player.MP(), 70);
  FieldBattleMessage::MPReduce(&fight.Wolf, &player, 500, true);
  EXPECT_EQ(player.MP(), 0);
  // The last argument decides on the report: the heal above passed false and the reduction true,
  // which makes one.
  EXPECT_EQ(fight.Client.Take<PKS_ZC_FIELDOBJECT_DAMAGE>().size(), 1);
}

TEST(Battle, KnockBacks) {
  Fight fight;
  auto& battle = *fight.Wolf.Battle();
  fight.Wolf.Set("Mass", 5);
  KnockbackMessage_Direction kb;
  kb.CasterHandle = fight.Player.Handle();
  kb.KbDuration = 0.5;
  const auto thrown = [&] {
    // Old velocities are cleared so that the first entry belongs to this throw. If there is none,
    // the result is zero.
    battle.KnockbackVel.clear();
    battle.DoKnockBack(kb);
    return battle.KnockbackVel.empty() ? Util::Vec3() : battle.KnockbackVel[0].velocity;
  };
  // The force is meant as seen from the caster: Z points from him to the target, here along X, and
  // X points sideways, here along -Z.
  kb.KbForce = {0, 0, 10};
  EXPECT_NEAR(thrown().X, 200.08, 0.001);
  kb.KbForce = {10, 0, 0};
  EXPECT_NEAR(thrown().Z, -200.08, 0.001);
  // From the caster's own place the target is thrown in the caster's look direction.
  kb.KbForce = {0, 0, 10};
  fight.Player.LookDirection({0, -1});
  fight.Wolf.Position(fight.Player.Position());
  EXPECT_NEAR(thrown().Z, -200.08, 0.001);
  fight.Wolf.Set("Mass", 0);
  EXPECT_EQ(thrown(), Util::Vec3());

  fight.Wolf.Set("Mass", 5);
  KnockbackMessage_Location to;
  to.EndPos = {3, 1, 4};
  // No duration has been set yet, and without one a velocity can't be worked out.
  EXPECT_THROW(battle.DoKnockBack(to), ArgumentError);
  to.KbDuration = 0.5;
  battle.DoKnockBack(to);
  // EndPos divided by the duration gives the flat parts, 3 / 0.5 = 6 and 4 / 0.5 = 8, while the
  // height of 1 is taken as it is.
  EXPECT_EQ(battle.KnockbackVel[0].velocity, Util::Vec3(6, 1, 8));

  // A force that isn't finite throws nobody, in either way.
  to.EndPos = {3, std::numeric_limits<double>::infinity(), 4};
  battle.DoKnockBack(to);
  EXPECT_EQ(battle.KnockbackVel[0].velocity, Util::Vec3());
  kb.KbForce = {0, std::numeric_limits<double>::quiet_NaN(), 10};
  EXPECT_EQ(thrown(), Util::Vec3());
}

TEST(Battle, CombatEndsWhenNothingHappens) {
  Fight fight;
  auto& battle = *fight.Player.Battle();
  fight.Player.AggroTable()->AddAggro(fight.Wolf.Handle(), 5);
  fight.Client.Received.clear();
  fight.Run(4);
  EXPECT_TRUE(battle.IsInCombat());
  // That makes 6 seconds in all without anything new, and combat has ended somewhere between the
  // fourth and the sixth.
  fight.Run(2);
  EXPECT_FALSE(battle.IsInCombat());
  const auto reports = fight.Client.Take<PKS_ZC_FIELDOBJECT_BATTLE_ACTIVE>();
  ASSERT_EQ(reports.size(), 2);
  EXPECT_TRUE(reports[0].IsBattle && !reports[1].IsBattle);
}

TEST(Battle, MonstersTurnToWhomTheyHateMost) {
  Fight fight;
  FieldObject& second = fight.AddPlayer({4, 0}).Player();
  FieldObject& wolf = fight.Wolf;
  auto& aggro = *wolf.AggroTable();
  fight.Frame();
  fight.Client.Received.clear();
  aggro.RecordTakenDamage(1, fight.Player.Handle(), 50, 10);
  EXPECT_EQ(aggro.GetAggro(fight.Player.Handle()), 11);
  EXPECT_EQ(wolf.Battle()->ChaseTarget(), &fight.Player);
  aggro.AddAggro(fight.Player.Handle(), 1);
  // Aggro has risen twice, but the emotion is shown once, when the wolf finds its target.
  EXPECT_EQ(fight.Client.Take<PKS_ZC_FIELDOBJECT_UISPRITEEMOTION>().size(), 1);

  // A new entry can become the target in the next frame.
  aggro.AddAggro(second.Handle(), 50);
  EXPECT_EQ(aggro.GetHighestAggroTarget(), &fight.Player);
  fight.Frame();
  EXPECT_EQ(aggro.GetHighestAggroTarget(), &second);
  EXPECT_EQ(aggro.GetWhoAreTargetingMe().size(), 0);
  EXPECT_EQ(aggro.GetMinAggro(), 12);

  // Dead objects stay in the table, but below the living ones.
  second.HP(0);
  fight.Frame();
  // The dead one had 50 and is put 1 below the least of the living: 12 - 1 = 11.
  EXPECT_EQ(aggro.GetAggro(second.Handle()), 11);
  EXPECT_EQ(aggro.GetHighestAggroTarget(), &fight.Player);
  fight.Player.HP(0);
  fight.Frame();
  EXPECT_TRUE(aggro.GetTargetInfos().empty());
  // With no living target left, the minimum is this large value and not 0.
  EXPECT_EQ(aggro.GetMinAggro(), 99999);
}

TEST(Battle, MonstersForgetWhoIsFar) {
  Fight fight;
  auto& aggro = *fight.Wolf.AggroTable();
  fight.Wolf.Set("AggroIgnoreDistance", 5);
  fight.Wolf.Set("AggroResetDistance", 10);
  aggro.AddAggro(fight.Player.Handle(), 5);
  fight.Player.Position({-4, 0});
  fight.Frame();
  // Beyond the ignore distance of 5, the player is no longer chosen, but his aggro of 5 remains.
  // Past the reset distance of 10 it is gone too.
  EXPECT_EQ(aggro.GetMaxAggroHandle(), 0);
  EXPECT_EQ(aggro.GetMaxAggro(), 5);
  fight.Player.Position({-9, 0});
  fight.Frame();
  EXPECT_EQ(aggro.GetMaxAggro(), 0);
  EXPECT_EQ(fight.Wolf.Battle()->ChaseTargetHandle, 0);
}

// Seconds of the character's own time.
TEST(Battle, Regeneration) {
  Fight fight;
  FieldObject &player = fight.Player, &wolf = fight.Wolf;
  player.Set("UpdateInterval", 0);  // else its script regenerates it
  player.RegenHpInterval(2);
  fight.Run(1.9);
  FieldCharBase::HPUpdate(player);
  player.HP(100);
  // After 1.9 seconds the interval of 2 isn't over, so calling the update again changes nothing.
  // The 0.3 seconds that follow complete it.
  FieldCharBase::HPUpdate(player);
  EXPECT_EQ(player.HP(), 100);
  fight.Run(0.3);
  FieldCharBase::HPUpdate(player);
  EXPECT_EQ(player.HP(), 101);
  fight.Run(3);
  ScriptLib::Kv7ScriptHelper::SetRegenerateHP(player, false);
  FieldCharBase::HPUpdate(player);
  EXPECT_EQ(player.HP(), 101);

  wolf.Set("FixedRegenHP", 2);
  wolf.Set("RegenHPRatio", 0.105);
  wolf.HP(50);
  FieldCharBase::HPUpdate(wolf);
  // A tenth and a half percent of 100 HP plus the fixed 2 makes 12.5, of which 12 are added.
  EXPECT_EQ(wolf.HP(), 62);

  player.RegenSpInterval(1);
  player.MP(120);
  FieldCharBase::MPUpdate(player);
  // MP above the maximum is cut down to it. This update also starts a new interval, so the next
  // one, at the same moment, adds nothing.
  EXPECT_EQ(player.MP(), 100);
  player.MP(10);
  FieldCharBase::MPUpdate(player);
  EXPECT_EQ(player.MP(), 10);
  fight.Run(1.2);
  FieldCharBase::MPUpdate(player);
  EXPECT_EQ(player.MP(), 15);
}

}  // namespace
