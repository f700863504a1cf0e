/*
 * Checks the scripts of individual buffs, first in tables of numbers, changed hits and refused
 * debuffs, then in scenes with ticks, answers, stacks, auras and healing. Add and Only create the
 * rows a script needs and apply the buff by force. Some tests hand a message to ApplyBuffs and
 * read what the buffs made of it, which involves no real hit; others go through HitHelper or let
 * the fight run. Buffs that act on ticks need Update and UpdateInterval in their row and some time
 * afterwards.
 */
#include <gtest/gtest.h>

#include "base/Format.h"
#include "data/IES/IESObject.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "services/WebGameService/StoredItem.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/DOTHelper.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Combat/FocJobInventory.h"
#include "zone/Combat/FocStanceManager.h"
#include "zone/Combat/HitHelper.h"
#include "zone/Combat/JobInstance.h"
#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/HitMessage.h"

using namespace ZoneServerLib;
using namespace Tests;
using namespace GameCommon;
namespace BuffHelper = Scripting::BuffHelper;
namespace HitHelper = Scripting::HitHelper;

namespace {

struct BuffsOfSkills : testing::Test {
  Fight fight;
  FieldObject &player = fight.Player, &wolf = fight.Wolf;
  // Counts up from 1000, which keeps the new rows clear of the ids such as 900 that tests write
  // out themselves.
  int32_t id = 1000;

