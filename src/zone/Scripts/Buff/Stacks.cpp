// Buffs that fill up, by abilities or by the attacks of their owner, and then give something.
#include <algorithm>

#include "base/Format.h"
#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/GameCommon/Enums.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Combat/SkillInstance.h"
#include "zone/Contracts/SkillPropertyInfo.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Scripts/Buff/BuffCommon.h"
#include "zone/Scripts/Draws.h"

namespace ZoneServerLib::Scripting::Buff {

using namespace GameCommon;

// Counts skills, hits or heals on the buff and pays out when enough have come together. The stack
// buffs keep their number in StackCount, which OnUpdate compares with the maximum on each tick.
// The counting buffs use AttackCount, which goes back to 0 after a payout. For normal attacks
// three messages work together: the start of the attack counts, a hit pays out through Act, and
// the end of the attack resets the count, so they rely on coming in this order.
static bool IsNormal(ESkillType type) { return type == ESkillType::NormalAttack; }

// A full stack becomes another buff; the skills of "RemoveAfterUseSkill" remove it.
BUFF(StackBuffCommon) {
  bool OnUpdate(double) override {
    const Str next = Self()->GetStringOrDefault("RemoveAndAddBuffAtMaxStack");
    const int32_t most = MaxStackCount();
    if (next.empty() || most == 0 || StackCount() < most) return true;
    // The next buff is given before this one ends by the false below. A maximum of 0 or a row
    // without a next buff never gets here.
    AddBuff(next);
    return false;
  }
  ON(Attack_End)(HitMessage& m) {
    if (!m.SkillName.empty() && GetStringArray(*Self(), "RemoveAfterUseSkill").Contains(m.SkillName)) RemoveSelf();
  }
};
BUFF(AssassinationStack, StackBuffCommon) {};
BUFF(FullScaleFightStack, StackBuffCommon) {};
BUFF(JutsuStack, StackBuffCommon) {};
BUFF(ManaOfFlameStack, StackBuffCommon) {};
BUFF(SearchStack, StackBuffCommon) {};
BUFF(SpecialArrowStack, StackBuffCommon) {};
BUFF(SwordsmanComboStack, StackBuffCommon) {};

BUFF(FaithStack, StackBuffCommon) {
  ON(Heal)(HealMessage& m, FieldObject& healed) {
    // With healed and owner both at level 20, a heal adds 210 and the cap is 300, so the second
    // heal adds only 90.
    if (m.HealSuccess && m.SkillName == "Heal")
      StackCount(std::min(StackCount() + healed.Level() * 10 + 10, Owner()->Level() * 10 + 100));
  }
  ON(Attack)(HitMessage& m) {
    if (m.SkillName != "HolyLight") return;
    m.addDamage += StackCount();
    RemoveSelf();
  }
};

// Using the same skill twice in a row costs one of the stack, and its next hit uses up the rest.
BUFF(ElementalCirculationStack, StackBuffCommon) {
  double dropDown = 0;
  void OnInitialize(double level) override {
    BuffCommon::OnInitialize(level);
    dropDown = Owner()->GetOrDefault("ElementalDropDown");
  }
  ON(UseActiveSkill)(ActiveSkillPropertyMessage& m) {
    FieldObject& owner = *Owner();
    const auto skill = owner.FindSkill(m.SkillName);
    if (!skill || skill->SkillType() == ESkillType::Collecting) return;
    // Has to be compared before the name is overwritten below. The result is kept on the owner,
    // where the Attack handler reads it when the skill hits.
    const bool isSame = owner.GetStringOrDefault("LastUseSkillName") == m.SkillName;
    owner.Set("IdenticalSkillUsed", isSame);
    owner.Set("LastUseSkillName", m.SkillName);
    const int32_t stacks = StackCount();
    // A full stack is spared: with a maximum of 5, a count of 5 stays and 4 drops to 3.
    if (isSame && stacks > 0 && stacks != MaxStackCount()) StackCount(stacks - 1);
  }
  ON(Attack)(HitMessage& m, FieldObject& target) {
    if (m.SkillName.empty() || !Owner()->GetBoolOrDefault("IdenticalSkillUsed")) return;
    // The two comparisons count on Fire and Earth enclosing the wanted attributes in the enum's
    // order.
    if (dropDown > 0 && StackCount() > 0 && m.SkillAttribute >= ESkillAttribute::Fire &&
        m.SkillAttribute <= ESkillAttribute::Earth) {
      SkillPropertyInfo numbers;
      numbers.MulAttackPower = dropDown * 0.5 + 0.5;
      SkillUseInfo use;
      use.CreateIndex = 1;
      UseSkillExistTarget(Owner(), &target, "ElementalistNormalAttack", Format("ElementalDropDown_{0}", m.SkillAttribute),
                          {.Numbers = &numbers, .Use = &use});
    }
    // Needs the count before RemoveSelf: 4 stacks add 0.08.
    m.DamageBoost_Buff += StackCount() * 0.02;
    RemoveSelf();
  }
};

// After a number of attacks the owner, or its target, gets a buff or a skill.
BUFF(CheckAttackCountCommonLogic) {
  KEEPS_LIFETIME
  int32_t AttackCount = 0;

  bool IsForTarget() const { return EqualsIgnoreCase(Self()->GetStringOrDefault("ActiveConditionTarget"), "target"); }
  // Not a test for equality, since NormalAttackCount can run past the limit while it waits for a
  // hit.
  bool IsDue() const { return AttackCount >= Int("ActiveConditionAttackCount"); }
  // False while the count is too low.
  bool ApplyBuffWithConditionCheck(FieldObject& target) {
    if (!IsDue()) return false;
    const Str buff = Self()->GetStringOrDefault("ActiveBuffName");
    FieldObject& receiver = IsForTarget() ? target : *Owner();
    if (!buff.empty()) BuffHelper::AddWithApply(Self(), &receiver, buff, {.applyType = "Force", .casterLevel = lvl()});
    return true;
  }
  void Count(FieldObject& target) {
    ++AttackCount;
    if (ApplyBuffWithConditionCheck(target)) AttackCount = 0;
  }
  bool ApplySkillWithConditionCheck(FieldObject& target) {
    if (!IsDue()) return false;
    const Str name = Self()->GetStringOrDefault("ActiveSkillName");
    const auto skill = name.empty() ? nullptr : IES::IESTableManager::GetClass("Skill", name);
    // An unknown skill counts as paid out, so the counter starts over.
    if (!skill) return true;
    FieldObject& user = IsForTarget() ? target : *Owner();
    for (const Str& objectName : GetStringArray(*skill, "SkillObject")) {
      const auto object = IES::IESTableManager::GetClass("SkillObject", objectName);
      if (!object) continue;
      const auto use = BattleFunc::SetBaseSkillUseInfo(user);
      use->MainTargetHandle = IsForTarget() ? target.Handle() : 0;
      AddFieldSkill(Owner(), name, BattleFunc::SetBaseSkillPropInfo(*skill, *object), objectName, use);
    }
    return true;
  }
};

struct NormalAttackCount : CheckAttackCountCommonLogic {
  bool activate = false;
  virtual bool Act(FieldObject& target) = 0;

