/*
 * Runs ability scripts on a player who faces a wolf, and compares the outcome with numbers worked
 * out by hand. A few small scripts with their own rows test the shared machinery; the other tests
 * call scripts such as Threat or Guts by name. Learn replaces the ability it gave before, so its
 * numbers never add up, while the first test updates two fixed rows to have both active at once.
 * Events go through ApplyAbilities, which lets the abilities change the message, and the tests
 * then read the message or the properties of the player.
 */
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "tests/zone/Scripts/AbilityScripts.h"
#include "zone/Scripts/Abilities/AbilityBase.h"

using namespace ZoneServerLib;
using namespace Tests;
using namespace GameCommon;

namespace ZoneServerLib::Scripting::Abilities {
namespace {

ABILITY(TestSplash) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    // The amount lands on the owner under the skill's name, as in Smash_AddSkillSplashCount, where
    // several abilities can add to it.
    for (const Str& skill : SkillNames()) SetOwnerSkillProp(skill, "AddSkillSplashCount");
  }
};
ABILITY(TestStacks) {
  // Takes the base type of messages, so that both hits and uses of skills arrive here; the columns
  // of the row then decide what counts.
  ON(Attack)(MessageBase& m) { AddStackBySkills(&m, "Stacks"); }
};
// Outlives the fixture, so a test has to reset it before the stretch of time it measures.
int changes;
ABILITY(TestGrowing) {
  void OnChanged() override {
    // The recalculation asked for here could lead to another OnChanged, and so on without end; the
    // counter shows whether that settles.
    ++changes;
    Recalc(ScriptMsg::recalcStat);
  }
};

// These ids stay below those that Learn gives out, which begin at 301. Splash adds 1 + 2 per
// level, so 3 at level 1 and 5 at level 2. Splash2 inherits these columns but leaves the MP cost
// alone.
constexpr std::string_view kAbilities = R"(<idspace id='Ability' partial='true'>
  <class ClassId='201' ClassName='Splash' Script='TestSplash' SkillName='{Smash, Cry}' ActivateHPCondition='gt:50' ActivationAddBuffName='Awake'
         BaseAddSkillSplashCount='1' AddSkillSplashCountPerLevel='2' BaseMulSkillConsumeMP='-10'/>
  <class ClassId='202' ClassName='Splash2' Extend='Splash' ActivationAddBuffName='' BaseMulSkillConsumeMP='0'/>
</idspace>)";
constexpr std::string_view kBuffs = R"(<idspace id='Buff' partial='true'>
  <class ClassId='201' ClassName='Awake' BuffType='Buff'/>
  <class ClassId='202' ClassName='Stacks' BuffType='Buff' MaxStackCount='5'/>
  <class ClassId='203' ClassName='Stumble' BuffType='Debuff' BuffTag='{Stumble}'/>
  <class ClassId='204' ClassName='Freeze' BuffType='Debuff' BuffTag='{Freeze}'/>
  <class ClassId='205' ClassName='Stun' BuffType='Debuff' BuffTag='{Stun}'/>
</idspace>)";

struct CommonAbilityScripts : AbilityScripts {
  CommonAbilityScripts() {
    fight.Data.Add(kAbilities);
    fight.Data.Add(kBuffs);
  }
};

TEST_F(CommonAbilityScripts, ShareTheNumbersOfSkills) {
  const auto splash = [&] { return player.GetOrDefault("Smash_AddSkillSplashCount"); };
  abilities.UpdateAbility(201, 1);
  abilities.UpdateAbility(202, 2);
  // 3 from Splash at level 1 and 5 from Splash2 at level 2.
  EXPECT_EQ(splash(), 3 + 5);
  EXPECT_EQ(player.Get("Cry_MulSkillConsumeMP"), -10);
  EXPECT_TRUE(player.HasBuff("Awake"));
  // The new share has to replace the old one: 5 + 5, where adding on top would give 3 + 5 + 5 =
  // 13.
  abilities.UpdateAbility(201, 2);
  EXPECT_EQ(splash(), 5 + 5);

  abilities.RemoveAbility(202);
  EXPECT_EQ(splash(), 5);
  // 40% fails the condition gt:50. After Refresh the ability must take back its numbers as well as
  // the buff it gave.
  player.HP(player.MaxHP() * 0.4);
  abilities.Refresh();
  EXPECT_EQ(splash(), 0);
  EXPECT_EQ(player.Get("Cry_MulSkillConsumeMP"), 0);
  EXPECT_FALSE(player.HasBuff("Awake"));
}

