/*
 * Declares, for each kind of object, which stats must be computed anew when a property changes.
 * Each function builds its graph from a chain of rules on the first call and returns the same
 * static object from then on. Rules expands short patterns of names into edges from a key to its
 * dependents, and Install attaches finished graphs to an object. The names are plain text that
 * nothing here checks against the formulas, so a new input of a formula needs a rule as well.
 */
#include "zone/Combat/DependencyGraphs.h"

#include <string>

#include "base/Text.h"
#include "data/IES/IESObject.h"

namespace ZoneServerLib::Kv7::CP::DependencyGraphs {
namespace {

// The lists are string literals that the compiler joins with their neighbours. The " " between two
// of them is needed: without it the last name of one and the first of the next would become a
// single name, such as AgilityAttackPower.
#define RATINGS "AttackPower Defense Accuracy Dodge BlockingIgnore Blocking"
#define CRITICALS "BlockingDamageRatio CriticalHit CriticalResist CriticalTrueDamage"
#define PRIMARIES "Strength Intelligence Dexterity Constitution Willpower Agility"
#define RESISTS "BurningResist FreezeResist ShockResist SclerosisResist StigmataResist TerrorResist"
#define RATES "AccuracyRate DodgeRate BlockingIgnoreRate BlockingRate"
#define REWARDS "EquipItemDropRateBoost MaterialDropBoost RareItemDropBoost GameMoneyBoost ExpBoost FellowExpBoost"
#define ATTRIBUTE_LEVELS \
  "FireAttributeLevel IceAttributeLevel ElectroAttributeLevel EarthAttributeLevel HolyAttributeLevel DarkAttributeLevel"
#define SKILL_MODIFIERS                                                                                                            \
  "AddSkillCooldownTime MulSkillCooldownTime AddSkillMaxTargetRange MulSkillMaxTargetRange AddSkillCastingDuration "               \
  "MulSkillChargeIntervalRatio AddSkillConsumeMP MulSkillConsumeMP AddSkillSplashCount AddSkillAreaMax AddSkillAreaMin "           \
  "AddSkillAreaOffset AddSkillLoopInterval MulSkillLoopInterval AddSkillChannelingDurationTime MulSkillChannelingDurationTime "    \
  "AddSkillChannelingLoopCount MulSkillChannelingLoopCount AddSkillMaxAttachCount MulSkillMaxAttachCount AddSkillBoostSkillSpeed " \
  "MulSkillBoostSkillSpeed"

// Names are separated by spaces in one text. A star in a key or a dependent stands for the stat of the rule.
class Rules {
 public:
  // Every dependent reads every key.
  Rules& Add(std::string_view keys, std::string_view dependents) { return Each("*", keys, dependents); }
  // Adds the edges of one stat after another, from each key to each dependent. Each("MaxHP MaxMP",
  // "Base*") gives BaseMaxHP to MaxHP and BaseMaxMP to MaxMP, but nothing from BaseMaxHP to MaxMP.
  // Add passes a star as the only stat, which puts a star back for a star, so its names are taken
  // as they stand.
  Rules& Each(std::string_view stats, std::string_view keys, std::string_view dependents = "*") {
    for (std::string_view stat : Split(stats, " "))
      for (std::string_view key : Split(keys, " "))
        for (std::string_view dependent : Split(dependents, " ")) Edge(Of(key, stat), Of(dependent, stat));
    return *this;
  }
  operator Graph() const { return Graph(edges_); }

 private:
  // Replaces only the first star; a name without one is the same for each stat, as JobCategory or
  // OverAllPoint.
  static Sym Of(std::string_view name, std::string_view stat) {
    std::string text(name);
    if (const size_t star = text.find('*'); star != text.npos) text.replace(star, 1, stat);
    return Sym(text);
  }
  // Rules of one graph may overlap: an edge that is already there is not added twice, and
  // dependents stay in the order in which they were first named.
  void Edge(Sym key, Sym dependent) {
    Seq<Sym>& dependents = edges_[key];
    if (!dependents.Contains(dependent)) dependents.Add(dependent);
  }