  ON(FSMAttack_StartSkill)(FSMAttackMessage& m) { AttackCount += IsNormal(m.SkillType); }
  // A hit does not reset the count, so each further target of the same attack is served too. Once
  // set, activate stays set until the end of the attack.
  ON(Attack)(HitMessage& m, FieldObject& target) { activate |= IsNormal(m.SkillType) && Act(target); }
  // After an attack without a hit, a buff for a target waits for the next attack, or for an arrow that still flies.
  ON(FSMAttack_EndSkill)(FSMAttackMessage& m) {
    if (!IsNormal(m.SkillType) || AttackCount <= 0) return;
    // An owner's buff needs no hit, so Act is tried here; false means that the count is still too
    // low and goes on.
    if (!activate && (IsForTarget() || !Act(*Owner()))) return;
    AttackCount = 0;
    activate = false;
  }
};
BUFF(BaseAttackBuff, NormalAttackCount) {
  bool Act(FieldObject& target) override { return ApplyBuffWithConditionCheck(target); }
};
BUFF(BaseAttackSkill, NormalAttackCount) {
  bool Act(FieldObject& target) override { return ApplySkillWithConditionCheck(target); }
};

BUFF(CriticalBuff, CheckAttackCountCommonLogic) {
  ON(Attack_IsCritical)(FieldObject& target) { Count(target); }
};
BUFF(IsDebuffAddBuff, CheckAttackCountCommonLogic) {
  ON_CHARACTER(Attack_AfterCalc)(HitMessage&, FieldObject& target) {
    // The debuff is tested before the draw. A value of 3 at level 4 draws with 12, and attacks
    // that lose the draw are not counted.
    if (target.HasDebuff() && UpTo(Self()->GetIntOrDefault("BasePropValue", 1) * lvl())) Count(target);
  }
};

}  // namespace ZoneServerLib::Scripting::Buff