TEST_F(CommonAbilityScripts, ThatGrowWithTheirOwnerRestWhileItDoesNot) {
  Learn("TestGrowing", 1, "ActivateStatConditionType='ReinforceByStat' ActivateStatReinforceCondition='{Strength:5}'");
  // With full MP there is nothing left to regenerate that could change the player during the run.
  player.MP(player.MaxMP());
  fight.Run(0.5);
  EXPECT_GT(changes, 0);
  changes = 0;
  fight.Run(1);
  EXPECT_EQ(changes, 0);
}

TEST_F(CommonAbilityScripts, CountStacksBySkill) {
  BuffHelper::AddWithApply(&player, "Stacks", {.applyType = "Force"});
  const auto buff = player.FindBuff("Stacks");
  ASSERT_TRUE(buff);
  // Smash is worth 2 stacks and Hit, which has no number, 1. For the type Attack a later hit of
  // the same use (index 1) and a dodged hit count nothing, whereas Kill ignores the dodge. Use
  // doesn't react to hits.
  const struct {
    const char *type, *skill;
    int32_t index;
    bool isDodged;
    int32_t stacks;
  } cases[] = {
      {"Attack", "Smash", 0, false, 2}, {"Attack", "Smash", 1, false, 0}, {"Attack", "Smash", 0, true, 0}, {"Kill", "Smash", 0, true, 2},
      {"Attack", "Hit", 0, false, 1},   {"Attack", "Cry", 0, false, 0},   {"Attack", "", 0, false, 0},     {"Use", "Smash", 0, false, 0},
  };
  for (const auto& c : cases) {
    // The doubled braces come out of Format as single ones.
    Learn("TestStacks", 1, Format("AddStackSkills='{{Smash:2, Hit}}' AddStackType='{0}' StopAddStackByBuff='Awake'", c.type));
    buff->StackCount(0);
    HitMessage hit;
    hit.SkillName = c.skill;
    hit.HitIndex = c.index;
    hit.IsDodge = c.isDodged;
    player.ApplyAbilities(&wolf, ApplyMsg::Attack, &hit);
    EXPECT_EQ(buff->StackCount(), c.stacks) << c.type << ' ' << c.skill << c.index;
  }
  // The last ability counts uses.
  ActiveSkillPropertyMessage use;
  use.SkillName = "Smash";
  // Three uses at 2 stacks make 6, but the row of the buff allows 5.
  for (int i = 0; i < 3; ++i) player.ApplyAbilities(&player, ApplyMsg::Attack, &use);
  EXPECT_EQ(buff->StackCount(), 5);
  buff->StackCount(0);
  // StopAddStackByBuff names this buff, so the same use now adds nothing.
  BuffHelper::AddWithApply(&player, "Awake", {.applyType = "Force"});
  player.ApplyAbilities(&player, ApplyMsg::Attack, &use);
  EXPECT_EQ(buff->StackCount(), 0);
}

TEST_F(CommonAbilityScripts, ChangeStats) {
  const double power = player.Get("AttackPower");
  abilities.UpdateAbility(IES::IESTableManager::GetClass("Ability", "Training")->ClassId(), 1);
  EXPECT_EQ(power, 15);
  EXPECT_EQ(player.Get("AttackPower"), 17);

  // 10 + 3 * 2 = 16, stored as a negative number because it shortens the time. In the next line
  // the HP condition fails and the property stays 0.
  EXPECT_EQ(Learn("MulSkillCooldownTime", 3, "BaseStatusValue='10' MulStatusValuePerLevel='2'").GetInt("MulSkillCooldownTime"), -16);
  EXPECT_EQ(Learn("MulSkillCooldownTime", 3, "BaseStatusValue='10' ActivateHPCondition='lt:50'").GetInt("MulSkillCooldownTime"), 0);
  Learn("ElementalDropDown", 4, "");
  EXPECT_EQ(player.GetInt("ElementalDropDown"), 4);
  for (const auto& [condition, mp] : {std::pair("gt:50", 11), {"lt:50", 1}}) {
    player.MP(1);
    // Update is called directly, so one interval passes without running the fight: 1 MP becomes 11
    // if the condition holds and stays 1 if not.
    Learn("ElementAbsorption", 9, Format("UpdateInterval='1' ActivateHPCondition='{0}'", condition)).Update(1);
    EXPECT_EQ(player.MP(), mp) << condition;
  }
}

