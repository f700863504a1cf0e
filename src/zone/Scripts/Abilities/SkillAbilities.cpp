// Abilities for any skills: their rows name the skills, and by how much they change.
#include <cmath>

#include "base/Numbers.h"
#include "foundation/Util/RAND.h"
#include "zone/Combat/MessageExtensions.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Scripts/Abilities/CommonAbilities.h"
#include "zone/Scripts/ScriptRows.h"

namespace ZoneServerLib::Scripting::Abilities {

// Changes of the skills' own numbers.

struct SkillNumbers : AbilityBase {
  // Number and Other are names of skill properties, not amounts. Other stays empty where an
  // ability changes a single property.
  struct Row {
    std::string_view Name, Number, Other = {};
  };
  // Has to point to its table entry before OnChanged runs, which reads it without a null check.
  const Row* row = nullptr;

  void OnChanged() override {
    AbilityBase::OnChanged();
    for (const Str& skill : SkillNames()) {
      SetOwnerSkillProp(skill, row->Number);
      if (!row->Other.empty()) SetOwnerSkillProp(skill, row->Other);
    }
    // One recalculation after the loop is enough, and it must come last to take in both properties
    // of all listed skills.
    Recalc(ScriptMsg::recalcSkillBase);
  }
};
// A further ability of this kind needs only a row here. SnowRolling_Expansion is the one row that
// changes two properties.
SCRIPT_ROWS(SkillNumbers,  //
            {"SkillAbility_AddSkillChannelingDurationTime", "AddSkillChannelingDurationTime"},
            {"SkillAbility_AddSkillChannelingLoopCount", "AddSkillChannelingLoopCount"},
            {"SkillAbility_AddSkillConsumeMP", "AddSkillConsumeMP"}, {"SkillAbility_AddSkillCooldownTime", "AddSkillCooldownTime"},
            {"SkillAbility_AddSkillMaxTargetRange", "AddSkillMaxTargetRange"}, {"SkillAbility_AddSkillSplashCount", "AddSkillSplashCount"},
            {"SkillAbility_MulSkillBoostSkillSpeed", "MulSkillBoostSkillSpeed"},
            {"SkillAbility_MulSkillChargeIntervalRatio", "MulSkillChargeIntervalRatio"},
            {"SkillAbility_SkillCastingDuration", "MulSkillCastingDuration"},
            {"SnowRolling_Expansion", "AddSkillMaxAttachCount", "AddSkillSplashCount"});

ABILITY(SkillAbility_Spread) {
  void OnChanged() override {
    AbilityBase::OnChanged();
    for (const Str& skill : SkillNames()) {
      // The product is rounded down, not the step per level: with 0.5 per level, levels 1, 2 and 3
      // give 0, 1 and 1.
      SetOwnerSkillProp(skill, "AddSkillSplashCount", std::floor(Self()->GetOrDefault("AddSplashCountPerLevel") * lvl()));
      SetOwnerSkillProp(skill, "AddSkillAreaMax");
    }
    Recalc(ScriptMsg::recalcSkillBase);
  }
};

// Changes of their hits.

ABILITY(SkillAbility_ActiveSkillProperty) {
  ON(Attack)(HitMessage& m) {
    // Maps the property names used in the ability's data to fields of the message, so a further
    // property needs only an entry. Names and fields can differ in case, as with AddDamage.
    static constexpr std::pair<std::string_view, double HitMessage::*> kFields[] = {{"BlockingIgnore", &HitMessage::BlockingIgnore},
                                                                                    {"Accuracy", &HitMessage::Accuracy},
                                                                                    {"CriticalHit", &HitMessage::CriticalHit},
                                                                                    {"CriticalTrueDamage", &HitMessage::CriticalTrueDamage},
                                                                                    {"AddDamage", &HitMessage::addDamage}};
    if (!Serves(m.SkillName)) return;
    const Str name = Self()->GetStringOrDefault("BattlePropName");
    // A name that matches no key leaves the hit unchanged.
    for (const auto& [key, field] : kFields)
      if (name == key) m.*field += AtLevel("BattlePropValue");
  }
};
ABILITY(SkillAbility_AddBuffRate) {
  ON(Attack)(HitMessage& m) {
    // With a DebuffRatePerLevel of 5, level 3 adds 15 to the rate the hit already has.
    if (Serves(m.SkillName)) m.buffRate += lvl() * Self()->GetIntOrDefault("DebuffRatePerLevel");
  }
};
ABILITY(SkillAbility_BoostDamageAtDebuff) {
  ON_CHARACTER(Attack)(HitMessage& m, FieldObject& target) {
    // Looks for one buff by its name, not for a tag, so other buffs of the same kind do not count.
    // BoostDamage is a percentage: 25 adds 0.25.
    if (Serves(m.SkillName) && target.HasBuff(Self()->GetString("ApplyBoostDebuffName")))
      m.DamageBoost_Ability += AtLevel("BoostDamage") * 0.01;
  }
};
ABILITY(SkillAbility_RegenSPPerHit) {
  ON(Attack)(HitMessage& m) {
    if (Serves(m.SkillName)) m.RegenSPPerHit += Self()->GetIntOrDefault("AddMPValuePerLevel") * lvl();
  }
};
ABILITY(SkillAbility_Combination) {
  ON(Attack_AfterCalc)(HitMessage& m) {
    // The roll lies between 0 and 1, hence the factor 0.01: a rate of 30 succeeds up to 0.3. The
    // event after the calculation is needed because the extra part is taken from the damage dealt:
    // with an AbilitySkillValue of 50, a hit of 200 gains 100.
    if (Serves(m.SkillName) && Util::RAND::Range(0, 1) <= AtLevel("CombinationRate") * 0.01)
      DamageMessageExtensions::AddExtraDamage(m, ToInt(m.damage * AtLevel("AbilitySkillValue") * 0.01));
  }
};

// Changes of their use.

ABILITY(SkillAbility_RegenSPUseSkill) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    // A negative amount is left as it is. Otherwise a base of 2 and 1 per level add 5 at level 3.
    if (Serves(m.SkillName) && m.RegenSPUseSkill >= 0)
      m.RegenSPUseSkill += Self()->GetOrDefault("AddBaseMPValue") + Self()->GetOrDefault("AddMPValuePerLevel") * lvl();
  }
};
ABILITY(SkillAbility_UseSkillAtCasterApplyBuff) {
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    // There is no test for a running buff, so each use applies it again, with the ability's level
    // as the buff's level.
    if (Serves(m.SkillName)) BuffOwner(Self()->GetStringOrDefault("CasterApplyBuffName"), lvl());
  }
};

}  // namespace ZoneServerLib::Scripting::Abilities
