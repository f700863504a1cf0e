/*
 * Tries ability scripts one at a time on a player and a wolf. Learn gives the player an ability by
 * script name and level, with row attributes where needed, and what the ability learned before had
 * set is gone. Hit and Tell then send a message for an event through the abilities and return it
 * as they changed it. The tests read that message, the player's properties, the buffs of both or
 * the objects on the map, and objects that an ability makes appear after a frame.
 */
#include <cmath>
#include <map>

#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "rules/GameCommon/Enums.h"
#include "services/WebGameService/StoredItem.h"
#include "tests/zone/Scripts/AbilityScripts.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/FocSkillInventory.h"
#include "zone/Combat/HitHelper.h"
#include "zone/Combat/SkillData.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Scripts/SkillObject/CommonSkillObject.h"
#include "zone/Scripts/UseSkill.h"

using namespace ZoneServerLib;
using namespace Tests;
using namespace GameCommon;
namespace ApplyMsg = Scripting::ApplyMsg;

namespace ZoneServerLib::Scripting::SkillObject {

// Shared by the listener script and the tests. The fixture of the skill objects clears it, and the
// test that reads it empties it after each use.
static std::string heard;
// Writes down level, value and state of each message with a space behind it, so that two messages
// in a row could be told apart.
SKILL_OBJECT(TestListener) {
  void OnRecv_apply_ability(const ApplyAbilityMessages& m) override {
    heard += Format("{0}:{1}:{2} ", m.AbilityLevel, m.AbilityActivateValue, m.AbilityActivate);
  }
};

}  // namespace ZoneServerLib::Scripting::SkillObject