  BuffsOfSkills() { fight.Run(0.2); }
  // Adds a buff with a new row that has the name of its script.
  Ptr<BuffInstance> Add(FieldObject& to, std::string_view script, int32_t level = 1, std::string_view columns = "", FieldObject* from = nullptr) {
    // If the name already has a row, that row is used as it is and the columns passed here have no
    // effect. A test that needs other columns for the same script calls Only.
    if (!IES::IESTableManager::GetClass("Buff", script))
      fight.Data.Add(Format("<idspace id='Buff' partial='true'><class ClassId='{0}' ClassName='{1}' Script='{1}' {2}/></idspace>", ++id,
                            script, columns));
    BuffHelper::AddWithApply(from ? from : &to, &to, script, {.buffLevel = level, .applyType = "Force"});
    return to.FindBuff(script);
  }
  // The same for a player without other buffs.
  Ptr<BuffInstance> Only(std::string_view script, int32_t level, std::string_view columns) {
    for (const auto buff : player.Buffs()->GetEnumerator()) BuffHelper::TryRemove(&player, buff->ClassName());
    // A fresh name for each call lets the same script run with different columns. Add then finds
    // this row by its name and makes none of its own.
    const auto name = Format("Row{0}", ++id);
    fight.Data.Add(Format("<idspace id='Buff' partial='true'><class ClassId='{0}' ClassName='{1}' Script='{2}' {3}/></idspace>", id, name,
                          script, columns));
    return Add(player, name, level);
  }
};

TEST_F(BuffsOfSkills, HaveNumbers) {
  // Where the columns give a base and an amount per level, the value is base + level * amount:
  // Dune at level 3 has -10 + 3 * -2 = -16. Plague lasts 10 * 1.5 + 3 = 18, ActionHold ignores
  // MulLifeTime, and the after-effect of the pear takes DurationTime as its whole lifetime. Lists
  // go by position, so AddBlocking is 2 + 2 * 4 = 10. A status without a number counts 1.
  // FieldMapBuff drops the fraction of 12.7, while RankDungeon_ChangeStatus keeps 0.5 + 2 * 2 =
  // 4.5.
  const struct {
    const char* script;
    int32_t level;
    const char *columns, *property;
    double value;
  } cases[] = {
      {"Slow", 4, "", "MulAttackSpeed", -20},
      {"FreezeSlow", 2, "", "MulAttackSpeed", -60},
      {"Daunt", 5, "", "MulAttackPower", -20},
      {"Dune", 3, "BasePropertyValue='-10' PropertyValuePerLevel='-2'", "MulAccuracy", -16},
      {"ActionHold", 1, "LifeTime='10' MulLifeTime='50'", "LifeTime", 10},
      {"Plague", 1, "LifeTime='10' PlagueDoctor_DiseaseResearch='50' PlagueVapor_Duration='3'", "LifeTime", 18},
      {"PearofAnguish_AfterEffect", 1, "LifeTime='9' MulLifeTime='50' DurationTime='4'", "LifeTime", 4},
      {"Bleeding", 2, "BasePropertyValue='10' PropertyValuePerLevel='5'", "MulMoveSpeed", -20},
      {"Annihilation_LegCutting_Debuff", 3, "", "MulMoveSpeed", -30},
      {"Warcry_Debuff", 1, "", "MulAttackPower", -10},
      {"FlameIncarnation_BurningOnion_Buff", 1, "AbilityLevel='3'", "MulMaxHP", 40},
      {"Sanctuary", 1, "Sanctuary_Reinforce='5'", "MulDefense", 30},
      {"Endurance", 1, "Endurance_Reinforce='40' AutoEndurance='0.5'", "MulDefense", 120},
      {"Provoke", 1, "Provoke_Rage='5' ProficientProvocation='7'", "MulCriticalHit", -7},
      {"CrossGuard", 1, "LifeTime='5' CrossGuard_Reinforce='2'", "LifeTime", 7},
      {"Hiding_Buff", 1, "Hiding_TunnelBurrowing='4'", "MulMoveSpeed", -80},
      {"Crusade", 3, "Crusade_CriticalHit='2'", "AddCriticalHit", 6},
      {"SearchNDestroy_Ability", 3, "", "MulMoveSpeed", 11},
      {"AllStat", 3, "", "AddAgility", 3},
      {"BattleContinuing", 4, "", "AddBlocking", 6},
      {"ContinueCombat", 4, "", "AddBlocking", 8},
      {"ChangeStatus", 3, "PropertyName='MulMoveSpeed' BasePropValue='5' PropValuePerLevel='2'", "MulMoveSpeed", 11},
      {"StatusPerCriticalDamage", 2, "StatusName='Level'", "AddCriticalTrueDamage", 0},
      {"ArditiNormalAttack_Buff", 4, "", "MulAttackSpeed", 20},
      {"Seism_CriticalResist", 3, "", "AddCriticalResist", -6},
      {"FieldMapBuff", 1, "PropertyName1='MulDodge' BasePropValue1='12.7'", "MulDodge", 12},
      {"FieldMapSample2", 3, "", "AddMaxHP", 600},
      {"RankDungeon_ChangeStatus", 2, "PropertyName1='MulDodge' PropertyValue1='0.5' PropValuePerLevel1='2'", "MulDodge", 4.5},
      {"CooperationDungeonBuff_Accuracy", 2, "", "MulAttackPower", 50},
      {"MonsterAddProperty", 3, "PropertyName2='MulDodge' BasePropValue2='4'", "MulDodge", 12},
      {"Monster_Range_Link", 1, "StatusName='{Accuracy:20, Dodge}'", "MulAccuracy", 20},
      {"Monster_Range_Link_Dodge", 1, "StatusName='{Accuracy:20, Dodge}'", "MulDodge", 1},
      {"Companion", 3, "BaseAddStatus='5' AddStatusPerLevel='2'", "AddWillpower", 11},
      {"Companion_Piggy_MoveSpeed", 3, "BaseBoostMoveSpeed='5' BoostMoveSpeedPerLevel='2'", "MulMoveSpeed", 11},
      {"Companion_Hoglan", 2, "BaseMulDefense='5' MulDefensePerLevel='2'", "MulDefense", 9},
      {"FamilyBuff_AddStat", 2, "PropertyNames='{AddDodge, AddBlocking}' BaseValues='{1, 2}' ValuePerLevels='{3, 4}'", "AddBlocking", 10},
      {"ExpBoost", 2, "", "MulExpBoost", 20},
      {"MaterialDropBoost", 1, "", "MulMaterialDropBoost", 30},
      {"BossCard_HelgasercleFury", 1, "", "MulDefense", -4.5},
      {"BossCard_HasBuff_ChangeStatus", 9, "OwnerHasBuff='A' PropertyName='MulDodge' BasePropertyValue='5' PropertyValuePerLevel='2'",
       "MulDodge", 10},
      {"Saule_Equip", 2, "BasePropValue='5' PropValuePerLevel='3'", "AddRegenHP", 11},
      {"Dorayaki", 2, "", "AddMaxHP", 500},
  };
  // The value is read from the buff itself, so other sources of the same property on the player
  // don't matter.
  for (const auto& c : cases) EXPECT_DOUBLE_EQ(Only(c.script, c.level, c.columns)->GetOrDefault(c.property), c.value) << c.script;

  const double dodge = player.Get("Dodge");
  // This script sets the player's final Dodge to its level instead of adding to it, which shows
  // after the next frames. The check of the old value makes sure that 50 is new.
  Only("TestDodge", 50, "");
  fight.Run(0.2);
  EXPECT_NE(dodge, 50);
  EXPECT_EQ(player.Get("Dodge"), 50);
}

TEST_F(BuffsOfSkills, ChangeHits) {
  using Field = double HitMessage::*;
  // These prepare the hit of a row. They must not capture anything, or they wouldn't convert to
  // the plain function pointer in the table.
  const auto asIs = [](HitMessage&) {};
  const auto normal = [](HitMessage& m) { m.SkillType = ESkillType::NormalAttack; };
  const auto active = [](HitMessage& m) { m.SkillType = ESkillType::ActiveSkillAttack; };
  const auto electro = [](HitMessage& m) { m.hitType = HitType::ELECTRO; };
  const auto fire = [](HitMessage& m) { m.SkillAttribute = ESkillAttribute::Fire; };
  const auto critical = [](HitMessage& m) { m.IsCritical = true; };
  const auto bash = [](HitMessage& m) { m.SkillName = "Bash"; };
  const auto melee = [](HitMessage& m) { m.damageType = EDamageType::Melee; };
  const Field boost = &HitMessage::DamageBoost_Buff, reduce = &HitMessage::DamageReduce_Buff, item = &HitMessage::DamageBoost_Item,
              ability = &HitMessage::DamageReduce_Ability;
  // Percentages become factors: -30 gives 0.7 and -130 stops at 0 instead of going negative.
  // Endurance combines two columns, 50 * 0.2 = 10%, hence 0.9. Shock_JobDungeon adds 5 + 3 + 2 * 2
  // = 12. A buff that doesn't match the hit leaves the field at its neutral value, which is 1 for
  // the boosts but 0 for AccuracyRatio.
  const struct {
    const char* script;
    int32_t level;
    const char *columns, *event;
    void (*hit)(HitMessage&);
    Field field;
    double value;
  } cases[] = {
      {"Fear", 1, "BasePropertyValue='-30'", "Attack", asIs, reduce, 0.7},
      {"Fear", 1, "BasePropertyValue='-130'", "Attack", asIs, reduce, 0},
      {"Shock", 2, "CasterAttackPower='1' BasePropertyValue='100' PropertyValuePerLevel='50'", "TakeDamage", asIs, &HitMessage::addDamage,
       30},
      {"WeaknessExposure", 1, "", "TakeDamage", asIs, boost, 1.2},
      {"HeadButtAttached_Debuff", 1, "HeadButt_Attach='20'", "TakeDamage", asIs, &HitMessage::DamageBoost_Ability, 1.2},
      // A caster handle of 0 doesn't match the attacker.
      {"Inquisitor_Burning", 1, "", "TakeDamage", asIs, boost, 1},
      {"StormCalling_Debuff", 1, "", "TakeDamage", electro, boost, 1.5},
      {"StormCalling_Debuff", 1, "", "TakeDamage", asIs, boost, 1},
      {"Endurance", 1, "Endurance_Courage='50' AutoEndurance='0.2'", "TakeDamage", asIs, reduce, 0.9},
      {"MagicShield", 1, "ReflectShield_Reinforce='10'", "TakeDamage", asIs, reduce, 0.6},
      {"Martyrium_StoneSkin", 2, "", "TakeDamage", asIs, ability, 0.8},
      {"Martyrium_StoneSkin", 12, "", "TakeDamage", asIs, ability, 0},
      {"BeakMask", 1, "BeakMask_Reinforce='10'", "TakeDamage", [](HitMessage& m) { m.SkillAttribute = ESkillAttribute::Poison; }, reduce,
       0.7},
      {"HighGuard_Wall", 1, "", "TakeDamage", melee, &HitMessage::BlockingRatio, 10},
      {"Fury", 5, "", "TakeDamage", asIs, boost, 1.25},
      {"Frenzy", 1, "Frenzy_Reinforce='5'", "Attack", normal, boost, 1.1},
      {"SpecialArrow", 1, "SpecialArrow_BodkinPoint='20'", "Attack", normal, &HitMessage::ReduceDefenseRatio, 0.8},
      {"SwordsmanComboStackBuff", 1, "LifeTime='10' MulLifeTime='50'", "Attack", bash, boost, 14},
      {"SwordsmanComboStackBuff", 1, "", "Attack", bash, boost, 10},
      {"SearchNDestroy", 1, "", "Attack", asIs, boost, 1.5},
      {"IncAtkPowerByDamageType", 30, "IncreaseAttributeType='{Ice, Fire}'", "Attack", fire, boost, 1.15},
      {"IncAtkPowerByDamageType", 30, "IncreaseAttributeType='{Ice}'", "Attack", fire, boost, 1},
      {"ReduceDamageByDamageType", 30, "ResistAttributeType='{Fire, Fusion}'", "TakeDamage", fire, reduce, 0.8},
      {"AttributeCritical", 10, "", "Attack", fire, &HitMessage::CriticalTrueDamageRatio, 0},
      {"MaxHPBoostDamage", 10, "", "Attack", asIs, item, 1.1},
      {"SkillPenetrate", 10, "", "Attack", active, &HitMessage::AccuracyRatio, 10},
      {"SkillPenetrate", 10, "", "Attack", normal, &HitMessage::AccuracyRatio, 0},
      {"CriticalTrueDamageBoost", 1, "BasePropValue='30' BasePropValue2='10'", "Attack_AfterHitCheck", critical, item, 1.3},
      {"CriticalTrueDamageBoost", 1, "BasePropValue='30' BasePropValue2='10'", "Attack_AfterHitCheck", asIs, item, 1.1},
      // Level 1 against level 20, and the other way round.
      {"FieldMapBuff", 1, "Attribute='Fire' AttributeBoostDamage='20' DamageType='Melee'", "Attack", fire, boost, 1.2},
      {"Meta_BrokenArmor", 1, "", "TakeDamage", asIs, reduce, 0.3},
      {"Meta_WillofFight", 1, "", "Attack", asIs, boost, 1},
      {"Meta_Resist_DamageType", 2, "ResistDamageType='{Magic, Melee}' DamageReduceRatioPerLevel='25'", "TakeDamage_AfterCalc",
       [](HitMessage& m) { m.hitType = HitType::MELEE, m.damage = 10; }, &HitMessage::damage, 5},
      {"Meta_CriticalDefense", 1, "", "TakeDamage_AfterHitCheck", critical, boost, 2},
      {"Meta_CriticalDefense", 1, "", "TakeDamage_AfterHitCheck", asIs, boost, 0},
      {"MonsterAddPropertyUnique", 1, "BasePropValue2='40'", "TakeDamage", [](HitMessage& m) { m.SkillObjectName = "lithorex_shot6"; },
       reduce, 0.6},
      {"Shock_JobDungeon", 2, "AddDamage='5' BasePropertyValue='3' PropertyValuePerLevel='2'", "TakeDamage", asIs, &HitMessage::addDamage,
       12},
      {"Fellow_Aspersion_Buff", 1, "", "TakeDamage", asIs, boost, 0.8},
      {"BossCard_Tutu_FieldBoss", 5, "", "TakeDamage_AfterCalc", [](HitMessage& m) { m.damage = 10; }, &HitMessage::damage, 5},
      {"BossCard_Tutu_FieldBoss", 20, "", "TakeDamage_AfterCalc", [](HitMessage& m) { m.damage = 10; }, &HitMessage::damage, 0},
      {"GabijaBuff", 2, "", "Attack_AfterHitCheck", asIs, boost, 1.15},
      {"EventAttributeBoost", 1, "BoostAttribute='Fire' BoostAttributeDamage='30'", "Attack", fire, boost, 1.3},
      {"EventAttributeBoost", 1, "BoostAttribute='Ice' BoostAttributeDamage='30'", "Attack", fire, boost, 1},
      {"CartoonMeat", 1, "", "Attack", asIs, &HitMessage::BoostShockStackValue, 20},
  };
  // Some scripts compare levels, so the gap between the player and the wolf decides their rows.
  wolf.Set("Level", 20);
  for (const auto& c : cases) {
    Only(c.script, c.level, c.columns);
    HitMessage hit;
    c.hit(hit);
    // The player wears the buff in every row, also where the event is an attack that hurts the
    // wolf.
    player.ApplyBuffs(&wolf, c.event, &hit);
    EXPECT_DOUBLE_EQ(hit.*c.field, c.value) << c.script << ' ' << c.columns;
  }
}

TEST_F(BuffsOfSkills, RefuseDebuffs) {
  // A resist of 0 means refused and 100 means untouched. DebuffImmune stops debuffs up to its own
  // rank: 2 against the debuff's 2 refuses it, 1 lets it through. CassisCrista_Will takes 30 off
  // and leaves 70.
  const struct {
    const char *script, *columns;
    double resist;
  } cases[] = {
      {"DebuffImmune", "DebuffRank='2'", 0},
      {"DebuffImmune", "DebuffRank='1'", 100},
      {"DebuffImmune_Jurate", "", 0},
      {"DivineProtect", "DivineProtect_Will='1'", 0},
      {"DivineProtect", "", 100},
      {"BeakMask", "BeakMask_ShutOut='1'", 100},
      {"CassisCrista", "CassisCrista_Will='30'", 70},
      {"CornSalad", "", 70},
  };
  // Some scripts may look at the tag in the row rather than at the message, so the debuff needs a
  // real row.
  fight.Data.Add("<idspace id='Buff' partial='true'><class ClassId='900' ClassName='Dizzy' BuffTag='{Stun}'/></idspace>");
  for (const auto& c : cases) {
    Only(c.script, 1, c.columns);
    AddBuffMessage buff;
    buff.buffName = "Dizzy";
    buff.buffGroup = "CrowdControl";
    buff.crowdControlGroup = "Mind";
    buff.IsDebuff = true;
    buff.deBuffRank = 2;
    player.ApplyBuffs(&wolf, "ReceiveBuff_AfterException", &buff);
    EXPECT_DOUBLE_EQ(buff.applyResist, c.resist) << c.script << c.columns;
  }
}

// Ticks.

TEST_F(BuffsOfSkills, PoisonTakesItsTime) {
  fight.Data.Add(
      "<idspace id='Buff' partial='true'><class ClassId='900' ClassName='Poison' Script='Poison' BuffType='DOT' LifeTime='5' Update='true' "
      "UpdateInterval='1' DOTAttribute='Poison' DOTDamageType='Melee' DOTMulAtkPower='0.5'/></idspace>");
  BuffHelper::AddWithApply(&player, &wolf, "Poison", {.applyType = "Force", .overrideProps = {{"CasterAttackPower", 17}}});
  std::string lost;
  double hp = wolf.HP();
  // A tick comes in the first frame after the interval of 1 has passed, and counting starts again
  // from there without carrying the rest over. Frames of 0.25 therefore give ticks at 1.25, 2.5,
  // 3.75 and 5: four, not five.
  for (int i = 1; i <= 21; ++i) {
    EXPECT_TRUE(wolf.HasBuff("Poison")) << i;
    fight.Frame(0.25);
    if (wolf.HP() != hp) lost += Format("{0}:{1} ", i * 0.25, hp - wolf.HP());
    hp = wolf.HP();
  }
  EXPECT_EQ(lost, "1.25:5 2.5:5 3.75:5 5:5 ");
  // The buff is still there at 5, when the last tick falls due, and goes with the frame that ends
  // at 5.25.
  EXPECT_FALSE(wolf.HasBuff("Poison"));
}

TEST_F(BuffsOfSkills, RegenerationWaitsForTheLastWound) {
  Add(player, "Bleeding");
  Add(player, "BroadHeadBleeding");
  Add(player, "Curse");
  BuffHelper::TryRemove(&player, "Bleeding");
  // BroadHeadBleeding still blocks regeneration. Removing one buff must not switch it back on
  // while another one holds it off.
  EXPECT_EQ(player.GetString("IsRegenerateHP"), "False");
  BuffHelper::TryRemove(&player, "BroadHeadBleeding");
  EXPECT_EQ(player.GetString("IsRegenerateHP"), "True");
  // Curse is the one buff left, and it blocks MP instead of HP.
  EXPECT_EQ(player.GetString("IsRegenerateMP"), "False");
}

TEST_F(BuffsOfSkills, CursedHitsAreDark) {
  Add(player, "Curse");
  HitMessage hit;
  hit.SkillAttribute = ESkillAttribute::Fire;
  hit.hitType = HitType::FIRE | HitType::MELEE;
  player.ApplyBuffs(&wolf, "Attack", &hit);
  // The curse swaps the element in the mask and keeps the other bits, here MELEE.
  EXPECT_EQ(hit.hitType, HitType::DARK | HitType::MELEE);
  EXPECT_EQ(hit.DarkAttributeLevel, 1);
}

TEST_F(BuffsOfSkills, EndWhenTheirTimeHasCome) {
  // They end at the next tick after the event.
  const struct {
    const char *script, *event;
    bool ends;
  } cases[] = {{"Sleep", "TakeDamage_AfterCalc", true},
               {"Sleep", "TakeDamage", false},
               {"Stumble", "TakeDamage", true},
               {"Conviction_ReduceDefense", "TakeDamage_AfterCalc", true},
               {"NextSkillDamageBoost", "Attack", true},
               {"Hiding_UnableToMove", "Attack", true},
               {"ParringSkillCriticalHit", "Attack", false}};
  for (const auto& c : cases) {
    // The name is kept because the buff may be gone by the time of the check.
    const auto name = Only(c.script, 1, "Update='true' UpdateInterval='0.1'")->ClassName();
    fight.Run(0.3);
    HitMessage hit;
    hit.SkillType = ESkillType::ActiveSkillAttack;
    player.ApplyBuffs(&wolf, c.event, &hit);
    // The event only marks the buff, so it takes another tick at an interval of 0.1 before HasBuff
    // can change.
    fight.Run(0.3);
    EXPECT_EQ(player.HasBuff(name), !c.ends) << c.script << c.event;
  }
}

// Answers to hits.

TEST_F(BuffsOfSkills, NobodyAnswersAnAnswer) {
  LogLines log;
  // The wolf's own magic attack hurts the wolf, but only once, though all its hits count as magic.
  wolf.Set("DamageType", "Magic");
  Add(wolf, "PearofAnguish", 1, "CasterAttackPower='5'");
  double hp = wolf.HP();
  HitMessage hit = HitHelper::ScriptHit(10, EDamageType::Magic);
  HitHelper::Hit(&wolf, &player, hit);
  EXPECT_LT(wolf.HP(), hp);
  BuffHelper::TryRemove(&wolf, "PearofAnguish");

  // Each shield is used up by one hit.
  for (FieldObject* fo : {&player, &wolf}) Add(*fo, "DivineProtect", 1, "DivineProtect_Exorcismus='100'");
  hp = wolf.HP();
  hit = HitHelper::ScriptHit(10, EDamageType::Melee);
  hit.IsDOT = false;
  // The hit has to land for certain, or no shield would be touched.
  hit.IsIgnoreDodge = hit.IsIgnoreBlocking = true;
  HitHelper::Hit(&wolf, &player, hit);
  EXPECT_LT(wolf.HP(), hp);
  // HitHelper logs an error when it has to break off a chain of hits, so an empty log shows that
  // the chain ended by itself.
  EXPECT_EQ(log.Take(), "");
}

TEST_F(BuffsOfSkills, BarriersHoldHitsAndTicks) {
  const auto hurt = [&](double damage, bool isTick) {
    const double hp = player.HP();
    if (isTick) {
      DOTMessage tick;
      tick.AttackerHandle = wolf.Handle();
      tick.damage = damage;
      tick.mulAtkPower = 1;
      Scripting::DOTHelper::SendMessage(&wolf, &player, tick);
    } else {
      HitMessage hit = HitHelper::ScriptHit(damage, EDamageType::Melee);
      HitHelper::Hit(&wolf, &player, hit);
    }
    return hp - player.HP();
  };
  // The barrier holds 55% of the maximum HP. Each blow takes 40% of that: two make 80% and are
  // absorbed, the third brings 120% and some of it gets through. Hits and ticks draw on the same
  // store.
  const double durability = player.MaxHP() * 0.55;
  Add(player, "Demolition_Barrier");
  EXPECT_EQ(hurt(durability * 0.4, false), 0);
  EXPECT_EQ(hurt(durability * 0.4, true), 0);
  EXPECT_GT(hurt(durability * 0.4, true), 0);

  // IsDodge without a real dodge doesn't end the calculation early.
  Only("OverWhelming", 1, "");
  HitMessage hit = HitHelper::ScriptHit(1000, EDamageType::Melee);
  hit.IsIgnoreDodge = true;
  hit.DamageReduce_Item = 0;
  wolf.Position({6, 0});
  HitHelper::Hit(&wolf, &player, hit);
  EXPECT_FALSE(hit.IsDodge);
  EXPECT_EQ(hit.damage, 0);
}

TEST_F(BuffsOfSkills, ReleaseWhatTheyStored) {
  Add(player, "MagicShield", 1, "ReflectShield_Condensation='50'");
  // The shield pays for what it absorbs with MP. Starting from the maximum makes that cost
  // visible.
  player.Set("MP", player.Get("MaxMP"));
  const auto released = [&](double damage) {
    HitMessage hit;
    hit.SkillType = ESkillType::ActiveSkillAttack;
    hit.damage = damage;
    player.ApplyBuffs(&wolf, "Attack", &hit);
    // Reading this uses up the store, so the helper is not a harmless look at it.
    return hit.addDamage;
  };
  for (int i = 0; i < 3; ++i) {
    HitMessage hit;
    hit.damage = 100;
    player.ApplyBuffs(&wolf, "TakeDamage_AfterCalc", &hit);
  }
  EXPECT_LT(player.Get("MP"), player.Get("MaxMP"));
  // The first attack gets 120 extra and the second none: a release empties the store at once,
  // however the hits filled it.
  EXPECT_EQ(released(120), 120);
  EXPECT_EQ(released(120), 0);
}

TEST_F(BuffsOfSkills, OneThatEndsItselfHidesNoEvent) {
  Add(player, "InvincibleResurrection_Buff");
  // Comes after the buff that will end itself, so it stands behind it when an event goes through
  // the buffs.
  Add(player, "Assassin_Cruelty_Buff", 5);
  DOTMessage tick;
  // A tick is no hit, so it must not end the invincibility.
  player.ApplyBuffs(&wolf, "Attack", &tick);
  EXPECT_TRUE(player.HasBuff("InvincibleResurrection_Buff"));
  HitMessage hit;
  player.ApplyBuffs(&wolf, "Attack", &hit);
  EXPECT_FALSE(player.HasBuff("InvincibleResurrection_Buff"));
  // The first buff disappeared in the middle of the event, yet the second one still had to receive
  // it.
  EXPECT_DOUBLE_EQ(hit.DamageBoost_Buff, 1.1);
}

TEST_F(BuffsOfSkills, LosePlatesAndGetThemBack) {
  Add(player, "Meta_BrokenArmor", 1, "Update='true' UpdateInterval='0.1'");
  const auto factor = [&] {
    HitMessage hit;
    player.ApplyBuffs(&wolf, "TakeDamage", &hit);
    return hit.DamageReduce_Buff;
  };
  // A hit is reduced first and then costs a plate, so the full set still counts for the first one.
  // From 0.3 the factor climbs by 0.1 per hit until nothing is left to protect the player at 1.0.
  // Calling factor is itself such a hit.
  for (const double expected : {0.3, 0.4, 0.5, 0.6, 0.7, 0.8, 0.9, 1.0}) EXPECT_DOUBLE_EQ(factor(), expected);
  // Each frame of 0.11 is longer than the interval of 0.1 and so gives one tick. The half frame
  // keeps rounding from deciding how many frames run. The time is enough for one plate, which
  // brings the factor from 1.0 back to 0.9.
  fight.Run(11.5 * 0.11, 0.11);
  EXPECT_DOUBLE_EQ(factor(), 0.9);
}

TEST_F(BuffsOfSkills, ShadowsComeAndGo) {
  // The buff spawns its shadows by this class name, so the name needs a row; extending Wolf
  // supplies the other columns.
  fight.Data.Add("<idspace id='Npc' partial='true'><class ClassId='900' ClassName='ShinobiBunshin' Extend='Wolf'/></idspace>");
  const auto places = [&] {
    std::string text;
    // Shadows that have died may still be on the map, so they are filtered out.
    for (const auto fo :
         fight.Map->GetFieldObjects([](FieldObject& each) { return each.ClassName() == "ShinobiBunshin" && each.IsAlive(); }))
      text += Format("{0}/{1} ", fo->GetInt("Horizontal"), fo->GetInt("Vertical"));
    return text;
  };
  player.Set("BunshinNoJutsu_ShadowClone", 2);
  Add(player, "BunshinNoJutsu_Bunshin_Buff");
  Add(player, "BunshinNoJutsu_Buff");
  fight.Run(0.3);
  // Three shadows, each with its own place in the formation. The order in the text is that in
  // which the map returns them.
  EXPECT_EQ(places(), "0/1 1/1 0/2 ");
  BuffHelper::TryRemove(&player, "BunshinNoJutsu_Buff");
  fight.Run(0.3);
  EXPECT_EQ(places(), "");
}

TEST_F(BuffsOfSkills, GuardsReturnToTheirStance) {
  fight.Data.Add("<idspace id='Stance' partial='true'><class ClassId='11' ClassName='Guarded' Extend='Bare'/></idspace>");
  fight.Data.Add(
      "<idspace id='StanceSet' partial='true'><category name='Guards'><class ClassId='12' ClassName='Empty' Stance0='Bare' "
      "Stance1='Guarded'/></category></idspace>");
  WebGameService::Contracts::Models::Persistency::DbJobObject job;
  job.ClassId = 1;
  player.JobInventory()->Load({job}, 0);
  // The category has to be in place before Load, so that the manager finds both stances of the
  // set.
  player.CurrentJob()->Set("StanceCategory", "Guards");
  player.StanceManager()->Load();

  // In the second round the stance has already changed back while the buff is on. Its end must
  // then leave Bare alone and not switch again.
  for (const bool isChanged : {false, true}) {
    EXPECT_EQ(player.CurrentStanceName(), "Bare");
    Add(player, "HighGuard");
    EXPECT_EQ(player.CurrentStanceName(), "Guarded");
    // Like a change of the weapon.
    if (isChanged) player.ChangeStanceByName("Bare");
    BuffHelper::TryRemove(&player, "HighGuard");
    EXPECT_EQ(player.CurrentStanceName(), "Bare");
  }
}

// Steps and stacks.

TEST_F(BuffsOfSkills, GrowStepByStep) {
  const auto buff = Only("UniqueRaid_Madnessbuff", 7,
                         "PropertyName1='MulDodge' BasePropValue1='3' PropertyName2='MulBlocking' BasePropValue2='4' "
                         "Update='true' UpdateInterval='0.1'");
  EXPECT_EQ(buff->Get("MulDodge"), 3);
  std::string last;
  // Each frame gives one step. The count needs 19 steps from 1 to 20, so 25 frames also show that
  // it stops there.
  for (int i = 0; i < 25; ++i) {
    fight.Frame(0.11);
    const auto now = Format("{0}:{1}/{2}", buff->StackCount(), buff->Get("MulDodge"), buff->Get("MulBlocking"));
    if (buff->StackCount() == 19) last = now + ' ';
    if (i == 24) last += now;
  }
  // Up to 19 stacks the values are simply multiplied, 19 * 3 = 57 and 19 * 4 = 76. The last stack
  // jumps to 300 and 100, where multiplying would give 60 and 80.
  EXPECT_EQ(last, "19:57/76 20:300/100");
}

TEST_F(BuffsOfSkills, FullStacksBecomeAnotherBuff) {
  // Adding and removing Dummy leaves its row in the table, so that another script can later give
  // this buff by name.
  Add(player, "Dummy");
  BuffHelper::TryRemove(&player, "Dummy");
  const auto buff =
      Only("SearchStack", 1,
           "Update='true' UpdateInterval='0.1' MaxStackCount='3' RemoveAndAddBuffAtMaxStack='Dummy' RemoveAfterUseSkill='{Smash}'");
  const Str name = buff->ClassName();
  buff->StackCount(2);
  HitMessage hit;
  // Only Smash is listed in RemoveAfterUseSkill. This skill must not end the buff, and neither do
  // 2 of 3 stacks.
  hit.SkillName = "Hit";
  player.ApplyBuffs(&wolf, "Attack_End", &hit);
  fight.Run(0.3);
  EXPECT_TRUE(player.HasBuff(name));
  // The count alone changes nothing at once; the next tick sees the full stack, removes the buff
  // and gives Dummy in its place.
  buff->StackCount(3);
  fight.Run(0.3);
  EXPECT_FALSE(player.HasBuff(name));
  EXPECT_TRUE(player.HasBuff("Dummy"));
}

TEST_F(BuffsOfSkills, EveryThirdAttackGivesABuff) {
  Add(player, "Dummy");
  BuffHelper::TryRemove(&player, "Dummy");
  // The number of attacks, whether the last one hits before or after its end, and which of them has the buff then.
  const struct {
    const char* target;
    int attacks;
    bool isSlow;
    const char* has;
  } cases[] = {{"", 2, false, ""},           {"", 3, false, "player"}, {"", 3, true, "player"},
               {"Target", 3, false, "wolf"}, {"Target", 2, true, ""},  {"Target", 3, true, "wolf"}};
  for (const auto& c : cases) {
    // Starts the count again for each row and takes Dummy off the player. The wolf loses it at the
    // end of the loop.
    Only("BaseAttackBuff", 1, Format("ActiveConditionAttackCount='3' ActiveBuffName='Dummy' ActiveConditionTarget='{0}'", c.target));
    FSMAttackMessage attack;
    attack.SkillType = ESkillType::NormalAttack;
    HitMessage hit;
    hit.SkillType = ESkillType::NormalAttack;
    for (int i = 1; i <= c.attacks; ++i) {
      player.ApplyBuffs(&player, "FSMAttack_StartSkill", &attack);
      if (!c.isSlow) player.ApplyBuffs(&wolf, "Attack", &hit);
      // A slow projectile hits after the skill has ended, so the third attack has to be remembered
      // past this event.
      player.ApplyBuffs(&player, "FSMAttack_EndSkill", &attack);
      if (c.isSlow) player.ApplyBuffs(&wolf, "Attack", &hit);
    }
    // Str on one side makes this a comparison of text; two plain char pointers would be compared
    // by address.
    EXPECT_EQ(player.HasBuff("Dummy") ? "player" : wolf.HasBuff("Dummy") ? "wolf" : "", Str(c.has)) << c.target << c.attacks << c.isSlow;
    BuffHelper::TryRemove(&wolf, "Dummy");
  }
}

// Surroundings.

TEST_F(BuffsOfSkills, AurasLinkAllies) {
  FieldObject& other = fight.Add("Npc", "Wolf", {4, 0});
  // Creates the row of the link, which the aura of the wolf gives to others by name.
  Add(player, "Monster_Range_Link_Accuracy", 1, "Update='true' UpdateInterval='0.1'");
  Add(wolf, "Monster_Range_Accuracy", 1, "Range='5' StatusName='{Accuracy:20}' Update='true' UpdateInterval='0.1'");
  fight.Run(0.6);  // the time of an aura's search within its interval varies
  const auto link = other.FindBuff("Monster_Range_Link_Accuracy");
  ASSERT_TRUE(link);
  // The number comes from the StatusName of the aura, since the row of the link has none.
  EXPECT_EQ(link->Get("MulAccuracy"), 20);
  // An aura serves the others in range, not the one who carries it.
  EXPECT_FALSE(wolf.HasBuff("Monster_Range_Link_Accuracy"));
  other.Position({20, 0});  // from where it soon returns
  bool isLinked = true;
  // Looks after each 0.1 instead of once at the end, because the link would come back as soon as
  // the wolf is in range again.
  for (int frame = 0; frame < 4 && isLinked; ++frame) {
    fight.Run(0.1);
    isLinked = other.HasBuff("Monster_Range_Link_Accuracy");
  }
  EXPECT_FALSE(isLinked);
}

TEST_F(BuffsOfSkills, SpreadDebuffsByChance) {
  Add(player, "Dummy");
  BuffHelper::TryRemove(&player, "Dummy");
  const auto spreads = [&](const char* rate) {
    const auto name =
        Only("Meta_DiffuseDebuff_Player", 1, Format("DiffuseDebuffName='Dummy' Update='true' UpdateInterval='0.1' {0}", rate))->ClassName();
    fight.Run(0.6);
    BuffHelper::TryRemove(&player, name);
    return wolf.HasBuff("Dummy");
  };
  // The rate of 0 has to go first: nothing takes Dummy off the wolf, so after a success this check
  // would fail. The rates of 0 and 100 also keep chance out of the test.
  EXPECT_FALSE(spreads("DebuffRatePerLevel='0'"));
  EXPECT_TRUE(spreads("DebuffRatePerLevel='100'"));
}

TEST_F(BuffsOfSkills, WeakPointsOpenAgain) {
  Add(player, "Dummy");
  Add(player, "Meta_RD_AttributeType", 1,
      "WeakAttributeType='Fire' AccumulateAttributeDamage='1000' AccumulateImmuneTime='0.3' AccumulateDebuffList='{Dummy}' Update='true' "
      "UpdateInterval='0.1'");
  std::string broken;
  for (int i = 1; i <= 8; ++i) {
    // Removed before each hit, so that finding Dummy afterwards points to this very hit.
    BuffHelper::TryRemove(&player, "Dummy");
    HitMessage hit;
    hit.damage = 400;
    hit.SkillAttribute = ESkillAttribute::Fire;
    player.ApplyBuffs(&wolf, "TakeDamage_AfterCalc", &hit);
    if (player.HasBuff("Dummy")) broken += Format("{0} ", i);
    // The fourth hit comes in the pause.
    if (i == 4) fight.Run(0.8);
  }
  // 3 * 400 = 1200 passes the limit of 1000 at the third hit. The fourth falls into the immune
  // time and doesn't count, and the extra 200 are dropped; either of them would bring the second
  // break forward to the sixth hit. Hits 5 to 7 make 1200 again, and the eighth is in the next
  // pause.
  EXPECT_EQ(broken, "3 7 ");
}

TEST_F(BuffsOfSkills, PayPlayersOnly) {
  for (FieldObject* fo : {&player, &wolf}) Add(*fo, "ExtortMoney", 1, "ApplyCount='1' Update='true' UpdateInterval='0.1'");
  const int32_t money = player.GameMoney();
  HitMessage hit;
  for (int i = 0; i < 2; ++i) {
    player.ApplyBuffs(&wolf, "Attack", &hit);
    wolf.ApplyBuffs(&player, "Attack", &hit);
  }
  // The wolf attacks just as often, but nothing of that may reach the player's money.
  EXPECT_EQ(player.GameMoney(), money + 4 * player.Level());
  fight.Run(0.3);
  EXPECT_FALSE(player.HasBuff("ExtortMoney"));
  // Hits that pay nothing don't use up ApplyCount, so the wolf keeps its buff while the player's
  // ends at a tick.
  EXPECT_TRUE(wolf.HasBuff("ExtortMoney"));
}

TEST_F(BuffsOfSkills, EventsTakeTheirMonstersWithThem) {
  const auto wolves = [&] { return fight.Map->GetFieldObjectsCount([](FieldObject& fo) { return fo.ClassName() == "Wolf"; }); };
  const auto name = Only("RankDungeon_Neop_Event", 1, "SpawnNpc='{Wolf, Wolf}' Update='true' UpdateInterval='0.1'")->ClassName();
  fight.Run(0.5);
  // The wolf of the fixture and two spawned ones. Afterwards just the spawned ones may go, though
  // they share its class name.
  EXPECT_EQ(wolves(), 3);
  BuffHelper::TryRemove(&player, name);
  fight.Run(0.5);
  EXPECT_EQ(wolves(), 1);
}

// Healing and MP.

TEST_F(BuffsOfSkills, WeakBlessingsRestoreMPToo) {
  Only("StatueBuff_Bless", 1, "Update='true' UpdateInterval='0.5'");
  // Natural regeneration would hide the small gain from the buff.
  player.Set("IsRegenerateMP", "False");
  player.Set("MP", 5);
  fight.Run(4);
  EXPECT_EQ(player.Get("MP"), 5);
  fight.Run(3.5);
  // The first whole point arrives somewhere between 4 and 7.5, so what a single tick restores must
  // not get lost.
  EXPECT_EQ(player.Get("MP"), 6);
}

TEST_F(BuffsOfSkills, HealingFactorGoesOnAfterFullHealth) {
  // The wolf is the caster, but the heal comes from the columns: 10 * 1 per tick.
  Add(player, "HealingFactor", 1, "Update='true' UpdateInterval='0.5' CasterHealPower='10' MulHealPower='1'", &wolf);
  // Ticks at full health must not end the buff or use it up.
  fight.Run(1.2);
  player.HP(player.MaxHP() - 50);
  player.Set("IsRegenerateHP", "False");
  const double hp = player.HP();
  // Leaves time for one tick at an interval of 0.5. The 50 missing HP give its 10 enough room.
  fight.Run(0.6);
  EXPECT_EQ(player.HP(), hp + 10);
}

TEST_F(BuffsOfSkills, RampageEndsWithoutMP) {
  const auto name = Only("Frenzy", 1, "Rampage='true' Update='true' UpdateInterval='0.1'")->ClassName();
  player.Set("IsRegenerateMP", "False");
  // A little MP outlasts the first tick but not those that follow, and without regeneration it
  // can't recover.
  player.Set("MP", player.Get("MaxMP") * 0.03);
  fight.Run(0.15, 0.05);
  EXPECT_TRUE(player.HasBuff(name));
  fight.Run(0.3, 0.05);
  EXPECT_FALSE(player.HasBuff(name));
  EXPECT_EQ(player.Get("MP"), 0);
}

TEST_F(BuffsOfSkills, OnlyTheSecondSwashBucklingIsWorse) {
  // The columns add 10 to the penalty of the second use, -15 - 10 = -25, and the third is back at
  // -15. Each round removes the buff, so the memory of the last use has to outlive it.
  for (const double defense : {-15, -25, -15}) {
    EXPECT_EQ(Add(player, "SwashBuckling", 1, "SwashBucking_Berserk='10'")->Get("MulDefense"), defense);
    BuffHelper::TryRemove(&player, "SwashBuckling");
  }
}

}  // namespace
