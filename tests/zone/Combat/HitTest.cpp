#include <gtest/gtest.h>

#include "data/IES/IESTableManager.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "tests/support/Fight.h"
#include "tests/support/Objects.h"
#include "wire/Packet/Message/Combat.h"
#include "zone/Combat/BattleMsg.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Combat/HitHelper.h"
#include "zone/Contracts/IFieldSkill.h"
#include "zone/Contracts/ISkillData.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/SkillUseInfo.h"

using namespace ZoneServerLib;
using namespace Scripting;
using namespace GameCommon;
using namespace Tests;

namespace {

// A row of the table Skill, at work.
struct FakeSkill : ISkillData {
  IESClass& row;
  explicit FakeSkill(const char* name) : row(*IES::IESTableManager::GetClass("Skill", name)) {}
  int32_t ClassId() const override { return row.ClassId(); }
  Str ClassName() const override { return row.ClassName(); }
  Str Group() const override { return row.Group(); }
  Str SkillClassName() override { return row.ClassName(); }
  ESkillType SkillType() override { return row.GetEnum<ESkillType>("SkillType"); }
  Str SkillTargetRelation() override { return row.GetString("SkillTargetRelation"); }
  Str DamageType() override { return row.GetString("DamageType"); }
  double MulAttackPower() override { return row.Get("BaseMulAttackPower") * 0.01; }
  int32_t SplashCount() override { return row.GetInt("BaseSplashCount"); }
  double MulHateValue() override { return 1; }
};
struct FakeShot : IFieldSkill {
  FakeSkill skill;
  IFieldObject& self;
  FakeShot(const char* name, IFieldObject& fo) : skill(name), self(fo) {}
  Ptr<IFieldObject> Self() override { return &self; }
  Ptr<ISkillData> SkillInfo() override { return &skill; }
  Ref<Contracts::SkillUseInfo> SkillUseInfo() override { return Ref<Contracts::SkillUseInfo>::New(); }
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
  EXPECT_EQ(fight.Wolf.AggroTableComponent()->GetAggro(fight.Player.Handle()), 11);
  Use("Smash", fight.Player, fight.Wolf);
  EXPECT_EQ(fight.Wolf.HP(), 75);
  fight.Player.IES()->AddChild(Object("Buff AddAttackPower=10"));
  Use("Hit", fight.Player, fight.Wolf);
  EXPECT_EQ(fight.Wolf.HP(), 54);
  Use("Bite", fight.Wolf, fight.Player);
  EXPECT_EQ(fight.Player.HP(), 134);
}

}  // namespace