namespace {

using Scripting::SkillObject::heard;

// Hits.

TEST_F(AbilityScripts, SharpenTheHitsOfTheirSkills) {
  AddBuffs({"Bleeding", "Burning", "Slow", "FlameIncarnation"});
  // The field is a pointer to a member, so one loop can check a different number of the hit in
  // each case.
  const struct {
    const char* script;
    int32_t level;
    std::string_view buff;  // on the player and the wolf
    double HitMessage::*field;
    double value;
  } cases[] = {
      {"Smite_ReduceDefence", 2, "", &HitMessage::ReduceDefenseRatio, 0.8},
      {"FullDraw_SharpAim", 2, "", &HitMessage::CriticalTrueDamageRatio, 0.35},
      {"Mutilate_WoundAttack", 1, "", &HitMessage::DamageBoost_Ability, 1},
      {"Mutilate_WoundAttack", 1, "Bleeding", &HitMessage::DamageBoost_Ability, 1.2},
      {"Flare_FlameIncarnation", 1, "FlameIncarnation", &HitMessage::DamageBoost_Ability, 0.35},
      {"Meteor_Accuracy", 2, "Burning", &HitMessage::addDamage, player.Get("Accuracy") * 0.1},
      {"DaggerFinish_FinishingBlow", 2, "", &HitMessage::AddCriticalRate, 40},
      {"SkillAbility_ActiveSkillProperty", 2, "", &HitMessage::Accuracy, 7},
  };
  for (const auto& c : cases) {
    // The attributes for BattlePropName matter to the last case: at level 2 the accuracy is 3 + 2
    // * 2 = 7.
    Learn(c.script, c.level, "SkillName='{Smash}' BattlePropName='Accuracy' BaseBattlePropValue='3' BattlePropValuePerLevel='2'");
    // Both get the buff, so the case works whichever side the script looks at.
    if (!c.buff.empty()) Give(wolf, c.buff), Give(player, c.buff);
    EXPECT_DOUBLE_EQ(Hit(ApplyMsg::Attack).*c.field, c.value) << c.script << c.buff;
    // The same hit by another skill must leave the field as it is in a fresh message.
    EXPECT_EQ(Hit(ApplyMsg::Attack, [](HitMessage& m) { m.SkillName = "Hit"; }).*c.field, HitMessage().*c.field) << c.script;
    // Taken from the wolf alone; the player keeps the buff in the cases that follow.
    Scripting::BuffHelper::TryRemove(&wolf, c.buff);
  }
}

TEST_F(AbilityScripts, SharpenHitsOfAnElement) {
  // Sends damage over time of one element instead of an ordinary hit.
  const auto tick = [&](HitType element) {
    DOTMessage tick;
    tick.hitType = element;
    return Tell(ApplyMsg::Attack, tick);
  };
  Learn("Sorcery_FireReinforce", 1);
  EXPECT_EQ(tick(HitType::FIRE).DamageBoost_Ability, 1.07);
  EXPECT_EQ(tick(HitType::ICE).DamageBoost_Ability, 1);
  Learn("Cryomancer_IceImpale", 7);
  EXPECT_EQ(tick(HitType::ICE).addDamage, player.Get("BlockingIgnore"));

  // Every draw is 50.
  const auto boost = [&] {
    // A fire hit of an active skill with 7 damage. The answer is the list of extra damages, empty
    // when the draw fails.
    return Hit(ApplyMsg::Attack_AfterCalc,
               [](HitMessage& m) {
                 m.SkillType = ESkillType::ActiveSkillAttack;
                 m.hitType = HitType::FIRE;
                 m.damage = 7;
               })
        .ExtraDamages;
  };
  Learn("Sorcery_FireBoost", 25);
  EXPECT_EQ(boost(), Seq<int32_t>{1});
  // One level decides: with a draw of 50, level 25 still succeeds and level 24 doesn't.
  Learn("Sorcery_FireBoost", 24);
  EXPECT_TRUE(boost().empty());
}

TEST_F(AbilityScripts, ChainsBreak) {
  auto& ability = Learn("HelmButt_Broken", 1, "SkillName='{Smash}' UpdateInterval='0.1'");
  // Looking at the boost is itself a hit and so adds to the chain.
  const auto boost = [&] { return Hit(ApplyMsg::Attack).DamageBoost_Ability; };
  // The boost grows by 0.07 with each earlier hit up to 2: after 14 hits it is 1.98, and the
  // fifteenth would make it 2.05.
  for (int i = 0; i <= 15; ++i) EXPECT_DOUBLE_EQ(boost(), 1 + std::min(i * 0.07, 1.0));
  // Three updates without a hit leave the chain whole. The check after them is a hit again, and
  // the four updates that follow it break the chain.
  for (int i = 0; i < 3; ++i) ability.Update(1);
  EXPECT_EQ(boost(), 2);
  for (int i = 0; i < 4; ++i) ability.Update(1);
  EXPECT_EQ(boost(), 1);
}

TEST_F(AbilityScripts, RaiseCriticalDamageOnceItIsCritical) {
  Learn("Fletcher_BackReinforce", 5);
  HitMessage hit;
  hit.SkillName = "Smash";
  hit.AttackerHandle = player.Handle();
  // The hit is critical from the start and can't be dodged or blocked, so no draw decides whether
  // the bonus comes.
  hit.IsCritical = hit.IsIgnoreDodge = hit.IsIgnoreBlocking = true;
  hit.CriticalTrueDamage = 100;
  // Goes through the whole calculation of a hit instead of telling the ability directly. At level
  // 5 the critical damage of 100 becomes 130.
  Scripting::HitHelper::Hit(&player, &wolf, hit);
  EXPECT_DOUBLE_EQ(hit.CriticalTrueDamage, 130);
}

TEST_F(AbilityScripts, BringDebuffs) {
  AddBuffs({"Stun", "Slow", "Silence", "Smite_DivineMight"});
  // Sends one hit and says whether the wolf got the buff, then removes it so that the next
  // question starts without it.
  const auto brings = [&](std::string_view event, std::string_view buff, void (*change)(HitMessage&)) {
    Hit(event, change);
    const bool has = wolf.HasBuff(buff);
    Scripting::BuffHelper::TryRemove(&wolf, buff);
    return has;
  };
  const auto hit = [](HitMessage&) {};
  // Every draw is 50.
  Learn("KatonNoJutsu_Shock", 6);
  EXPECT_TRUE(brings(ApplyMsg::Attack, "Stun", hit));
  Learn("KatonNoJutsu_Shock", 4);
  EXPECT_FALSE(brings(ApplyMsg::Attack, "Stun", hit));
  Learn("DaggerSlash_VocalCordsAttack", 5);
  // The skill alone isn't enough; the hit has to come from the skill object DaggerSlashSecond.
  EXPECT_FALSE(brings(ApplyMsg::Attack, "Silence", hit));
  EXPECT_TRUE(brings(ApplyMsg::Attack, "Silence", [](HitMessage& m) { m.SkillObjectName = "DaggerSlashSecond"; }));

  // Demons, but not their bosses.
  Learn("Smite_DivineMight", 1);
  wolf.Set("Race", "Beast");
  EXPECT_FALSE(brings(ApplyMsg::Attack_AfterCalc, "Smite_DivineMight", hit));
  wolf.Set("Race", "Demon");
  EXPECT_TRUE(brings(ApplyMsg::Attack_AfterCalc, "Smite_DivineMight", hit));
  // Still a demon, so the refusal is due to the grade.
  wolf.Set("MonsterGrade", "FieldBoss");
  EXPECT_FALSE(brings(ApplyMsg::Attack_AfterCalc, "Smite_DivineMight", hit));

  Learn("Crosscut_ArmorBreak", 2, "SkillName='{Smash}' DebuffName='Slow' BaseDebuffRate='10' DebuffRatePerLevel='5'");
  // At level 2 the rate is 10 + 2 * 5 = 20. The debuff goes with the first hit of a skill, and the
  // one with HitIndex 1 carries none.
  EXPECT_EQ(Hit(ApplyMsg::Attack).buffRate, 20);
  EXPECT_EQ(Hit(ApplyMsg::Attack, [](HitMessage& m) { m.HitIndex = 1; }).buffName, "");
}

// Buffs.

TEST_F(AbilityScripts, ChangeBuffsThatTheirOwnerGives) {
  // Announces a buff by a caster and returns one property that the ability added to it, or "none".
  const auto given = [&](std::string_view buff, std::string_view property, int32_t caster) {
    AddBuffMessage message;
    message.buffName = buff;
    message.casterHandle = caster;
    const auto props = Tell(ApplyMsg::AddBuff, message).overrideProps;
    const auto value = props.Find(property);
    return value ? value->GetString() : Str("none");
  };
  const struct {
    const char* script;
    int32_t level;
    const char *buff, *property, *value;
    // Whether the change also applies when the caster's handle isn't the player's.
    bool isForMinionsToo;
  } cases[] = {
      {"Intensive_Maintain", 3, "Intensive", "AddDurationTime", "6", false},
      {"Marking_ReductionDodge", 2, "Marking_Debuff", "MulDodge", "-20", false},
      {"Marking_DarkMark", 3, "Marking_Debuff", "AddDurationTime", "3", true},
      {"Marking_Regain", 1, "Marking_Debuff", "Marking_Regain", "True", true},
      {"Zenith_Cloaking", 3, "Zenith_Cloaking_Buff", "AddDurationTime", "1.5", true},
      {"FlameIncarnation_Reinforce", 1, "Smash", "DebuffStack", "40", true},
      {"Fellow_ProficientProvocation", 1, "My_SwashBuckling_2", "New307", "20", true},
  };
  // Three questions for each script: its own buff from the player, another buff from the player,
  // and its own buff from the unknown handle 12345.
  for (const auto& c : cases) {
    Learn(c.script, c.level);
    EXPECT_EQ(given(c.buff, c.property, player.Handle()), c.value) << c.script;
    EXPECT_EQ(given("Other", c.property, player.Handle()), "none") << c.script;
    EXPECT_EQ(given(c.buff, c.property, 12345), c.isForMinionsToo ? c.value : "none") << c.script;
  }

  Learn("Frenzy_Rampage", 1, "ApplyBuffName='{Frenzy}'");
  // The limit lies at 95 percent of the mana, which still counts; 94 percent is too little.
  player.MP(player.MaxMP() * 0.95);
  EXPECT_EQ(given("Frenzy", "Rampage", 0), "True");
  player.MP(player.MaxMP() * 0.94);
  EXPECT_EQ(given("Frenzy", "Rampage", 0), "none");
}

TEST_F(AbilityScripts, CountInABuff) {
  AddBuffs({"CassisCrista"});
  AddBuffs({"Stacks"}, "MaxStackCount='10'");
  // Tells a missing buff, -1, from one that is there with no stacks, 0.
  const auto stacks = [&] {
    const auto buff = player.FindBuff("Stacks");
    return buff ? buff->StackCount() : -1;
  };
  // "Smash:2" means two stacks for each hit of Smash that lands.
  Learn("FaithStack", 1, "StackBuffName='Stacks' AddStackType='Attack' AddStackSkills='{Smash:2}'");
  // Another event than the one for AddStackType 'Attack', so the buff doesn't even appear.
  Hit(ApplyMsg::Attack_IsCritical);
  EXPECT_EQ(stacks(), -1);
  // A dodged hit brings the buff but adds no stack; the next one lands and adds two.
  Hit(ApplyMsg::Attack_AfterHitCheck, [](HitMessage& m) { m.IsDodge = true; });
  EXPECT_EQ(stacks(), 0);
  Hit(ApplyMsg::Attack_AfterHitCheck);
  EXPECT_EQ(stacks(), 2);

  Learn("FullScaleFight", 1, "StackBuffName='Stacks'");
  // Lets the player take some damage from the wolf and returns the stacks after it.
  const auto take = [&](double damage) {
    HitMessage hit;
    hit.damage = damage;
    Tell(ApplyMsg::TakeDamage_AfterCalc, hit);
    return stacks();
  };
  // No damage adds no stack, and one point of damage adds one.
  EXPECT_EQ(take(0), 2);
  EXPECT_EQ(take(1), 3);
  wolf.Set("ObjectAttribute", "mon_boss");
  // Damage from a boss adds five stacks, so 3 becomes 8. The next time, 13 is cut to the buff's
  // maximum of 10.
  EXPECT_EQ(take(1), 8);
  EXPECT_EQ(take(1), 10);
  ActiveSkillPropertyMessage use;
  use.SkillName = "CassisCristaOn";
  Tell(ApplyMsg::UseActiveSkill, use);
  EXPECT_EQ(stacks(), 0);
  // While this buff is on, damage adds no stacks.
  Give(player, "CassisCrista");
  EXPECT_EQ(take(1), 0);
}

// The owner's numbers.

TEST_F(AbilityScripts, ChangeTheNumbersOfSkills) {
  const auto splash = [&] { return player.GetOrDefault("Smash_AddSkillSplashCount"); };
  // Three levels of 0.5 make 1.5, which is cut to 1; the base of 7 isn't added to it.
  Learn("SkillAbility_Spread", 3, "SkillName='{Smash}' AddSplashCountPerLevel='0.5' BaseAddSkillSplashCount='7'");
  EXPECT_EQ(splash(), 1);
  // A single level of 0.5 is cut to nothing, and here the base of 7 holds.
  Learn("SkillAbility_Spread", 1, "SkillName='{Smash}' AddSplashCountPerLevel='0.5' BaseAddSkillSplashCount='7'");
  EXPECT_EQ(splash(), 7);
  // It works even if it isn't active.
  Learn("Catastroke_SplitGround", 1, "SkillName='{Smash}' ActivateHPCondition='lt:50'");
  EXPECT_EQ(splash(), 2);
  Learn("SkillAbility_ChangeSkillObject", 1, "SkillName='{Smash}' ChangeSkillObjName='Bolt'");
  // The splash of the ability before is gone, as Learn leaves nothing of it behind.
  EXPECT_EQ(splash(), 0);
  EXPECT_EQ(player.GetString("ChangeSkillObj_Smash"), "Bolt");
  // An ability without effect, learned to show that the changed skill object is taken back.
  Learn("Dummy", 1);
  EXPECT_EQ(player.GetString("ChangeSkillObj_Smash"), "");
}

TEST_F(AbilityScripts, GiveStats) {
  // The value is 3 + 4 * 2 = 11, written under the status name with Add in front.
  EXPECT_EQ(Learn("AddStatus", 4, "AddStatusName='MaxMP' BaseStatusValue='3' AddStatusValuePerLevel='2'").GetInt("AddMaxMP"), 11);
  const double strength = player.Get("Strength");
  // With a strength of 0 the two checks below would hold without any bonus.
  ASSERT_GT(strength, 0);
  // Up to level 6 the shield gives part of the strength, here half of it rounded down; level 7
  // gives the whole.
  EXPECT_EQ(Learn("ShieldMastery_Blocking", 6, "").Get("MulBlocking"), std::floor(strength / 2));
  EXPECT_EQ(Learn("ShieldMastery_Blocking", 7, "").Get("MulBlocking"), strength);

  // It begins at the third update without a move, and ends at the first one with a move.
  auto& aim = Learn("Archer_SteadyAim", 1, "UpdateInterval='0.1'");
  for (const int32_t expected : {0, 0, 10, 10}) {
    aim.Update(1);
    EXPECT_EQ(aim.GetInt("AddCriticalHit"), expected);
  }
}

TEST_F(AbilityScripts, FixTheirTarget) {
  auto& ability = Learn("Fletcher_TargetFixation", 1);
  // Attacks a target and returns the bonus that stands afterwards, ready for the next attack.
  const auto attack = [&](FieldObject& target) {
    HitMessage hit;
    player.ApplyAbilities(&target, ApplyMsg::Attack, &hit);
    return ability.GetInt("AddCriticalHit");
  };
  FieldObject& other = fight.Add("Npc", "Wolf", {3, 0});
  // The first attack picks the target, the second brings the bonus of 7, and further ones don't
  // raise it. A new target starts from 0 again.
  EXPECT_EQ(attack(wolf), 0);
  EXPECT_EQ(attack(wolf), 7);
  EXPECT_EQ(attack(wolf), 7);
  EXPECT_EQ(attack(other), 0);
  EXPECT_EQ(attack(other), 7);
}

TEST_F(AbilityScripts, SurviveDeadlyHits) {
  AddBuffs({"ContinueCombat", "EmergencyCooling", "EmergencyCooling_Cooldown"});
  // Returns the health that the hit would leave. The damage is 5 less than the health and the
  // extra damage is 10, so without help the result is -5. An ability that saves its owner leaves
  // 1.
  const auto hit = [&](std::string_view event) {
    HitMessage hit;
    hit.damage = player.HP() - 5;
    hit.ExtraDamages = {10};
    // Read before the event, because the ability may heal the player while it answers.
    const double hp = player.HP();
    hit = Tell(event, hit);
    return hp - hit.damage - (hit.ExtraDamages.empty() ? 0 : 10);
  };
  // At most once in a number of seconds, and not in the first ones.
  Learn("ContinueCombat", 5);
  EXPECT_EQ(hit(ApplyMsg::TakeDamage_AfterCalc), -5);
  // Lets the waiting time pass. Half the health then makes the healing visible: the rescue also
  // raises it to 70 percent.
  fight.Run(102, 1);
  player.HP(player.MaxHP() * 0.5);
  EXPECT_EQ(hit(ApplyMsg::TakeDamage_AfterCalc), 1);
  EXPECT_DOUBLE_EQ(player.HP(), player.MaxHP() * 0.7);
  // The same hit right after the rescue is deadly again.
  EXPECT_EQ(hit(ApplyMsg::TakeDamage_AfterCalc), -5);

  Learn("CryomancerDefaultAbility2", 1);
  // This one helps at its first deadly hit without a wait, but not at the second, and listens to
  // the event before death.
  EXPECT_EQ(hit(ApplyMsg::TakeDamage_BeforeDeath), 1);
  EXPECT_EQ(hit(ApplyMsg::TakeDamage_BeforeDeath), -5);
}

TEST_F(AbilityScripts, AnswerWhatTheirOwnerTakes) {
  AddBuffs({"Stun", "Bleeding", "ShadowAssassination_Buff"});
  const auto melee = [](HitMessage& m) { m.damageType = EDamageType::Melee; };
  const auto dodge = [](HitMessage& m) { m.IsDodge = true; };

  const double hp = wolf.HP();
  Learn("Inquisitor_GodPunishment", 10);
  Hit(ApplyMsg::TakeDamage, melee);
  // The wolf loses the player's defense rounded down, or what health it has if that is less.
  EXPECT_EQ(hp - wolf.HP(), std::min(hp, std::floor(player.Get("Defense"))));

  Learn("Shinobi_ShadowAssassination", 1);
  const auto normal = [](HitMessage& m) { m.SkillType = ESkillType::NormalAttack, m.mulAtkPower = 1; };
  // Nineteen dodges aren't enough. The attack after them doesn't reset the count, so with two more
  // the next attack has five times the power, once.
  for (int i = 1; i < 20; ++i) Hit(ApplyMsg::TakeDamage_AfterCalc, dodge);
  EXPECT_EQ(Hit(ApplyMsg::Attack, normal).mulAtkPower, 1);
  for (int i = 1; i < 3; ++i) Hit(ApplyMsg::TakeDamage_AfterCalc, dodge);
  EXPECT_EQ(Hit(ApplyMsg::Attack, normal).mulAtkPower, 5);
  EXPECT_EQ(Hit(ApplyMsg::Attack, normal).mulAtkPower, 1);

  // The fifth attack, unless damage comes in between; a dodged hit doesn't count.
  Learn("Fellow_EvasiveFiring", 1);
  // Returns the boost of the last of these attacks, so attacks(4) says nothing of the three before
  // it.
  const auto attacks = [&](int count) {
    double boost = 0;
    while (count--) boost = Hit(ApplyMsg::Attack, normal).DamageBoost_Ability;
    return boost;
  };
  EXPECT_EQ(attacks(4), 1);
  // The damage was dodged, so the four attacks before it still count and the next one is the
  // fifth.
  Hit(ApplyMsg::TakeDamage_AfterCalc, [](HitMessage& m) { m.damage = 5, m.IsDodge = true; });
  EXPECT_EQ(attacks(1), 3);
  EXPECT_EQ(attacks(4), 1);
  // Real damage starts the count again: the four attacks before it are lost, and it takes five new
  // ones.
  Hit(ApplyMsg::TakeDamage_AfterCalc, [](HitMessage& m) { m.damage = 5; });
  EXPECT_EQ(attacks(4), 1);
  EXPECT_EQ(attacks(1), 3);

  Learn("Heal_Reinforce", 3);
  HealMessage heal;
  heal.SkillName = "Smash";
  heal.healpower = 100;
  EXPECT_DOUBLE_EQ(Tell(ApplyMsg::Heal, heal).healpower, 130);
}

TEST_F(AbilityScripts, BringHelpers) {
  AddBuffs({"Hallucination_Active"});
  fight.Data.Add(
      "<idspace id='Npc' partial='true'><class ClassId='901' ClassName='hallucination' Extend='Wolf'/>"
      "<class ClassId='902' ClassName='onion_red_BurningOnion' Extend='Wolf'/></idspace>");
  const auto helpers = [&](std::string_view name) {
    // New objects join the map in a frame, so they can't be found before it.
    fight.Frame();
    return fight.Map->GetFieldObjects([&](FieldObject& each) { return each.ClassName() == name; });
  };
  Learn("Hallucination", 2);
  // The second melee hit makes no second decoy.
  for (int i = 0; i < 2; ++i) Hit(ApplyMsg::TakeDamage_AfterCalc, [](HitMessage& m) { m.damageType = EDamageType::Melee; });
  const auto decoys = helpers("hallucination");
  ASSERT_EQ(decoys.size(), 1u);
  EXPECT_EQ(decoys[0]->GetInt("DurationTime"), 10);
  EXPECT_EQ(player.BuffLevel("Hallucination_Active"), 7);

  Learn("FlameIncarnation_BurningOnion", 3, "ApplyBuffName='{FlameIncarnation}'");
  AddBuffMessage buff;
  buff.buffName = "FlameIncarnation";
  // The message alone is enough to call the onion; the player doesn't have to carry the buff.
  Tell(ApplyMsg::AddBuff, buff);
  const auto onions = helpers("onion_red_BurningOnion");
  ASSERT_EQ(onions.size(), 1u);
  EXPECT_EQ(onions[0]->GetInt("HandleOfEmployer"), player.Handle());
  EXPECT_EQ(onions[0]->GetInt("AbilityLevel"), 3);
}

TEST_F(AbilityScripts, ShortenCooldowns) {
  const std::string_view names[] = {"BunshinNoJutsu", "CriticalShot", "Mutilate", "SpreadShot", "Zenith"};
  std::map<std::string_view, std::shared_ptr<SkillInstance>> skills;
  for (const std::string_view name : names) {
    // The size is read before the skill goes into the map, so the ids run from 200 to 204.
    fight.Data.Add(Format("<idspace id='Skill' partial='true'><class ClassId='{0}' ClassName='{1}' Extend='Smash'/></idspace>",
                          200 + skills.size(), name));
    player.SkillInventory()->AddSkill(skills[name] = SkillFactory::CreateInstance(fight.Engine, name), false);
    // The inventory and the cooldown groups are told separately of the same instance.
    player.SkillInventory()->CooldownGroupManager.Add(*skills[name]);
  }
  // Rest of the cooldown before and after the event, in seconds. A rest of 0 stays 0, short rests
  // such as 0.4 and 0.7 stop at 0.1, and CriticalShot loses 5 from 12 but nothing from 4.
  const struct {
    const char* script;
    int32_t level;
    std::string_view event, skill;
    double before, after;
  } cases[] = {
      {"Mutilate_BladeFocus", 5, ApplyMsg::TakeDamage_AfterCalc, "Mutilate", 3, 2.5},
      {"Mutilate_BladeFocus", 5, ApplyMsg::TakeDamage_AfterCalc, "Mutilate", 0, 0},
      {"CriticalShot_QuickLoading", 1, ApplyMsg::Attack_Kill, "CriticalShot", 4, 4},
      {"CriticalShot_QuickLoading", 1, ApplyMsg::Attack_Kill, "CriticalShot", 12, 7},
      {"BunshinNoJutsu_QuickReturn", 5, ApplyMsg::TakeDamage_AfterCalc, "BunshinNoJutsu", 0.4, 0.1},
      {"Mergen_ShortDistanceArchery", 2, ApplyMsg::TakeDamage_AfterCalc, "Zenith", 5, 4.6},
      {"Mergen_ShortDistanceArchery", 2, ApplyMsg::TakeDamage_AfterCalc, "SpreadShot", 0.7, 0.1},
  };
  for (const auto& c : cases) {
    // Kept, so that stamping and reading the cooldown use the same moment.
    const double now = player.Time_Total();
    skills[c.skill]->SetCooldownStamp(now, c.before);
    Learn(c.script, c.level);
    // Dodged in each case, even where the event is a kill.
    Hit(c.event, [](HitMessage& m) { m.IsDodge = true; });
    EXPECT_NEAR(skills[c.skill]->GetRestCooldown(now), c.after, 1e-9) << c.script << c.before;
  }
}

TEST_F(AbilityScripts, GrowWithTheJob) {
  using WebGameService::Contracts::Models::Persistency::DbJobObject;
  Seq<DbJobObject> records;
  for (const char* job : {"Shinobi", "Rogue", "Swordsman"}) {
    DbJobObject record;
    // The size before the record is added gives the ids 501 to 503.
    record.ClassId = static_cast<int32_t>(501 + records.size());
    fight.Data.Add(
        Format("<idspace id='Job' partial='true'><category name='Fighter'><class ClassId='{0}' ClassName='{1}' Extend='Recruit'/>"
               "</category></idspace>",
               record.ClassId, job));
    records.Add(record);
  }
  player.JobInventory()->Load(records, 0);

  // By the job's level 1, not by the ability's.
  Learn("ShinobiDefaultAbility2", 9);
  EXPECT_EQ(Hit(ApplyMsg::Attack).CriticalTrueDamageRatio, 0.42);
  // One point below full health is enough to keep the hit from being critical.
  wolf.HP(wolf.MaxHP() - 1);
  EXPECT_FALSE(Hit(ApplyMsg::Attack).IsCritical);

  Learn("RogueDefaultAbility2", 9);
  // Emptied first, so that the mana afterwards is just what the dodge brought.
  player.MP(0);
  Hit(ApplyMsg::TakeDamage_AfterHitCheck, [](HitMessage& m) { m.IsDodge = true; });
  EXPECT_EQ(player.MP(), std::floor(player.MaxMP() * 0.105));
  player.MP(0);
  Learn("ArcherDefaultAbility2", 9);  // the player is no archer
  Hit(ApplyMsg::Attack_AfterHitCheck, [](HitMessage& m) { m.IsAccuracy = true; });
  EXPECT_EQ(player.MP(), 0);

  // The level of the Rogue counts: 1.5 + 1 * 0.5 = 2. The ability's own level 9 would make 6.
  EXPECT_EQ(Learn("AddStatusByJobLevel", 9,
                  "AddStatusName='MaxMP' BaseStatusValue='1.5' AddStatusValuePerLevel='0.5' BaseStatusByJobName='Rogue'")
                .Get("AddMaxMP"),
            2);
}

// Skill objects.

struct AbilitySkillObjects : AbilityScripts {
  AbilitySkillObjects() {
    fight.Data.Add(R"(<idspace id='Skill' partial='true'>
      <class ClassId='101' ClassName='CommonGroundSkill' Extend='Hit'/>
      <class ClassId='102' ClassName='CommonTargetSkill' Extend='Hit'/>
      <class ClassId='103' ClassName='MagicMissile_SubMissile' Extend='Hit'/>
      <class ClassId='104' ClassName='ShieldLob' Extend='Hit'/>
    </idspace>)");
    int32_t id = 100;
    // Ids 101 to 109. LifeTime is 9, so the objects are still there when a test looks, and
    // TestListener as their script reports to heard.
    for (const char* name : {"MagicMissile_SubMissile1", "MagicMissile_SubMissile2", "ShieldLob_Receive", "ShieldLob_Receive_Attack",
                             "Thrust_SwordAura", "ShieldTrain_Lightning", "DoubleSlash_WindCutter", "Zenith_SandStorm", "Bolt"})
      fight.Data.Add(
          Format("<idspace id='SkillObject' partial='true'><class ClassId='{0}' ClassName='{1}' Extend='Hit' LifeTime='9' "
                 "Script='TestListener'/></idspace>",
                 ++id, name));
    heard.clear();
  }
  // The skill objects of that name on the map, which are then removed.
  std::vector<std::pair<double, int32_t>> Take(std::string_view name) {
    fight.Frame();
    std::vector<std::pair<double, int32_t>> taken;
    for (const auto fo : fight.Map->GetFieldObjects([&](FieldObject& each) { return each.ClassName() == name; })) {
      taken.emplace_back(fo->FieldSkill()->SkillInfo()->MulAttackPower(), fo->FieldSkill()->SkillInfo()->SplashCount());
      fo->FieldSkill()->Remove();
    }
    fight.Frame();
    return taken;
  }
  using Objects = std::vector<std::pair<double, int32_t>>;
};

TEST_F(AbilitySkillObjects, FollowHits) {
  Learn("Thrust_SwordAura", 1);
  // The aura has 70 percent of the hit's power, 2 * 0.7 = 1.4. The hit with CreateIndex 1 makes
  // none.
  Hit(ApplyMsg::Attack_AfterCalc, [](HitMessage& m) { m.mulAtkPower = 2; });
  EXPECT_EQ(Take("Thrust_SwordAura"), (Objects{{1.4, 5}}));
  Hit(ApplyMsg::Attack_AfterCalc, [](HitMessage& m) { m.CreateIndex = 1; });
  EXPECT_EQ(Take("Thrust_SwordAura"), Objects{});

  auto& lightning = Learn("ShieldTrain_Lightning", 1, "SkillName='{Smash}' UpdateInterval='0.5'");
  // The second hit comes too early for another lightning; two updates later there is one again.
  for (const size_t made : {1u, 0u}) {
    Hit(ApplyMsg::Attack_AfterCalc);
    EXPECT_EQ(Take("ShieldTrain_Lightning").size(), made);
  }
  for (int i = 0; i < 2; ++i) lightning.Update(1);
  Hit(ApplyMsg::Attack_AfterCalc);
  EXPECT_EQ(Take("ShieldTrain_Lightning").size(), 1u);

  // One for each other enemy near by, up to the level.
  Learn("DoubleSlash_WindCutter", 3);
  // The wolf that is hit doesn't count as another enemy, so there is no cutter until a second wolf
  // stands near by.
  Hit(ApplyMsg::Attack_AfterCalc);
  EXPECT_EQ(Take("DoubleSlash_WindCutter").size(), 0u);
  fight.Add("Npc", "Wolf", {4, 0});
  Hit(ApplyMsg::Attack_AfterCalc);
  EXPECT_EQ(Take("DoubleSlash_WindCutter").size(), 1u);
}

TEST_F(AbilitySkillObjects, FollowStacks) {
  AddBuffs({"Zenith_SandStormStack"}, "MaxStackCount='10'");
  Learn("Zenith_SandStorm", 2);
  const auto hit = [&](std::string_view skill) {
    HitMessage hit;
    hit.SkillName = skill;
    hit.SkillType = ESkillType::NormalAttack;
    hit.CreateIndex = 1;
    Tell(ApplyMsg::Attack_AfterCalc, hit);
    // The buff is there after the first hit, since the ability brings it, so the pointer can be
    // used without a check.
    return player.FindBuff("Zenith_SandStormStack")->StackCount();
  };
  for (int i = 1; i <= 9; ++i) EXPECT_EQ(hit("Hit"), i);
  // The tenth stack alone makes no storm. The next hit of Smash finds ten stacks, makes the storm
  // and leaves one stack.
  EXPECT_EQ(hit("Smash"), 10);
  EXPECT_EQ(Take("Zenith_SandStorm").size(), 0u);
  EXPECT_EQ(hit("Smash"), 1);
  const auto storms = Take("Zenith_SandStorm");
  ASSERT_EQ(storms.size(), 1u);
  EXPECT_EQ(storms[0].second, 4);
}

TEST_F(AbilitySkillObjects, FollowKills) {
  AddBuffs({"MagicMissile_SubMissile_Buff1", "MagicMissile_SubMissile_Buff2", "MagicMissile_SubMissile_Buff3"});
  Learn("MagicMissile_SubMissile", 2);
  // The buff climbs from 1 to 2 and stays there, as the ability has level 2. The event works
  // without a message.
  for (int i = 0; i < 3; ++i) player.ApplyAbilities(&wolf, ApplyMsg::Attack_Kill, nullptr);
  EXPECT_FALSE(player.HasBuff("MagicMissile_SubMissile_Buff1"));
  EXPECT_TRUE(player.HasBuff("MagicMissile_SubMissile_Buff2"));
  EXPECT_FALSE(player.HasBuff("MagicMissile_SubMissile_Buff3"));
  // The first hit sends the missile and uses up the buff, so the second has nothing to send.
  // CreateIndex 2 doesn't hinder it.
  for (const size_t made : {1u, 0u}) {
    Hit(ApplyMsg::Attack_AfterCalc, [](HitMessage& m) { m.CreateIndex = 2; });
    EXPECT_EQ(Take("MagicMissile_SubMissile1").size(), made);
  }
  EXPECT_FALSE(player.HasBuff("MagicMissile_SubMissile_Buff2"));
}

// Stands in for the player's own component, so that a test can choose the equipped fellow; handle
// 0 means there is none.
struct EquippedFellow : FocFamilyFellowInventory {
  int32_t EquipFellowHandle() override { return handle; }
  int32_t handle = 0;
};

TEST_F(AbilitySkillObjects, GoToTheFellowAndBack) {
  AddBuffs({"Endurance_Spirit_Buff"});
  FieldObject& fellow = fight.Add("Npc", "Wolf", {0, 3});
  player.RemoveComp<FocFamilyFellowInventory>();
  // Added under the base type, so that whoever asks the player for FocFamilyFellowInventory gets
  // this one.
  auto& fellows = player.AddComp<FocFamilyFellowInventory, EquippedFellow>();
  // Tells of one throw who owns the shield on the map, 0 without a shield, and which explosions
  // there were.
  const auto lob = [&](int32_t createIndex) {
    HitMessage hit;
    hit.SkillName = "Smash";
    hit.CreateIndex = createIndex;
    hit.mulAtkPower = 1;
    Tell(ApplyMsg::Attack_NoDamage, hit);
    fight.Frame();
    const auto shield = fight.Map->GetFieldObject([](FieldObject& each) { return each.ClassName() == "ShieldLob_Receive"; });
    // Read before Take removes the shield below.
    const auto owner = shield ? shield->FieldSkill()->Owner()->Handle() : 0;
    const auto explosions = Take("ShieldLob_Receive_Attack");
    Take("ShieldLob_Receive");
    return std::pair(owner, explosions);
  };
  Learn("ShieldLob_Receive", 2);
  // Without a fellow nothing is thrown.
  EXPECT_EQ(lob(0), std::pair(0, Objects{}));
  fellows.handle = fellow.Handle();
  // CreateIndex 0 gives a shield owned by the player, 1 one owned by the fellow, and 2 none, so
  // the shield doesn't go on for ever.
  EXPECT_EQ(lob(0), std::pair(player.Handle(), Objects({{1, 0}})));
  EXPECT_EQ(lob(1), std::pair(fellow.Handle(), Objects({{1, 0}})));
  EXPECT_EQ(lob(2), std::pair(0, Objects{}));

  // Every third use, with the event of the ability's level or the last one.
  Learn("Endurance_Spirit", 3, "SkillName='{Smash}' ChangeEventNameList='{One, Two}'");
  ActiveSkillPropertyMessage use;
  use.SkillName = "Smash";
  // The third use gives the buff to the player and the fellow alike.
  for (const bool has : {false, false, true}) {
    Tell(ApplyMsg::UseActiveSkill, use);
    EXPECT_EQ(player.HasBuff("Endurance_Spirit_Buff"), has);
    EXPECT_EQ(fellow.HasBuff("Endurance_Spirit_Buff"), has);
  }
  // Level 3 goes past the list of two events, so the last one is taken.
  EXPECT_EQ(player.FindBuff("Endurance_Spirit_Buff")->GetString("SkillObjectEventName"), "Two");
}

TEST_F(AbilitySkillObjects, HearOfAbilities) {
  // Uses a skill whose object is Bolt and returns what the listener heard. Take lets the frames
  // run and removes the object, and the exchange empties the text for the next use.
  const auto use = [&](std::string_view skill) {
    Scripting::UseSkillGroundPos(&player, {1, 1}, skill, "Bolt");
    Take("Bolt");
    return std::exchange(heard, "");
  };
  Learn("IceBolt_ColdExplosion", 2, "SkillName='{Smash}' BaseAbilitySkillValue='1' AbilitySkillValuePerLevel='2'");
  // Level 2, the value 1 + 2 * 2 = 5, and active.
  EXPECT_EQ(use("Smash"), "2:5:True ");
  EXPECT_EQ(use("Hit"), "");
  Learn("Scout_DoubleAttack", 1);
  // Scout_DoubleAttack answers to the skill Hit and not to Smash, and sends 0 as it has no values
  // in its row.
  EXPECT_EQ(use("Smash"), "");
  EXPECT_EQ(use("Hit"), "1:0:True ");
}

}  // namespace
