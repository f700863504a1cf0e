// Bases that several abilities share. Bases that a row can name as they are, too, are registered by their own names.
#pragma once

#include "zone/Scripts/Abilities/AbilityBase.h"

namespace ZoneServerLib::Scripting::Abilities {

// An NPC that is a demon or a mutant.
bool IsUnholy(FieldObject& target);
// Takes a random one out of the list. Null if it is empty.
Ptr<FieldObject> TakeAny(Seq<Ptr<FieldObject>>& from);

// The listed skills create "ChangeSkillObjName" in place of their own objects.
struct SkillAbility_ChangeSkillObject : AbilityBase {
  void OnChanged() override;
  void OnRemove() override;

 private:
  void Change(const Str& skillObject);
};

// The hits of the listed skills bring the row's debuff instead of their own.
struct SkillAbility_Debuff : AbilityBase {
  ON(Attack)(HitMessage& m);
};

// The listed buffs that the owner gives get a property named after the ability.
struct SkillAbility_AddBuffOverrideProps : AbilityBase {
  ON(AddBuff)(AddBuffMessage& m);

 protected:
  double OverridePropValue() const;
};

// New objects of the listed skills are told of the ability.
struct SkillAbility_ApplyAbilityOnSkillObj : AbilityBase {
  ON(CreateSkillObj)(ActiveSkillPropertyMessage& m) {
    if (Serves(m.SkillName)) SendApplyAbilitySendMsgBody(m);
  }
};
// The listed skills hit one more target, and another one for each reinforcement.
struct ReinforcedSplash : AbilityBase {
  void OnChanged() override;
};

// A buff of the owner's counts uses, hits, critical hits or kills of the listed skills. Such an event of any skill adds the buff
// if it is missing.
struct StackBuffAbility : AbilityBase {
  ON(UseActiveSkill)(MessageBase& m) { Count("Use", m); }
  ON(Attack_AfterHitCheck)(MessageBase& m) { Count("Attack", m); }
  ON(Attack_IsCritical)(MessageBase& m) { Count("IsCritical", m); }
  ON(Attack_BeforeKill)(MessageBase& m) { Count("Kill", m); }

 private:
  void Count(std::string_view addStackType, MessageBase& m);
};

// A hit of a listed skill is followed by another skill object.
struct AdditionalSkillObjectAbility : AbilityBase {
  ON_CHARACTER(Attack_AfterCalc)(HitMessage& m, FieldObject& target) {
    if (Serves(m.SkillName) && AdditionalSkillObjectCondition(target, m)) CreateCustomAdditionalSkillObject(target, m);
  }
  virtual bool AdditionalSkillObjectCondition(FieldObject& target, const HitMessage& m) { return true; }
  virtual void CreateCustomAdditionalSkillObject(FieldObject& target, const HitMessage& m) {}
};

// The level chooses the row of "SkillObjectEvent" whose effects the hits get.
struct ChangeSkillObjectEventAbility : AbilityBase {
  ON(Attack)(HitMessage& m) {
    if (ValidateSkillObjectEventChangeCondition(m) && ChangeCustomSkillObjectEvent(m, GetSkillObjectEventIndex()))
      SetSkillObjectProperties(m);
  }
  virtual bool ValidateSkillObjectEventChangeCondition(const HitMessage& m) { return true; }
  virtual int32_t GetSkillObjectEventIndex() { return lvl() - 1; }
  virtual void SetSkillObjectProperties(HitMessage& m) {}
  // Of "ChangeEventNameList". False, with a warning, if the list has no such entry.
  bool ChangeCustomSkillObjectEvent(HitMessage& m, int32_t index) const;
};

// Raises the critical rate while the owner attacks the same target again and again.
struct TargetFixation : AbilityBase {
  void OnChanged() override;
  ON_CHARACTER(Attack)(FieldObject& target);

 private:
  int32_t targetHandle = 0;
  bool isApply = false;
};

// Strikes back at melee attackers with a part of the owner's defence.
struct GodPunishment : AbilityBase {
 protected:
  void StrikeBack(FieldObject& attacker, double defenseRatio) const;
};

}  // namespace ZoneServerLib::Scripting::Abilities
