// Skill objects that help with buffs and heals, and some with ordinary hits.
#include <algorithm>

#include "rules/ServiceCommon/PropNames.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FieldBattleMessage.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Scripts/SkillObject/CommonSkillObject.h"

namespace ZoneServerLib::Scripting::SkillObject {

// For rows whose objects have no script of their own.
SKILL_OBJECT(ActiveTaunt) {};
SKILL_OBJECT(Annihilation) {};
SKILL_OBJECT(Conviction) {};
SKILL_OBJECT(Crosscut) {};
SKILL_OBJECT(Demolition) {};
SKILL_OBJECT(DownFallHit) {};
SKILL_OBJECT(EarthQuake_LavaExtraction) {};

SKILL_OBJECT(ActiveBuff) {
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>& msg) override {
    const auto buff = Ref<AddBuffMessage>::New();
    SetSkillAddBuffMsgBody(*User(), *target, *buff);
    // If the row turns this property off, the caster gets no buff: the method returns false and
    // leaves msg alone. A row without the property includes the caster.
    if (target == User() && !Self->GetBoolOrDefault("IsApplyBuffAtCaster", true)) return false;
    msg = buff;
    return true;
  }
};

SKILL_OBJECT(ActiveHeal) {
  bool CreateCustomMessage(Ptr<FieldObject> target, Ref<MessageBase>& msg) override {
    const SkillData& skill = SkillInfo();
    double power = skill.HealPower();
    // A fixed power in the row comes first. If it is 0, the user's own HealPower times the skill's
    // multiplier is used.
    if (power == 0) power = User()->GetInt(ServiceCommon::IESNames::PropNames::HealPower) * skill.MulHealPower();
    // The more characters it heals, the less each gets.
    const int32_t count = HitCount();
    // Up to three characters get the full amount. Four get 0.9 of it each, eight get 0.5, and the
    // floor keeps it there for larger groups.
    if (skill.SkillClassName() == "Heal" && count > 3) power *= std::max(1 - (count * 10 - 30) * 0.01, 0.5);
    FieldBattleMessage::HpHeal(User(), target, power, skill.SkillClassName());
    // The heal has already been sent above, so msg stays as it came.
    return true;
  }
};

// Heals the characters in it by this percentage of its user's maximum HP.
template <int32_t percent>
struct GroundHeal : CommonSkillObject {
  // This path makes no message; the healing is done in OnCollisionStay, for the characters that
  // are inside at that moment.
  bool CreateCustomMessage(Ptr<FieldObject>, Ref<MessageBase>&) override { return false; }
  void OnCollisionStay(const Seq<Ptr<FieldObject>>& targetObjs) override {
    // With a maximum of 2000 HP and 3 percent, each character gets 60, whatever its own maximum
    // is.
    for (const auto target : targetObjs) FieldBattleMessage::HpHeal(Self, target, User()->MaxHP() * percent * 0.01, "");
  }
};
SKILL_OBJECT(Austeja_GroundHeal, GroundHeal<3>) {};
SKILL_OBJECT(Austeja_GroundHealSR, GroundHeal<2>) {};

SKILL_OBJECT(Aspergillum) {
  void OnRecv_apply_ability(const ApplyAbilityMessages& msg) override {
    if (msg.AbilityName != "Aspergillum_Healed") return;
    const auto numbers = OwnNumbers();
    // Level 5 gives (5 * 2 + 10) * 0.01 = 0.2 as the multiplier of the spawned object.
    numbers->MulHealPower = (msg.AbilityLevel * 2 + 10) * 0.01;
    Spawn("Aspergillum_Healed", {.StartPos = Self->Position() + User()->LookDirection() * 3, .CreateIndex = 1}, "Aspergillum_Healed",
          numbers);
  }
};

SKILL_OBJECT(BunshinNoJutsu) {
  void OnInitialize() override { AddBuffToUser("BunshinNoJutsu_Buff"); }
};

// The level of the user's buff is the number of characters around it.
SKILL_OBJECT(Crusade) {
  void OnInitialize() override {
    CommonSkillObject::OnInitialize();
    const int32_t count =
        User()->EnumerateFieldCharByRelationCount(Self->GetIntOrDefault("AreaMax"), Self->GetStringOrDefault("EffectiveRelation"));
    // Seven characters still give level 5.
    CrusadeBuffSet(std::min(count, 5));
  }
  void CrusadeBuffSet(int32_t buffLevel) {
    // If the buff is there already, its level is set in place, up or down, and no second one is
    // added.
    if (const auto buff = User()->FindBuff("Crusade")) {
      buff->Level(buffLevel);
    } else {
      AddBuffToUser("Crusade", buffLevel);
    }
  }
};

SKILL_OBJECT(DaggerFinish) {
  ON(Attack_BeforeKill)() { AddBuffToUser("DaggerFinish_Buff"); }
};

SKILL_OBJECT(Bagworm_SuicideBomb) {
  void OnRecv_despawned() override {
    CommonSkillObject::OnRecv_despawned();
    // The end of the object is also the end of its user, if the user still exists by then.
    if (const auto user = User()) user->Suicide();
  }
};

}  // namespace ZoneServerLib::Scripting::SkillObject
