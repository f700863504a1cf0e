/*
 * Checks skill objects that depend on their user: one that hears of an ability, some that heal,
 * and one that puts a buff on the player. A test ability and a test script are defined here, and
 * the fixture loads the rows that tie them to class names. When a skill object is created, the
 * ability sends its numbers to it; the script reads them when the result of its hit comes back and
 * spawns further objects.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "data/IES/IESObject.h"
#include "tests/support/Fight.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FocAbilityInventory.h"
#include "zone/Combat/SkillData.h"
#include "zone/Scripts/Abilities/AbilityBase.h"
#include "zone/Scripts/SkillObject/CommonSkillObject.h"

using namespace ZoneServerLib;
using namespace Tests;

namespace ZoneServerLib::Scripting {

namespace Abilities {
ABILITY(TestSplit) {
  ON(CreateSkillObj)(ActiveSkillPropertyMessage& m) { SendApplyAbilitySendMsgBody(m); }
};
}  // namespace Abilities

namespace SkillObject {

// Hits again for each level of the ability.
SKILL_OBJECT(TestSplitting) {
  // Both read the same ability: the first gives its level and the second its ActivateValue.
  // Without the ability the first counts as 0, so the loop below doesn't run.
  FromAbility splits{this, "Split"}, power{this, "Split", FromAbility::ActivateValue};
  void OnRecv_HitMessageResult(const HitMessageResult& hit) override {
    // A hit that did no damage, such as a dodged one, must not split.
    if (hit.Damage < 1) return;
    // The multiplier is set once and handed to all further hits of this result.
    const auto numbers = OwnNumbers();
    numbers->MulAttackPower = power;
    for (int i = 0; i < splits; ++i)
      Spawn("Single", {.StartPos = Self->Position(), .At = MainTarget(), .CreateIndex = i}, SkillInfo().SkillClassName(), numbers);
  }
};

namespace {

constexpr std::string_view kObjects = R"(<idspace id='SkillObject' partial='true'>
  <class ClassId='201' ClassName='Single' Extend='Hit'/>
  <class ClassId='202' ClassName='Splitting' Extend='Hit' Script='TestSplitting'/>
  <class ClassId='203' ClassName='Heal' Extend='Hit' Script='ActiveHeal' EffectiveRelation='Self'/>
  <class ClassId='204' ClassName='Spring' Extend='Hit' Script='Austeja_GroundHeal' EffectiveRelation='Self' HitCheckCondition='collision'
         AreaShape='circle' AreaMax='3' UpdateInterval='1' LifeTime='3.5'/>
  <class ClassId='205' ClassName='Crusade' Extend='Hit' Script='Crusade' AreaMax='5'/>
</idspace>)";
constexpr std::string_view kAbilities = R"(<idspace id='Ability' partial='true'>
  <class ClassId='201' ClassName='Split' Script='TestSplit' BaseAbilitySkillValue='1' AbilitySkillValuePerLevel='0.25'/>
</idspace>)";
constexpr std::string_view kBuffs = R"(<idspace id='Buff' partial='true'>
  <class ClassId='201' ClassName='Crusade' BuffType='Buff' LifeTime='30'/>
</idspace>)";

struct SkillObjectScripts : testing::Test {
  Fight fight;
  Tables tables{kObjects, kAbilities, kBuffs};
  FieldObject &player = fight.Player, &wolf = fight.Wolf;

  // The flat HealPower varies from test to test, while the multiplier stays at 0.5, so that a test
  // can see which part of the healing is multiplied.
  void Shoot(std::string_view object, FieldObject& target, double healPower = 0) {
    SkillPropertyInfo numbers;
    numbers.MulHealPower = 0.5;
    numbers.HealPower = healPower;
    UseSkillExistTarget(&player, &target, "Hit", object, {.Numbers = &numbers});
  }
  double LostByWolf(std::string_view object) {
    const double before = wolf.HP();
    Shoot(object, wolf);
    fight.Run(1);
    return before - wolf.HP();
  }
};

TEST_F(SkillObjectScripts, HearOfTheAbilitiesOfTheirUser) {
  const double once = LostByWolf("Single");
  EXPECT_GT(once, 0);
  EXPECT_EQ(LostByWolf("Splitting"), once);
  player.AbilityInventory()->UpdateAbility(201, 2);
  // At level 2 two further hits follow the first. Three equal hits would give exactly three times
  // the damage, so the sum must exceed that because the ability also makes the further hits
  // stronger.
  EXPECT_GT(LostByWolf("Splitting"), 3 * once);
}

TEST_F(SkillObjectScripts, Heal) {
  const auto gained = [&](std::string_view object, double power, double seconds) {
    player.HP(50);
    Shoot(object, player, power);
    fight.Run(seconds);
    return player.HP() - 50;
  };
  // The power that comes with the use counts in full: 20 stays 20 despite the multiplier of 0.5.
  EXPECT_EQ(gained("Heal", 20, 0.3), 20);
  player.Set("FixedHealPower", 30);
  // HealPower is derived from FixedHealPower and has to be recalculated after the change.
  player.IES()->RecalcCP("HealPower");
  // The player's own power is multiplied: 30 * 0.5 = 15.
  EXPECT_EQ(gained("Heal", 0, 0.3), 15);
  // The spring heals by a share of MaxHP, 3 percent rounded down, and does so twice in its time.
  EXPECT_EQ(gained("Spring", 0, 4), 2 * std::floor(player.MaxHP() * 0.03));
}

TEST_F(SkillObjectScripts, CrusadesGrowWithTheirEnemies) {
  Shoot("Crusade", wolf);
  const auto buff = player.FindBuff("Crusade");
  ASSERT_TRUE(buff);
  const int32_t level = buff->Level();
  // Marks the buff, so that a later check can tell whether a second use rebuilt it or lost its
  // numbers.
  buff->Set("MulAttackPower", 7);  // by an ability
  fight.Add("Npc", "Wolf", {1, 1});
  Shoot("Crusade", wolf);
  // Compares the pointers: the buff must be raised in place, by one level for the second wolf in
  // the area.
  EXPECT_EQ(player.FindBuff("Crusade"), buff);
  EXPECT_EQ(buff->Level(), level + 1);
  EXPECT_EQ(buff->Get("MulAttackPower"), 7);
}

}  // namespace
}  // namespace SkillObject
}  // namespace ZoneServerLib::Scripting