TEST_F(CommonAbilityScripts, ChangeHits) {
  // With 10 + 2 * 5 = 20%, one hate ratio rises to 1.2 and the other falls to 0.8. The rows of
  // Guts fit 6% less damage for each full tenth of HP lost: 0.7 gives 3 steps and 0.82, 0.85 gives
  // one and 0.94, 0.95 none.
  const struct {
    const char* script;
    int32_t level;
    const char* columns;
    const char* event;
    std::string_view buff;  // on the wolf
    double hp;              // the ratio for both
    double HitMessage::*field;
    double value;
  } cases[] = {
      {"MulHateRatio", 2, "BaseStatusValue='10' MulStatusValuePerLevel='5'", "Attack", "", 1, &HitMessage::HateRatio, 1.2},
      {"ReduceHateRatio", 2, "BaseStatusValue='10' MulStatusValuePerLevel='5'", "Attack", "", 1, &HitMessage::ReduceHateRatio, 0.8},
      {"Threat", 1, "", "Attack", "", 1, &HitMessage::HateRatio, 1.6},
      {"FreezeShock", 2, "", "Attack", "Freeze", 1, &HitMessage::DamageBoost_Ability, 1.2},
      {"FreezeShock", 2, "", "Attack", "Stumble", 1, &HitMessage::DamageBoost_Ability, 1},
      {"Guts", 1, "", "TakeDamage", "", 0.7, &HitMessage::DamageReduce_Ability, 0.82},
      {"Guts", 1, "", "TakeDamage", "", 0.8, &HitMessage::DamageReduce_Ability, 0.88},
      {"Guts", 1, "", "TakeDamage", "", 0.85, &HitMessage::DamageReduce_Ability, 0.94},
      {"Guts", 1, "", "TakeDamage", "", 0.95, &HitMessage::DamageReduce_Ability, 1},
      {"Guardian", 2, "", "TakeDamage", "", 1, &HitMessage::DamageReduce_Ability, 0.9},
  };
  for (const auto& c : cases) {
    Learn(c.script, c.level, c.columns);
    // HP carries over from row to row, so it is set even where the ratio is 1.
    player.HP(player.MaxHP() * c.hp);
    if (!c.buff.empty()) BuffHelper::AddWithApply(&wolf, c.buff, {.applyType = "Force"});
    HitMessage hit;
    hit.hitType = HitType::ELECTRO;
    hit.damageType = EDamageType::Shoot;
    player.ApplyAbilities(&wolf, c.event, &hit);
    EXPECT_DOUBLE_EQ(hit.*c.field, c.value) << c.script << c.hp;
    // Otherwise Freeze would still be there in the row that expects no bonus with Stumble.
    BuffHelper::TryRemove(&wolf, c.buff);
  }

  // Only a weak target that has stumbled and is no boss dies at once.
  Learn("Fatality", 5, "");
  const auto kills = [&] {
    HitMessage hit;
    player.ApplyAbilities(&wolf, ApplyMsg::Attack, &hit);
    return hit.Death;
  };
  // Each check below differs from the successful one in a single point: no Stumble, 11% instead of
  // 10% of HP, or the grade of a boss.
  wolf.HP(wolf.MaxHP() * 0.1);
  EXPECT_FALSE(kills());
  BuffHelper::AddWithApply(&wolf, "Stumble", {.applyType = "Force"});
  EXPECT_TRUE(kills());
  wolf.HP(wolf.MaxHP() * 0.11);
  EXPECT_FALSE(kills());
  wolf.HP(1);
  wolf.Set("MonsterGrade", "StageBoss");
  EXPECT_FALSE(kills());
}

TEST_F(CommonAbilityScripts, ChangeBuffs) {
  Learn("Restrain", 2, "");
  HitMessage hit;
  hit.buffName = "Stun";
  hit.buffRate = 98;
  player.ApplyAbilities(&wolf, ApplyMsg::Attack, &hit);
  // The ability changes only the rate in the message. Nothing here carries the message out, so the
  // wolf isn't stunned yet.
  EXPECT_EQ(hit.buffRate, 100);
  EXPECT_FALSE(wolf.HasBuff("Stun"));
  Learn("Restrain", 25, "");
  hit.buffName = "";
  player.ApplyAbilities(&wolf, ApplyMsg::Attack, &hit);
  EXPECT_TRUE(wolf.HasBuff("Stun"));

  // It resists stuns on the owner, not those that the owner gives.
  Learn("StunResistance", 1, "");
  for (const auto& [event, name, resist] : {std::tuple{ApplyMsg::ReceiveBuff_AfterException, "Stun", 70.0},
                                            {ApplyMsg::ReceiveBuff_AfterException, "Freeze", 100.0},
                                            {ApplyMsg::AddBuff_AfterException, "Stun", 100.0}}) {
    AddBuffMessage buff;
    buff.buffName = name;
    buff.applyResist = 100;
    player.ApplyAbilities(&wolf, event, &buff);
    EXPECT_EQ(buff.applyResist, resist) << event << name;
  }
}

}  // namespace
}  // namespace ZoneServerLib::Scripting::Abilities
