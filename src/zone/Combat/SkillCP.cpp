/*
 * Computes a skill's properties from their base values and the modifiers on its owner. The table
 * at the end pairs a stat with its formula, and Bind attaches the whole table to a skill. When a
 * stat is calculated, its formula gets a short-lived Skill, which joins the object, the stat's
 * property names and the owner. Results are held at 0 or above, except for the MP consumption,
 * which may fall to -1.
 */
#include "zone/Combat/SkillCP.h"

#include <cmath>
#include <string>

#include "zone/Combat/DependencyGraphs.h"
#include "zone/Combat/FormulaTable.h"

namespace ZoneServerLib::Scripting::SkillCP {

using IES::IESObject;

namespace {

const Sym kConsumeMPRatio{"ConsumeMPRatio"};

struct SkillStat;
struct Skill;
using Formula = double (*)(const Skill&);

// The property names are derived once from the stat's: CooldownTime reads BaseCooldownTime,
// AddSkillCooldownTime and MulSkillCooldownTime. A leading "Skill" is dropped for the base alone,
// so SkillMulHealPower has the base BaseMulHealPower.
struct SkillStat {
  Sym name, base, add, mul;
  Formula formula;

  // The owner's modifiers may have another name than the stat: `modified`.
  SkillStat(std::string_view stat, Formula formula_, std::string_view modified = {})
      : name(stat),
        base(Join("Base", stat.substr(stat.starts_with("Skill") ? 5 : 0))),
        add(Join("AddSkill", modified.empty() ? stat : modified)),
        mul(Join("MulSkill", modified.empty() ? stat : modified)),
        formula(formula_) {}
  double Calculate(const IESObject& ies) const;

 private:
  static Sym Join(std::string_view a, std::string_view b) { return Sym(std::string(a).append(b)); }
};

// A skill while one of its properties is computed.
struct Skill {
  const IESObject& ies;
  const SkillStat& stat;
  const Ptr<IESObject> owner = ies.GetParent();

  double Base() const { return ies.GetOrDefault(stat.base); }
  double WholeBase() const { return ies.GetIntOrDefault(stat.base); }
  // The owner's modifier for all skills, and the one for this skill.
  double OfAll(Sym modifier) const { return owner ? owner->GetOrDefault(modifier) : 0; }
  // The class name comes before the modifier's, as in breakingwheel_AddSkillConsumeMP.
  double OfThis(Sym modifier) const {
    return owner ? owner->GetOrDefault(std::string(ies.ClassName().view()).append("_").append(modifier.view())) : 0;
  }
  double Factor() const { return OfThis(stat.mul) * 0.01 + 1; }
  // This skill's factor also multiplies the addition for all skills, but not its own addition. A
  // value of 100 with +10 and 20% for all, +5 and 50% for this one gives 5 + (10 + 120) * 1.5 =
  // 200.
  double Modify(double value) const {
    if (!owner) return value;
    return OfThis(stat.add) + (OfAll(stat.add) + value * (OfAll(stat.mul) * 0.01 + 1)) * Factor();
  }
};

double SkillStat::Calculate(const IESObject& ies) const { return formula({ies, *this}); }

double AtLeast0(double value) { return value < 0 ? 0 : value; }

double Modified(const Skill& s) { return AtLeast0(s.Modify(s.Base())); }
double ModifiedWhole(const Skill& s) { return AtLeast0(std::floor(s.Modify(s.Base()))); }
// The base is read as a whole number, but the result isn't rounded.
double ModifiedWholeBase(const Skill& s) { return AtLeast0(s.Modify(s.WholeBase())); }
double Range(const Skill& s) { return AtLeast0(s.Modify(s.ies.Get(s.stat.base))); }
// A base of 0 stays 0, so additions on the owner can't give a splash to a skill that has none.
double CalcSkillSplashCount(const Skill& s) { return s.WholeBase() == 0 ? 0 : AtLeast0(std::floor(s.Modify(s.WholeBase()))); }
double Unmodified(const Skill& s) { return AtLeast0(s.Base()); }

// The owner's ratio applies before the rounding down. A result of -0.5 becomes -1, and so does -3.
double CalcSkillConsumeMP(const Skill& s) {
  double value = s.Modify(s.Base());
  if (s.owner && s.owner->ContainsKey(kConsumeMPRatio)) value *= s.owner->Get(kConsumeMPRatio);
  value = std::floor(value);
  return value < -1 ? -1 : value;
}
// Has no base: 20% for all skills and 50% for this one give 1.2 * 1.5 = 1.8, and without an owner
// it is 1.
double CalcSkillChargeIntervalRatio(const Skill& s) { return AtLeast0((s.OfAll(s.stat.mul) * 0.01 + 1) * s.Factor()); }
double Area(const Skill& s) { return AtLeast0(s.OfAll(s.stat.add) + s.OfThis(s.stat.add)); }

// The row holds percents: 150 gives 1.5. The owner's modifiers play no part.
double Percent(const Skill& s) { return s.ies.ContainsKey(s.stat.base) ? AtLeast0(s.ies.GetInt(s.stat.base) * 0.01) : 0; }
// A summoned wheel has the attack power of the skill that summoned it.
double CalcSkillMulAttackPower(const Skill& s) {
  if (s.ies.ClassName() != "breakingwheel" || !s.ies.ContainsKey(s.stat.base)) return Percent(s);
  return AtLeast0(s.ies.GetIntOrDefault("OwnerMulAttackPower") * 0.01);
}

// A third value borrows another stat's modifiers: GroundShapeMax starts from BaseGroundShapeMax
// but grows with AddSkillMaxTargetRange and MulSkillMaxTargetRange.
const SkillStat kSkillStats[] = {
    {"SkillMulAttackPower", CalcSkillMulAttackPower},
    {"SkillMulHealPower", Percent},
    {"SkillMulHateValue", Percent},
    {"MaxTargetRange", Range},
    {"GroundShapeMax", Modified, "MaxTargetRange"},
    {"CastingDuration", Modified},
    {"ChargeIntervalRatio", CalcSkillChargeIntervalRatio},
    {"ConsumeMP", CalcSkillConsumeMP},
    {"RegenSPUseSkill", Unmodified},
    {"RegenSPPerHit", Unmodified},
    {"CooldownTime", ModifiedWholeBase},
    {"SplashCount", CalcSkillSplashCount},
    {"LoopInterval", Modified},
    {"ChannelingDurationTime", Modified},
    {"ChannelingLoopCount", Modified},
    {"MaxAttachCount", ModifiedWhole},
    {"BoostSkillSpeed", Modified},
    {"AddAreaMax", Area, "AreaMax"},
    {"AddAreaMin", Area, "AreaMin"},
    {"AddAreaOffset", Area, "AreaOffset"},
};

}  // namespace

void Bind(IESObject& skill) {
  Scripting::Bind<kSkillStats>(skill);
  using namespace Kv7::CP::DependencyGraphs;
  if (skill.IdSpace() == "PC") {
    Install(skill, PC_Skill_inner());
  } else if (skill.IdSpace() == "NPC") {
    Install(skill, Npc_Skill_inner());
  }
}

}  // namespace ZoneServerLib::Scripting::SkillCP
