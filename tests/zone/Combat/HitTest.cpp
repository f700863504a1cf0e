#include <gtest/gtest.h>

#include "data/IES/IESTableManager.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "tests/support/Fight.h"
#include "tests/support/Objects.h"
#include "wire/Packet/Message/Combat.h"
#include "zone/Combat/BattleMsg.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Combat/HitHelper.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/SkillUseInfo.h"

using namespace ZoneServerLib;
using namespace Scripting;
using namespace GameCommon;
using namespace Tests;

namespace {

// A use of a skill, with its row's numbers, by whoever is the skill object too.
struct FakeShot : FocFieldSkill {
  FieldObject& self;
  FakeShot(const char* skill, FieldObject& user) : self(user) {
    const IESClass& row = *IES::IESTableManager::GetClass("Skill", skill);
    const auto numbers = Ref<SkillPropertyInfo>::New();
    numbers->MulAttackPower = row.Get("BaseMulAttackPower") * 0.01;
    numbers->MulHateValue = 1.0;
    numbers->SplashCount = row.GetInt("BaseSplashCount");
    Init(&user, SkillData(row, numbers), Ref<Contracts::SkillUseInfo>::New());
  }
  Ptr<FieldObject> Self() override { return &self; }
};

void Use(const char* skill, FieldObject& user, FieldObject& target) {
  FakeShot shot(skill, user);
  HitHelper::Hit(&user, &target, *HitHelper::CreateCommonSkillMessage(user, shot, target));
}

TEST(Hit, FirstFight) {
  Fight fight;
  fight.Player.IES()->AddChild(Object("Ability MulAttackPower=10"));
  Use("Hit", fight.Player, fight.Wolf);
  EXPECT_EQ(fight.Wolf.HP(), 90);
  EXPECT_EQ(fight.Wolf.AggroTable()->GetAggro(fight.Player.Handle()), 11);
  Use("Smash", fight.Player, fight.Wolf);
  EXPECT_EQ(fight.Wolf.HP(), 75);
  fight.Player.IES()->AddChild(Object("Buff AddAttackPower=10"));
  Use("Hit", fight.Player, fight.Wolf);
  EXPECT_EQ(fight.Wolf.HP(), 54);
  Use("Bite", fight.Wolf, fight.Player);
  EXPECT_EQ(fight.Player.HP(), 134);
}

// 100 points of damage that no defence lessens.
HitMessage Plain(ESkillType type = ESkillType::NormalAttack) {
  HitMessage msg;
  msg.damage = 100;
  msg.IgnoreDefense = true;
  msg.SkillType = type;
  msg.mulAtkPower = msg.installSkillBoostDamage = msg.BoostDamageNormalAttack = msg.BoostDamageActiveSkill = 1;
  return msg;
}

TEST(Hit, Damage) {
  Fight fight;
  const Tables events{
      "<idspace id='SkillObjectEvent'><category name='Flurry'><class ClassId='7' ClassName='a' EventType='HitFont'/>"
      "<class ClassId='8' ClassName='b' EventType='HitFont'/><class ClassId='9' ClassName='c' EventType='HitFont'/>"
      "</category></idspace>"};
  const struct {
    const char* name;
    void (*set)(HitMessage&);
    double damage;
    const char* defender = "";  // one of its properties
    double value = 0;
  } cases[] = {
      {"plain", [](HitMessage&) {}, 100},
      {"against a race", [](HitMessage& m) { m.DefenderRace = ERace::Mutant, m.BoostDamageMutantRace = 50, m.BoostDamageDemonRace = 9; },
       150},
      {"boosts add up",
       [](HitMessage& m) {
         m.DefenderGrade = EMonGrade::FieldBoss, m.IsDefenderFellow = true;
         m.BoostDamageBossMonster = 50, m.BoostDamageHuman = 100, m.BoostDamageEliteMonster = 9;
       },
       250},
      {"reductions multiply",
       [](HitMessage& m) { m.AttackerRace = ERace::Beast, m.hitType = HitType::MELEE | HitType::MAGIC, m.DamageReduce_Item = 0.5; }, 25,
       "ReduceDamageMeleeType", 50},
      {"weak element", [](HitMessage& m) { m.hitType = HitType::HOLY, m.HolyAttributeLevel = 1, m.AddBoostDamageAttribute = 20; }, 170,
       "DefenderAttribute", static_cast<double>(EdefenderAttribute::Dark)},
      {"strong element", [](HitMessage& m) { m.hitType = HitType::HOLY, m.HolyAttributeLevel = 1; }, 100, "DefenderAttribute",
       static_cast<double>(EdefenderAttribute::Holy)},
      {"critical", [](HitMessage& m) { m.IsCritical = true, m.CriticalTrueDamage = 30, m.SkillObjectEventClassId = 8; }, 190},
      {"no less than a point for each number", [](HitMessage& m) { m.damage = 0.5, m.SkillObjectEventClassId = 8; }, 3},
      {"true damage", [](HitMessage& m) { m.TrueDamage = 7; }, 7},
      {"counted hits", [](HitMessage& m) { m.HPCount = 5; }, 1},
      {"a debuff deals none", [](HitMessage& m) { m.SkillType = ESkillType::ActiveSkillDebuff, m.BoostDamageHuman = 50; }, 0},
      {"nothing set", [](HitMessage& m) { m.mulAtkPower = 0; }, 0},
  };
  fight.Wolf.Set("FixedMaxHP", 1e6);
  fight.Wolf.HP(1e6);
  for (const auto& c : cases) {
    HitMessage msg = Plain();
    c.set(msg);
    const Str element = c.defender == std::string_view("DefenderAttribute") ? EnumName(static_cast<EdefenderAttribute>(c.value)) : Str();
    if (*c.defender) fight.Wolf.Set(c.defender, element.IsNull() ? IES::IESProperty(c.value) : IES::IESProperty(element));
    EXPECT_TRUE(BattleMsg::Presequence_Common(&fight.Player, &fight.Wolf, msg));
    EXPECT_DOUBLE_EQ(msg.damage, c.damage) << c.name;
    if (*c.defender) fight.Wolf.Set(c.defender, 0);
  }
  HitMessage msg = Plain();
  msg.addDamage = 20;
  fight.Player.IES()->AddChild(Object("ItemOption ReduceTrueDamage=500"));
  BattleMsg::Presequence_Common(&fight.Wolf, &fight.Player, msg);
  EXPECT_EQ(msg.damage, 1);
  msg.IsInvulnerable = true;
  EXPECT_FALSE(BattleMsg::Presequence_Common(&fight.Player, &fight.Wolf, msg));
}

TEST(Hit, Hate) {
  Fight fight;
  HitMessage taunt = Plain(ESkillType::ActiveTaunt);
  taunt.mulHateValue = 10;
  BattleMsg::Presequence_Common(&fight.Player, &fight.Wolf, taunt);
  EXPECT_EQ(taunt.damage, 0);
  EXPECT_EQ(taunt.hateValue, 150);  // from 15 points of attack and 15 of defence
  EXPECT_TRUE(HitMaskUtil::HasFlag(taunt.hitType, HitType::TAUNT));

  HitMessage hit = Plain();
  hit.damage = 10;
  hit.HateRatio = 3;
  hit.ReduceHateRatio = 0.5;
  hit.ExtraDamages = {2};
  BattleMsg::Presequence_Common(&fight.Player, &fight.Wolf, hit);
  EXPECT_EQ(hit.hateValue, 18);
}

TEST(Hit, WhoCantDieKeepsOneHP) {
  Fight fight;
  fight.Wolf.Set("NoDieMode", true);
  const struct {
    double hp;
    size_t extras;
    double damage;
    Seq<int32_t> left;
  } cases[] = {{50, 2, 47, {1, 1}}, {2, 3, 0, {1, 0, 0}}, {1, 1, 0, {0}}};
  for (const auto& c : cases) {
    fight.Wolf.HP(c.hp);
    HitMessage msg = Plain();
    for (size_t i = 0; i < c.extras; ++i) msg.ExtraDamages.Add(9);
    HitHelper::Hit(&fight.Player, &fight.Wolf, msg);
    EXPECT_EQ(msg.damage, c.damage);
    EXPECT_EQ(msg.ExtraDamages, c.left);
    EXPECT_TRUE(msg.IsTargetKill);
    EXPECT_EQ(fight.Wolf.HP(), 1);
  }
}

// Every roll is at the same part of its range, so a chance above that succeeds.
TEST(Hit, Checks) {
  Fight fight(0.4);
  const auto outcome = [&](void (*set)(HitMessage&)) {
    HitMessage msg = Plain();
    set(msg);
    msg.IsDodge = BattleMsg::CheckDodge(fight.Player, fight.Wolf, msg);
    msg.IsBlocking = BattleMsg::CheckBlocking(fight.Player, fight.Wolf, msg);
    msg.IsCritical = BattleMsg::CheckCriticalHit(fight.Wolf, msg);
    return msg;
  };
  EXPECT_TRUE(outcome([](HitMessage& m) { m.Dodge = 165; }).IsDodge);  // exceeds the usual 110 of level 1 by half
  EXPECT_FALSE(outcome([](HitMessage& m) { m.Dodge = 150; }).IsDodge);
  EXPECT_TRUE(outcome([](HitMessage& m) { m.Dodge = 110, m.DodgeRatio = 50; }).IsDodge);
  EXPECT_FALSE(outcome([](HitMessage& m) { m.Dodge = 999, m.IsIgnoreDodge = true; }).IsDodge);

  const HitMessage accurate = outcome([](HitMessage& m) { m.Dodge = m.Accuracy = m.Blocking = 999; });
  EXPECT_FALSE(accurate.IsDodge);
  EXPECT_TRUE(accurate.IsAccuracy && accurate.IsBlocking);
  const HitMessage piercing = outcome([](HitMessage& m) { m.Blocking = m.BlockingIgnore = 999, m.CriticalHit = 60; });
  EXPECT_FALSE(piercing.IsBlocking);
  EXPECT_TRUE(piercing.IsBlockingIgnore && piercing.IsCritical);
  EXPECT_FALSE(outcome([](HitMessage& m) { m.CriticalHit = 45; }).IsCritical);  // the wolf resists 10
  EXPECT_FALSE(outcome([](HitMessage& m) { m.CriticalHit = 100, m.IsDodge = true; }).IsCritical);
}

TEST(Hit, WhatItTakesToBeHit) {
  Fight fight;
  const auto hit = [&](void (*set)(HitMessage&)) {
    HitMessage msg = Plain();
    msg.damage = 10;
    set(msg);
    HitHelper::Hit(&fight.Player, &fight.Wolf, msg);
    const double lost = 100 - fight.Wolf.HP();
    fight.Wolf.HP(100);
    return lost;
  };
  EXPECT_EQ(hit([](HitMessage&) {}), 10);
  EXPECT_EQ(hit([](HitMessage& m) { m.SkillType = ESkillType::ActiveBuff; }), 0);
  EXPECT_EQ(hit([](HitMessage& m) { m.NoDamage = true; }), 0);
  EXPECT_EQ(hit([](HitMessage& m) { m.IsDodge = true; }), 0);
  fight.Wolf.AddTag(EFOTag::Resource);
  EXPECT_EQ(hit([](HitMessage&) {}), 0);
}

// "Condition" is a skill that hits harder if the target has the tag.
TEST(Hit, BoostsAgainstTags) {
  Fight fight;
  const Tables skills{
      "<idspace id='Skill'><class ClassId='101' ClassName='Condition' BoostByCharTag='{Undead,Big}' "
      "BoostValue='{AddDamageRatio:50,AddCriticalTrueDamage:7}'/>"
      "<class ClassId='102' ClassName='Short' BoostByCharTag='{Undead,Big}' BoostValue='{AddDamageRatio:50}'/></idspace>"};
  const auto boosted = [&](const char* skill) {
    HitMessage msg = Plain();
    msg.SkillName = skill;
    BattleMsg::GetDamageBoostByBuffTag(fight.Player, fight.Wolf, msg);
    return msg;
  };
  EXPECT_FALSE(boosted("Condition").BoostConditionActive);
  fight.Wolf.AddTag("Big");
  EXPECT_EQ(boosted("Condition").CriticalTrueDamage, 7);
  EXPECT_FALSE(boosted("Short").BoostConditionActive);
  fight.Wolf.AddTag("Undead");
  EXPECT_EQ(boosted("Condition").DamageBoost_Condition, 1.5);
}

// At level 1 the wolf resists 15: it burns at a quarter of that, next time at all of it.
TEST(Hit, ElementsStackUpToAilments) {
  Fight fight;
  const auto stack = [&] { FieldBattleMessage::DebuffStack(&fight.Player, &fight.Wolf, 10, ESkillAttribute::Fire); };
  stack();
  EXPECT_DOUBLE_EQ(fight.Wolf.Get("BurningStack"), 1.25);
  stack();
  fight.Run(6.5);
  stack();  // six seconds have taken 10% of the resistance
  EXPECT_DOUBLE_EQ(fight.Wolf.Get("BurningStack"), 2.25);
  stack();
  stack();
  EXPECT_EQ(fight.Wolf.Get("BurningStack"), 0);
  EXPECT_EQ(fight.Wolf.Get("BurningResistLevel"), 1);
  BuffHelper::TryRemove(&fight.Wolf, "Burning");
  stack();
  EXPECT_DOUBLE_EQ(fight.Wolf.Get("BurningStack"), 5);
}

// Every roll is 50: a chance of at least that succeeds.
TEST(Hit, BringsBuffs) {
  Fight fight;
  const Tables tables{
      "<idspace id='Buff'><class ClassId='201' ClassName='Stun' BuffType='Debuff' BuffRank='1' LifeTime='9' BuffTag='{Helpless}'/>"
      "<class ClassId='202' ClassName='Slow' Extend='Stun' BuffGroup='Slow'/><class ClassId='203' ClassName='Stumble' Extend='Stun'/>"
      "<class ClassId='204' ClassName='Fear' Extend='Stun'/></idspace>",
      "<idspace id='Skill'><class ClassId='201' ClassName='Scare' BuffOverrideProps='{LifeTime:3}' "
      "AddBuffByBuffTag_Enemy='{Helpless:Slow}' "
      "BoostByBuffTag='{Self:Helpless,Enemy:Helpless}' BoostValue='{AddCriticalRate:1,AddDamageRatio:50}'/></idspace>"};
  FieldObject &player = fight.Player, &wolf = fight.Wolf;
  fight.Wolf.Set("FixedMaxHP", 1000);
  wolf.HP(1000);
  HitMessage msg = Plain();
  msg.StunAttack = 49;
  msg.KbMsg = Ref<KnockbackMessage_Direction>::New();
  msg.IsBlocking = true;
  HitHelper::Hit(&player, &wolf, msg);
  EXPECT_FALSE(wolf.HasDebuff() || msg.KbMsg);

  msg = Plain();
  msg.StunAttack = 50;
  HitHelper::Hit(&player, &wolf, msg);
  EXPECT_TRUE(wolf.HasBuff("Stun"));

  msg = Plain();
  msg.SkillName = "Scare";
  msg.buffName = "Fear";
  msg.buffType = "Force";
  msg.buffRate = 100;
  msg.buffActivate = true;
  HitHelper::Hit(&player, &wolf, msg);
  ASSERT_TRUE(wolf.HasBuff("Fear") && wolf.HasBuff("Slow"));
  EXPECT_EQ(wolf.FindBuff("Fear")->LifeTime(), 3);
  EXPECT_EQ(msg.AddCriticalRate, 0);
  EXPECT_EQ(msg.DamageBoost_Condition, 1.5);
  EXPECT_EQ(msg.damage, 150);

  player.IES()->AddChild(Object("ItemOption PerfectlyDodge=50"));
  msg = Plain();
  msg.IsDodge = true;
  HitHelper::Hit(&wolf, &player, msg);
  EXPECT_TRUE(wolf.HasBuff("Stumble"));
}

}  // namespace
