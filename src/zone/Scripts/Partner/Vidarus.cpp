// The kupoles: the condition on which each of them uses its skill, and the skill's effect.
#include "data/IES/IESTableManager.h"
#include "foundation/Util/MATH.h"
#include "foundation/Util/RAND.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Combat/MessageExtensions.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/Partner/VidaruCommon.h"

namespace ZoneServerLib::Scripting::Partners {
namespace {

struct CombatKupole : VidaruCommon {
  bool IsAbleToUseSkill() override { return Owner()->IsInCombat(); }
};

KUPOLE(Austeja) {
  bool IsAbleToUseSkill() override { return BattleFunc::GetHPRatio(*Owner()) <= 0.8; }
  bool UseSkill() override {
    if (Grade() == 6)
      Heal("Austeja_UR", IsFullRank() ? "Austeja_GroundHeal_FullRank" : "Austeja_GroundHeal", "vidaru_austeja_skillobj");
    else if (Grade() == 4)
      Heal("Austeja_SR", "Austeja_GroundHealSR", "vidaru_austeja_skillobj_SR");
    return true;
  }
  void Heal(std::string_view skill, std::string_view skillObject, std::string_view item) {
    UseSkillGroundPos(Owner()->Position(), skill, skillObject, Power::None);
    ScriptLib::Util::CreateFieldItem(Owner()->CurrentMap(), item, Owner()->Position());
  }
};

KUPOLE(Gabija) {
  bool IsAbleToUseSkill() override { return Owner()->IsInCombat() && Owner()->EnumerateFieldCharByRelationCount(15, "Enemy") >= 3; }
  bool UseSkill() override {
    UseSkillGroundPos(Owner()->Position(), SkillName(), SkillObjectName());
    return true;
  }
};

KUPOLE(Vakarine, CombatKupole) {
  bool UseSkill() override {
    UseSkillGroundPos(Owner()->Position(), SkillName(), SkillObjectName());
    return true;
  }
};

KUPOLE(Jurate) {
  bool IsAbleToUseSkill() override {
    for (const auto buff : Owner()->BuffList()) {
      const auto row = IES::IESTableManager::GetClass("Buff", buff->ClassName());
      if (row && row->Category() == "CrowdControl") return true;
    }
    return false;
  }
  bool UseSkill() override {
    if (Grade() != 4 && Grade() != 6) return false;
    BuffOwner(Grade() == 4 ? "DebuffImmune_JurateSR" : IsFullRank() ? "DebuffImmune_Jurate_FullRank" : "DebuffImmune_Jurate");
    return true;
  }
};

KUPOLE(Laima, CombatKupole) {
  bool UseSkill() override {
    const auto map = Owner()->CurrentMap();
    if (!map || (Grade() != 4 && Grade() != 6)) return false;
    const std::string_view wheel = Grade() == 4 ? "LaimaWheelSR" : IsFullRank() ? "LaimaWheelUR_FullRank" : "LaimaWheelUR";
    for (int32_t count = ::Util::RAND::RangeInt(1, Grade() == 4 ? 2 : 4); count > 0; --count)
      ScriptLib::Util::CreateNPC(*map, wheel, BattleFunc::GetRandomPosition(*map, Owner()->Position(), 5),
                                 ::Util::MATH::VecToDegree(Owner()->LookDirection()), Owner()->Level(),
                                 {{Sym("SkillCasterHandle"), Owner()->Handle()}, {Sym("DurationTime"), 10}});
    return true;
  }
};

KUPOLE(Lecifer, CombatKupole) {
  bool UseSkill() override {
    const Str skillObject = Grade() == 6 && IsFullRank() ? Str("Lecifer_UR_FullRank") : SkillObjectName();
    int32_t left = Grade() == 6 ? 5 : 3;
    for (const auto enemy : Owner()->EnumerateFieldCharByRelation(8, "Enemy")) {
      if (left-- == 0) break;
      UseSkillExistTarget(*enemy, SkillName(), skillObject, Power::Ranked);
    }
    return true;
  }
};

// Uses the skill at the place of the enemy that the owner hates most.
struct EnemyKupole : CombatKupole {
  bool UseSkill() override {
    const auto target = Owner()->GetHighestAggroTarget();
    if (!target) return false;
    UseSkillGroundPos(target->Position(), SkillName(), Grade() == 6 && IsFullRank() ? Str(FullRank()) : SkillObjectName(), Power::Ranked);
    return true;
  }
  virtual std::string_view FullRank() const = 0;
};
KUPOLE(Saule, EnemyKupole) {
  std::string_view FullRank() const override { return "Saule_UR_FullRank"; }
};
KUPOLE(Zesty, EnemyKupole) {
  std::string_view FullRank() const override { return "Zesty_UR_FullRank"; }
};

// Prevents its owner's death.
struct GuardianKupole : VidaruCommon {
  void OnUpdate(double timeElapsed) override {
    Rest(timeElapsed);
    VidaruEmotion();
  }

 protected:
  // False if the damage wouldn't kill the owner.
  bool Save(std::string_view msgId, Ptr<DamageMessage> blow, double healPart, std::string_view effect) {
    if (msgId != ApplyMsg::TakeDamage_Last || !blow || !IsCooldownReady() || !DamageMessageExtensions::Survive(*blow, Owner()->HP()))
      return false;
    FieldBattleMessage::HpHeal(Owner(), Owner()->MaxHP() * healPart, "");
    BuffOwner(effect);
    SetSkillCooldown();
    Emote(emotion_skill);
    return true;
  }
};
KUPOLE(Luta, GuardianKupole) {
  void OnApply(Ptr<FieldObject>, std::string_view msgId, Ptr<MessageBase> msgBody) override {
    Save(msgId, IES::As<DamageMessage>(msgBody), 0.1, "VidaruBuff_Luta_Effect");
  }
};
KUPOLE(MaidLuta, GuardianKupole) {
  void OnApply(Ptr<FieldObject>, std::string_view msgId, Ptr<MessageBase> msgBody) override {
    if (Save(msgId, IES::As<HitMessage>(msgBody), 0.3, "VidaruBuff_MaidLuta_Effect")) BuffOwner("MaidLutaPainBarrier");
  }
};

}  // namespace
}  // namespace ZoneServerLib::Scripting::Partners