  OrderedMap<Sym, Seq<Sym>> edges_;
};

}  // namespace

// MaxHP is the only stat with dependencies here, within the object and from its children.
const Graph& CollectingResource_inner() {
  static const Graph graph = Rules().Add("FixedMaxHP Level BaseMaxHP", "MaxHP");
  return graph;
}
// A child's own MaxHP is not a key, only its MulMaxHP and AddMaxHP.
const Graph& CollectingResource_child() {
  static const Graph graph = Rules().Add("MulMaxHP AddMaxHP", "MaxHP");
  return graph;
}

// Dependencies run in chains: Exp leads to Level, Level to Strength, and Strength to AttackPower.
// MaxHP is both a dependent and a key, since RegenHP reads it. Most inputs follow a pattern such
// as Fixed*, Job* or Base*; BoostInstallSkillDamage needs a rule of its own because its key is
// MulInstallSkillDamage, which Mul* would not produce.
const Graph& PC_inner() {
  static const Graph graph =
      Rules()
          .Add("Exp ExpType", "Level")
          .Add("Level", PRIMARIES " " RATINGS " " RATES " " CRITICALS " " RESISTS " HealPower MaxHP RegenHP OverAllPoint")
          .Each(PRIMARIES, "JobCategory JobMul*")
          .Add("Strength Dexterity Intelligence", "AttackPower OverAllPoint")
          .Add("Willpower", "HealPower AttackPower OverAllPoint")
          .Add("Constitution", "Defense OverAllPoint")
          .Add("Agility", "AttackSpeed OverAllPoint")
          .Each("Accuracy Dodge BlockingIgnore Blocking", "*", "*Rate")
          .Each(RATINGS " " CRITICALS " HealPower MoveSpeed AttackSpeed MaxHP MaxMP RegenHP RegenSP AddDamage", "Fixed*")
          .Each("MoveSpeed AttackSpeed MaxTargetRange", "Job*")
          .Each("MaxHP MaxMP", "Base*")
          .Add("MaxHP", "RegenHP")
          .Add("BaseRegenSP MPType BoostRegenSP", "RegenSP")
          .Each(REWARDS " BoostInstallSkillDuration", "Mul*")
          .Add("MulInstallSkillDamage", "BoostInstallSkillDamage");
  return graph;
}

// The keys are properties of a child, the dependents stats of the player. The pattern tells what a
// child can contribute: with "* Mul* Add*" its MaxHP, MulMaxHP and AddMaxHP all renew the player's
// MaxHP, while "Mul* Add*" leaves out the child's plain value. The ratings renew OverAllPoint too.
// A child's ReduceDamageMagicType also renews the reductions for Fire, Ice, Electro and Earth, but
// not those for Poison, Holy and Dark.
const Graph& PC_child() {
  static const Graph graph =
      Rules()
          .Each(PRIMARIES " " CRITICALS " " RESISTS
                          " MoveSpeed AttackSpeed MaxHP MaxMP RegenHP RegenSP AddDamage HealPower BoostDamageFireDefenderAttribute "
                          "BoostDamageIceDefenderAttribute BoostDamageElectroDefenderAttribute BoostDamageEarthDefenderAttribute "
                          "BoostDamageHolyDefenderAttribute BoostDamageDarkDefenderAttribute",
                "* Mul* Add*")
          .Each(RATINGS, "* Mul* Add*", "* OverAllPoint")
          .Add("AttackPower", "HealPower")
          .Add("CriticalHit0", "CriticalHit")
          .Each(
              "MaxTargetRange BoostDamageMeleeType BoostDamageShootType BoostDamageMagicType BoostDamageFireAttribute "
              "BoostDamageIceAttribute BoostDamageElectroAttribute BoostDamageEarthAttribute BoostDamagePoisonAttribute "
              "BoostDamageHolyAttribute BoostDamageDarkAttribute ReduceDamageMeleeType ReduceDamageShootType ReduceDamageMagicType "
              "ReduceDamageFireAttribute ReduceDamageIceAttribute ReduceDamageElectroAttribute ReduceDamageEarthAttribute "
              "ReduceDamagePoisonAttribute ReduceDamageHolyAttribute ReduceDamageDarkAttribute BoostDamageNormalAttack "
              "BoostDamageActiveSkill BoostDamagePlantRace BoostDamageBeastRace BoostDamageMutantRace BoostDamageDemonRace "
              "BoostDamageInsectRace ReduceDamagePlantRace ReduceDamageBeastRace ReduceDamageMutantRace ReduceDamageDemonRace "
              "ReduceDamageInsectRace BoostDamageCommonMonster BoostDamageEliteMonster BoostDamageBossMonster BoostDamageHuman "
              "ReduceDamageCommonMonster ReduceDamageEliteMonster ReduceDamageBossMonster ReduceDamageHuman BoostInstallSkillDuration",
              "Mul* Add*")
          .Add("ReduceDamageMagicType",
               "ReduceDamageFireAttribute ReduceDamageIceAttribute ReduceDamageElectroAttribute ReduceDamageEarthAttribute")
          .Add("MulInstallSkillDamage AddInstallSkillDamage", "BoostInstallSkillDamage")
          .Each(REWARDS " ConsumeMPRatio", "Mul*")
          .Add("MulSkillCastingDuration BossCardMulSkillCastingDuration", "MulSkillCastingDuration")
          .Each(SKILL_MODIFIERS " " ATTRIBUTE_LEVELS
                                " BoostRegenSP MulSplashAtkPower StunAttack BleedingAttack SlowAttack PoisonAttack CurseAttack "
                                "ExplosionAttack AttributeBoostDamage BoostBurningStack BoostFreezeStack BoostShockStack "
                                "BoostSclerosisStack BoostStigmataStack BoostTerrorStack ReduceDamageSplashAttack ReduceDebuffRate "
                                "IncreaseDebuffRate ReduceDamageMinion ReduceDOT CompleteBlocking PerfectlyDodge ReduceTrueDamage "
                                "BurningSpread FreezeSpread ShockSpread SclerosisSpread",
                "*");
  return graph;
}

// The lists for Fixed* and Base* differ on purpose of the rules: MaxTargetRange has only a Base
// key, HealPower, RegenSP and AddDamage only a Fixed one. Ratings have a third input with the
// ending Fix, such as DefenseFix. The resists depend on MaxHPFix, Level and MonsterGrade, not on
// MaxHP itself.
const Graph& Npc_inner() {
  static const Graph graph = Rules()
                                 .Each(RATINGS " " CRITICALS " MaxHP MoveSpeed RegenHP HealPower AttackSpeed RegenSP AddDamage", "Fixed*")
                                 .Each(RATINGS " " CRITICALS " MaxHP MoveSpeed MaxTargetRange RegenHP AttackSpeed", "Base*")
                                 .Add("BaseAttackCoolDown", "AttackSpeed")
                                 .Each(RATINGS, "*Fix")
                                 .Each("Accuracy Dodge BlockingIgnore Blocking", "*", "*Rate")
                                 .Add("MaxHPFix", "MaxHP " RESISTS)
                                 .Add("HPCount", "MaxHP")
                                 .Add("Level", RATINGS " " RATES " " CRITICALS " " RESISTS " MaxHP HealPower")
                                 .Add("NpcType", RATINGS " " CRITICALS " MaxHP MoveSpeed RegenHP HealPower AttackSpeed")
                                 .Add("MonsterGrade", RESISTS);
  return graph;
}

// Narrower than the player's graph: a child's plain MaxHP or Defense renews nothing, only the Mul
// and Add forms do. AddDamage is the exception, where the plain value counts too. The skill
// modifiers pass from child to owner under the same name.
const Graph& Npc_child() {
  static const Graph graph =
      Rules()
          .Each(RATINGS " " CRITICALS " " RESISTS " MaxHP MoveSpeed RegenHP HealPower AttackSpeed RegenSP", "Mul* Add*")
          .Each("AddDamage", "* Mul* Add*")
          .Add("CriticalHit0", "CriticalHit")
          .Add("MulConsumeMPRatio", "ConsumeMPRatio")
          .Add("MulSkillCastingDuration BossCardMulSkillCastingDuration", "MulSkillCastingDuration")
          .Each(SKILL_MODIFIERS, "*");
  return graph;
}

// Whatever renews a rating renews OverAllPoint with it, so BaseDefense and DefenseFix both lead to
// Defense and OverAllPoint. The fixed option slots reach fewer stats than the other slots: the
// primaries, AttackPower, Defense and OverAllPoint. WeaponAttribute renews all six attribute
// levels, so after a change from Fire to Ice both of those are computed anew.
const Graph& PC_Item_inner() {
  static const Graph graph =
      Rules()
          .Each(PRIMARIES " " CRITICALS " MoveSpeed AttackSpeed MaxHP MaxMP RegenHP RegenSP AddDamage HealPower", "Base*")
          .Each(RATINGS, "Base* *Fix", "* OverAllPoint")
          .Add("LevelUpProp ReinforceProp Grade Level Reinforce", RATINGS " OverAllPoint")
          .Add("Group", "AttackPower Defense AddDamage OverAllPoint")
          .Add("MaxOptionCount OptionSlot0 OptionSlot1 OptionSlot2 OptionSlot3",
               PRIMARIES " " RATINGS
                         " MoveSpeed AttackSpeed MaxHP MaxMP RegenHP CriticalHit CriticalResist CriticalTrueDamage "
                         "OverAllPoint")
          .Add("FixedOptionSlot0 FixedOptionSlot1 FixedOptionSlot2 FixedOptionSlot3", PRIMARIES " AttackPower Defense OverAllPoint")
          .Add("WeaponAttribute", ATTRIBUTE_LEVELS);
  return graph;
}

// Rules that the skills of players and NPCs share, returned by value so that each caller extends
// its own set. The last rule has a star on both sides: BaseMulHateValue leads to
// SkillMulHateValue.
static Rules SkillRules() {
  return Rules()
      .Add("MulSkillCooldownTime", "CooldownTime")
      .Add("AddSkillSplashCount", "SplashCount")
      .Each("CooldownTime MaxTargetRange CastingDuration SplashCount BoostSkillSpeed ConsumeMP", "Base*")
      .Each("MulAttackPower MulHateValue", "Base*", "Skill*");
}
// Adds stats that only the graph for players' skills has, each computed from its Base property.
const Graph& PC_Skill_inner() {
  static const Graph graph = SkillRules().Each("RegenSPPerHit GroundShapeMax RegenSPUseSkill MaxAttachCount", "Base*");
  return graph;
}
// Here ConsumeMP has MulSkillConsumeMP as a second input besides BaseConsumeMP.
const Graph& Npc_Skill_inner() {
  static const Graph graph = SkillRules().Add("MulSkillConsumeMP", "ConsumeMP");
  return graph;
}

// For objects whose stats read nothing from children; the graphs of items and skills have no child
// part.
void Install(IES::IESObject& ies, const Graph& inner) { ies.SetDependencyGraph(Ref<IES::ReadOnlyDependencyGraph>::New(inner)); }
// Mind the order of the two graphs: they have the same type, so the compiler would not notice a
// swap.
void Install(IES::IESObject& ies, const Graph& inner, const Graph& child) {
  ies.SetDependencyGraph(Ref<IES::ReadOnlyDependencyGraph>::New(inner), Ref<IES::ReadOnlyDependencyGraph>::New(child));
}

}  // namespace ZoneServerLib::Kv7::CP::DependencyGraphs
