/*
 * Checks the formulas behind the stats of characters, skills, items and companions, and the graphs
 * that say which stats to work out again after a change. Objects are built from short texts,
 * joined as owner and child, and given their formulas; reading a stat then runs its formula. The
 * first tests compare single results, later ones compare the graphs with what the formulas really
 * read, and the last one follows changes through an object with its graphs installed. Tables must
 * be set up before the formulas that look things up in them are read, so they are made first in
 * the tests that need them.
 */
#include <gtest/gtest.h>

#include <set>

#include "data/IES/IESException.h"
#include "tests/support/Objects.h"
#include "tests/support/Tables.h"
#include "zone/Combat/DependencyGraphs.h"
#include "zone/Combat/FieldCharCp.h"
#include "zone/Combat/ItemCp.h"
#include "zone/Combat/SkillCP.h"

using namespace ZoneServerLib;
using namespace Scripting;
using namespace Kv7::CP;
using Tests::Object;
using Tests::Tables;

namespace {

// One row of a formula test. Objects are written as a type, an optional name after a colon, and
// then their properties. In Formulas the stat is read from the owner with all children attached;
// in Skills it is read from the first child, which is the skill.
struct Case {
  const char* owner;
  std::vector<const char*> children;
  const char* stat;
  double value;
};

// Each formula gets only its own inputs.
TEST(Stats, Formulas) {
  // Some levels have two rows on purpose. For StatBonus the first one counts: the expected 122
  // comes from 100 and not from 900. The 99 belongs to level 3 and must stay out of the case for
  // level 2. In Exp, reaching a threshold exactly is enough, so 100 gives level 2.
  const Tables tables{
      "<idspace id='StatBonus'><category name='Fighter'>"
      "<class ClassId='1' ClassName='a' CharLevel='1' Strength='100'/><class ClassId='2' ClassName='b' CharLevel='1' Strength='900'/>"
      "</category></idspace>",
      "<idspace id='MonsterLevelStatBoost'><category name='MonsterStatBoost'>"
      "<class ClassId='1' ClassName='a' CharLevel='2' AttackPower='2'/><class ClassId='2' ClassName='b' CharLevel='2' AttackPower='3'/>"
      "<class ClassId='3' ClassName='c' CharLevel='3' AttackPower='99'/></category></idspace>",
      "<idspace id='Exp'><class ClassId='1' ClassName='a' CharExp='100'/><class ClassId='2' ClassName='b' CharExp='300'/><class "
      "ClassId='3' ClassName='c' CharExp='900'/></idspace>"};
  // Rounding and limits differ by stat. A strength of 10.01 becomes 11, and a blocking ratio of
  // 12.341 becomes 12.35, while 73.456 is held at 50. An attack of 15 raised by 10 percent plus 10
  // is 26.5 and gives 27. A monster's attack speed is 1000 divided by its times: 800 and 1200 give
  // 0.5, 100 would give 10 but stops at 4, and a fixed 0 gives 0 instead of a division by zero.
  // Boosts of 20 and 50 percent from different children multiply to 1.8. MaxHP does not fall below
  // 1, even when a buff takes all 900.
  const Case cases[] = {
      {"PC:Warrior Exp=100 ExpType=CharExp", {}, "Level", 2},

      // The character's own modifiers count twice, and the factor's rounding error is rounded up.
      {"PC:Warrior Level=0 JobCategory=Fighter MulStrength=10", {}, "Strength", 122},
      {"PC:Warrior Level=9 JobCategory=Fighter", {"Item Strength=10.01"}, "Strength", 11},
      {"PC:Warrior Level=1 JobCategory=Fighter JobMulStrength=-100", {"Ability AddStrength=50", "Buff AddStrength=7"}, "Strength", 7},
      {"PC:Warrior Level=9 AddStrength=-5", {}, "Strength", 0},

      {"PC:Warrior Level=1 Strength=10", {"Ability MulAttackPower=10", "Buff AddAttackPower=10"}, "AttackPower", 27},
      {"PC:Scout Level=1 Strength=10 Dexterity=90", {"Item AttackPower=5"}, "AttackPower", 20},
      {"PC:Bard Level=1 Strength=10", {}, "AttackPower", 13},
      {"Npc BaseAttackPower=0 Level=1 AttackPowerFix=2", {}, "AttackPower", 100},
      {"Npc BaseAttackPower=0 Level=2 AttackPowerFix=1", {}, "AttackPower", 450},
      {"Npc:breakingwheel BaseAttackPower=0 OwnerAttackPower=30", {}, "AttackPower", 30},
      {"Npc FixedDefense=500", {"Buff AddDefense=20"}, "Defense", 520},
      {"PC:Mage Level=1 Willpower=10", {"Buff AddHealPower=3"}, "HealPower", 3},
      {"PC:Cleric Level=1 Willpower=10", {"Item AttackPower=4 HealPower=1"}, "HealPower", 110},
      {"PC:Warrior Level=1", {"Item Accuracy=10 BaseMulAccuracy=50"}, "Accuracy", 180},
      {"Npc Level=1 AccuracyFix=2", {}, "Accuracy", 220},
      {"Npc Level=1 BaseAccuracy=7", {}, "Accuracy", 7},
      {"Npc Level=1 Accuracy=110", {}, "AccuracyRate", 0},
      {"Npc Level=1 Accuracy=330", {}, "AccuracyRate", 0.95},
      {"Npc FixedBlockingDamageRatio=73.456", {}, "BlockingDamageRatio", 50},
      {"Npc FixedBlockingDamageRatio=12.341", {}, "BlockingDamageRatio", 12.35},
      {"PC:Warrior", {"Item BaseMulCriticalHit=10"}, "CriticalHit", 11},
      {"Npc FixedCriticalHit=80", {"Buff CriticalHit0=1"}, "CriticalHit", 0},
      {"Npc BaseCriticalHit=0", {}, "CriticalHit", 10},
      {"PC:Warrior Level=1", {}, "CriticalTrueDamage", 53},

      {"PC:Warrior Level=1 BaseMaxHP=100", {}, "MaxHP", 140},
      {"Npc BaseMaxHP=900 HPCount=5", {"Buff AddMaxHP=50"}, "MaxHP", 5},
      {"Npc BaseMaxHP=900", {"Buff AddMaxHP=-900"}, "MaxHP", 1},
      {"PC:Warrior BaseMaxMP=100", {"Item MaxMP=20"}, "MaxMP", 120},
      {"PC:Warrior MPType=Fury BaseRegenSP=5", {"Buff AddRegenSP=2"}, "RegenSP", 2},
      {"PC:Warrior MPType=DivinePower BaseRegenSP=5 BoostRegenSP=1.5", {}, "RegenSP", 8},
      {"PC:Warrior", {"ItemOption BoostRegenSP=50"}, "BoostRegenSP", 1.5},
      {"PC:Warrior OverrideMoveSpeed=27 FixedMoveSpeed=1", {}, "MoveSpeed", 27},
      {"PC:Warrior OverrideMoveSpeed=0 JobMoveSpeed=5000", {"Item MoveSpeed=10"}, "MoveSpeed", 5.5},
      {"Npc BaseMoveSpeed=25000", {}, "MoveSpeed", 20},
      {"PC:Warrior JobAttackSpeed=1000 Agility=100", {}, "AttackSpeed", 1.3},
      {"Npc BaseAttackSpeed=800 BaseAttackCoolDown=1200", {}, "AttackSpeed", 0.5},
      {"Npc BaseAttackSpeed=100", {}, "AttackSpeed", 4},
      {"Npc FixedAttackSpeed=500", {}, "AttackSpeed", 2},
      {"Npc FixedAttackSpeed=0", {}, "AttackSpeed", 0},
      {"Npc BaseMaxTargetRange=3", {"Buff AddMaxTargetRange=9"}, "MaxTargetRange", 3},
      // 15 + 15 for attack and defence, 110 for two ratings, 121 for the two that a stat raises.
      {"PC:Warrior Level=1 Strength=10 Agility=10 Constitution=10", {"Buff AddDefense=9"}, "OverAllPoint", 492},

      {"Npc Level=10 MonsterGrade=Elite", {}, "BurningResist", 180},
      {"Npc Level=10 MonsterGrade=Elite NpcType=Fellow", {}, "BurningResist", 60},
      {"Npc Level=10 MonsterGrade=Common MaxHPFix=2", {}, "BurningResist", 120},
      {"PC:Warrior Level=10", {"Item BurningResist=3", "Buff MulBurningResist=100"}, "BurningResist", 126},
      {"PC:Warrior", {"ItemOption BoostBurningStack=2", "Buff BoostBurningStack=9"}, "BoostBurningStack", 2},
      {"PC:Warrior", {"Item AddBoostDamageBossMonster=3.333 MulBoostDamageBossMonster=50"}, "BoostDamageBossMonster", 3.34},
      {"PC:Warrior", {"Ability ReduceDamageMagicType=5"}, "ReduceDamageFireAttribute", 5},
      {"PC:Warrior", {"Ability ReduceDamageMagicType=5"}, "ReduceDamagePoisonAttribute", 0},
      {"PC:Warrior", {"Ability MulSplashAtkPower=12.2"}, "MulSplashAtkPower", 13},

      {"PC:Warrior MulExpBoost=0", {"Item MulExpBoost=20", "Buff MulExpBoost=50"}, "ExpBoost", 1.8},
      {"PC:Warrior MulExpBoost=-300", {}, "ExpBoost", 0},
      {"PC:Warrior MulFellowExpBoost=10", {}, "FellowExpBoost", 1.21},
      {"PC:Warrior MulBoostInstallSkillDuration=50", {}, "BoostInstallSkillDuration", 1.5},
      {"PC:Warrior", {"Ability AddInstallSkillDamage=1"}, "BoostInstallSkillDamage", 2},
      {"PC:Warrior", {"Ability MulSkillCastingDuration=10"}, "MulSkillCastingDuration", 0},
      {"PC:Warrior", {"ItemOption MulSkillCooldownTime=10", "Ability MulSkillCooldownTime=5"}, "MulSkillCooldownTime", -5},
  };
  for (const Case& c : cases) {
    const auto ies = Object(c.owner);
    for (const char* child : c.children) ies->AddChild(Object(child));
    // Only the stat under test gets a formula. The other stats it reads, such as Level or
    // Strength, are the plain numbers from the owner's text, so a mistake in one formula cannot
    // spoil the case of another.
    ies->AddCP(Sym(c.stat), FieldCharCp::Find(c.stat));
    // Products such as 1.1 * 1.1 are not exactly 1.21 in binary, so a tiny difference is allowed.
    EXPECT_NEAR(ies->Get(c.stat), c.value, 1e-12) << c.owner << " " << c.stat;
  }
}

// The owner comes first.
TEST(Stats, Skills) {
  // A property that starts with the skill's name counts for that skill in addition to the general
  // one: 1 and 2 give an area of 3. MP and splash counts are cut down, so 5.5 becomes 5 and 2.9
  // becomes 2. A skill with a base splash count of 0 stays at 0 whatever the owner adds, and a
  // cost driven far below zero ends at -1.
  const Case cases[] = {
      {"PC AddSkillCooldownTime=-2 MulSkillCooldownTime=-10 Slash_MulSkillCooldownTime=50",
       {"Skill:Slash BaseCooldownTime=10.7"},
       "CooldownTime",
       10.5},
      {"PC ConsumeMPRatio=0.55", {"Skill BaseConsumeMP=10"}, "ConsumeMP", 5},
      {"PC AddSkillConsumeMP=-99", {"Skill BaseConsumeMP=10"}, "ConsumeMP", -1},
      {"PC AddSkillSplashCount=0.9", {"Skill BaseSplashCount=2"}, "SplashCount", 2},
      {"PC AddSkillSplashCount=3", {"Skill BaseSplashCount=0"}, "SplashCount", 0},
      {"PC MulSkillChargeIntervalRatio=-150", {"Skill"}, "ChargeIntervalRatio", 0},
      {"PC", {"Skill"}, "ChargeIntervalRatio", 1},
      {"PC AddSkillMaxTargetRange=2", {"Skill BaseGroundShapeMax=3"}, "GroundShapeMax", 5},
      {"PC AddSkillAreaOffset=-1", {"Skill"}, "AddAreaOffset", 0},
      {"PC AddSkillAreaMax=1 Slash_AddSkillAreaMax=2", {"Skill:Slash"}, "AddAreaMax", 3},
      {"PC", {"Skill BaseMulAttackPower=150"}, "SkillMulAttackPower", 1.5},
      {"PC", {"Skill:breakingwheel BaseMulAttackPower=150 OwnerMulAttackPower=200"}, "SkillMulAttackPower", 2},
  };
  for (const Case& c : cases) {
    const auto owner = Object(c.owner), skill = Object(c.children[0]);
    // The skill joins its owner before it is read, because its formulas take modifiers from the
    // owner.
    owner->AddChild(skill);
    SkillCP::Bind(*skill);
    EXPECT_DOUBLE_EQ(skill->Get(c.stat), c.value) << c.owner << " " << c.stat;
  }
  // A skill without an owner can still give its casting duration. Reading the range throws here
  // instead of yielding a made-up number.
  const auto skill = Object("Skill BaseCastingDuration=2");
  SkillCP::Bind(*skill);
  EXPECT_EQ(skill->Get("CastingDuration"), 2);
  EXPECT_THROW(skill->Get("MaxTargetRange"), IES::IESPropertyNotFoundException);
}

TEST(Stats, ItemsAndCompanions) {
  const Tables tables{"<idspace id='EquipmentQuality'/>", "<idspace id='Exp'/>"};
  const auto sword = Object("Item Group=Weapon BaseStrength=12.7 BaseAddDamage=30 BaseAttackSpeed=7 WeaponAttribute=Ice AttributeLevel=3");
  ItemCp::Bind(*sword);
  // Items cut fractions off, so 12.7 gives 12, where a character's strength would be rounded up.
  // The attribute level goes only to the weapon's own attribute, and a stat without a base value
  // is 0.
  const std::pair<const char*, double> stats[] = {{"Strength", 12},         {"AddDamage", 30},         {"AttackSpeed", 7},
                                                  {"IceAttributeLevel", 3}, {"FireAttributeLevel", 0}, {"Agility", 0}};
  for (const auto& [stat, value] : stats) EXPECT_EQ(sword->Get(stat), value) << stat;
  // Added damage counts for the weapon above but not for a shirt, although both have a base of 30.
  const auto armour = Object("Item Group=Shirts BaseAddDamage=30 BaseDefense=5");
  ItemCp::Bind(*armour);
  EXPECT_EQ(armour->Get("AddDamage"), 0);
  EXPECT_EQ(armour->Get("Defense"), 5);
  // Defense has already been read as 5, so getting 8 shows that a new base value reaches a stat
  // that was worked out before.
  armour->Set("BaseDefense", 8);
  EXPECT_EQ(armour->Get("Defense"), 8);

  // A companion's 4.5 is cut to 4, and with no rows in the Exp table its level is 1.
  const auto companion = Object("Companion AddStrength=4.5");
  CompanionCP::Bind(*companion);
  EXPECT_EQ(companion->Get("Strength"), 4);
  EXPECT_EQ(companion->Get("Level"), 1);
}

// A player with the plain inputs that its formulas look up on itself, so that every calculated
// stat can be read. The boosts of 0 change nothing, and an Exp of 1 lies below the first threshold
// used later, which means level 1.
constexpr const char* kPlayer =
    "PC:Warrior Exp=1 ExpType=CharExp BaseMaxHP=100 MPType=Mana JobMoveSpeed=5000 JobAttackSpeed=1000 JobMaxTargetRange=10 "
    "MulExpBoost=0 MulFellowExpBoost=0 MulGameMoneyBoost=0 MulEquipItemDropRateBoost=0 MulMaterialDropBoost=0 MulRareItemDropBoost=0";

// All properties of the children must be in the graph, and those of the player itself that formulas read, except for its own
// modifiers.
TEST(Stats, GraphsHoldWhatFormulasRead) {
  const Tables tables{"<idspace id='StatBonus'/>", "<idspace id='Exp'/>"};
  const auto ies = Object(kPlayer);
  FieldCharCp::BindCommon(*ies);
  FieldCharCp::BindPlayer(*ies);
  // The values are thrown away. Reading is what runs the formulas, and the object notes which
  // properties they ask for; the loops below compare those notes with the fixed graphs.
  for (Sym stat : ies->CalculatedProperties()) ies->Get(stat);

  // The check goes one way: each reader that was seen must be in the graph, but the graph may hold
  // more, since a single player does not take every branch of the formulas. A key missing from the
  // graph fails as soon as it has a reader.
  const auto expectIn = [](const DependencyGraphs::Graph& graph, Sym key, const Seq<Sym>& readers) {
    const Seq<Sym>* dependents = graph.Find(key);
    for (Sym stat : readers) EXPECT_TRUE(dependents && dependents->Contains(stat)) << key.view() << " -> " << stat.view();
  };
  for (Sym key : ies->ChildDependencyGraph()->GetKeys()) expectIn(DependencyGraphs::PC_child(), key, ies->GetDependentsInChildren(key));
  for (Sym key : ies->InnerDependencyGraph()->GetKeys()) {
    if (!key.view().starts_with("Mul") && !key.view().starts_with("Add"))
      expectIn(DependencyGraphs::PC_inner(), key, ies->GetDependentsOf(key));
  }
}

// Keys, dependents and edges.
TEST(Stats, SizesOfGraphs) {
  using namespace DependencyGraphs;
  // These numbers must be changed together with the graphs. In the first row three keys all lead
  // to one stat, which makes three edges; where a key has several dependents, as in PC_Item_inner,
  // the edges far outnumber the keys.
  const std::tuple<const Graph&, size_t, size_t, size_t> graphs[] = {
      {CollectingResource_inner(), 3, 1, 3},
      {CollectingResource_child(), 2, 1, 2},
      {PC_inner(), 55, 45, 96},
      {PC_child(), 260, 143, 282},
      {Npc_inner(), 48, 28, 94},
      {Npc_child(), 73, 47, 73},
      {PC_Item_inner(), 46, 31, 228},
      {PC_Skill_inner(), 14, 12, 14},
      {Npc_Skill_inner(), 11, 8, 11},
  };
  for (const auto& [graph, keys, dependents, edges] : graphs) {
    // The set counts a stat once however many keys lead to it, while count goes up for each pair
    // of key and dependent.
    std::set<std::string_view> stats;
    size_t count = 0;
    for (const auto& [key, of] : graph)
      for (Sym stat : of) stats.insert(stat.view()), ++count;
    EXPECT_EQ(graph.size(), keys);
    EXPECT_EQ(stats.size(), dependents);
    EXPECT_EQ(count, edges);
  }
}

TEST(Stats, ChangesReachWhatDependsOnThem) {
  const Tables tables{"<idspace id='StatBonus'/>",
                      "<idspace id='Exp'><class ClassId='1' ClassName='a' CharExp='100'/><class ClassId='2' ClassName='b' "
                      "CharExp='300'/><class ClassId='3' ClassName='c'/></idspace>"};
  const auto ies = Object(kPlayer);
  FieldCharCp::BindCommon(*ies);
  FieldCharCp::BindPlayer(*ies);
  // Without the graphs the object would not know which results to work out again, so they are
  // installed before the first read.
  DependencyGraphs::Install(*ies, DependencyGraphs::PC_inner(), DependencyGraphs::PC_child());
  // Each value is read before the next change, so that an outdated result would show. Attack is 13
  // at level 1; an Exp of 100 makes level 2 and gives 16, which proves that the change travels
  // through Level. The sword adds 5 for 21, and taking it away brings back 16.
  EXPECT_EQ(ies->Get("AttackPower"), 13);
  ies->Set("Exp", 100);
  EXPECT_EQ(ies->Get("AttackPower"), 16);
  const auto sword = Object("Item AttackPower=5");
  ies->AddChild(sword);
  EXPECT_EQ(ies->Get("AttackPower"), 21);
  ies->RemoveChild(sword);
  EXPECT_EQ(ies->Get("AttackPower"), 16);
  // The same holds for a stat that comes from a child alone: it falls back to 0 when the option is
  // removed.
  const auto option = Object("ItemOption ReduceDOT=5");
  ies->AddChild(option);
  EXPECT_EQ(ies->Get("ReduceDOT"), 5);
  ies->RemoveChild(option);
  EXPECT_EQ(ies->Get("ReduceDOT"), 0);
}

}  // namespace
