/*
 * Changes damage and hit messages in place and works out their hit type flags. The three
 * conversions return the message's hit type with one more flag and leave the stored type alone, so
 * a caller has to assign the result, as ChangeAttribute does. Extra damages count beside the main
 * damage, and Survive weighs both together. OverrideSkillMessage fills in what a script left open
 * in a hit and builds a knockback from the properties of the skill object.
 */
#include "zone/Combat/MessageExtensions.h"

#include "data/IES/IPropertyViewExtensions.h"
#include "rules/GameCommon/HitMaskUtil.h"
#include "zone/Combat/BattleFunc.h"
#include "zone/Combat/FocFieldSkill.h"
#include "zone/Contracts/SkillUseInfo.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Messages {

using namespace GameCommon;
using Scripting::BattleFunc::HitTypeOf;

namespace DamageMessageExtensions {

void AddExtraDamage(DamageMessage& message, int32_t extraDamage) { message.ExtraDamages.Add(extraDamage); }

int32_t SumOfExtraDamages(const DamageMessage& message) {
  int32_t sum = 0;
  for (int32_t damage : message.ExtraDamages) sum += damage;
  return sum;
}

// A total equal to the HP counts as deadly. With 100 HP, a damage of 80 and extras of 30 make 110,
// so the damage becomes 99. The extras have to go, as they would otherwise come on top of the 99.
bool Survive(DamageMessage& message, double hp) {
  if (message.damage + SumOfExtraDamages(message) < hp) return false;
  message.damage = hp - 1;
  message.ExtraDamages.Clear();
  return true;
}

HitType ConvertDamageTypeToHitType(const DamageMessage& message) { return message.hitType | HitTypeOf(message.damageType); }

HitType ConvertWeaponAttributeToHitType(const DamageMessage& message) {
  // Both enumerations have the same values up to here; a weapon's poison has no flag.
  if (message.WeaponAttribute == EWeaponAttribute::Poison) return message.hitType;
  return message.hitType | HitTypeOf(static_cast<ESkillAttribute>(message.WeaponAttribute));
}

HitType ConvertSkillAttributeToHitType(DamageMessage& message) {
  switch (message.SkillAttribute) {
    case ESkillAttribute::Fire:
      message.FireAttributeLevel = 1;
      break;
    case ESkillAttribute::Ice:
      message.IceAttributeLevel = 1;
      break;
    case ESkillAttribute::Electro:
      message.ElectroAttributeLevel = 1;
      break;
    case ESkillAttribute::Earth:
      message.EarthAttributeLevel = 1;
      break;
    case ESkillAttribute::Holy:
      message.HolyAttributeLevel = 1;
      break;
    case ESkillAttribute::Dark:
      message.DarkAttributeLevel = 1;
      break;
    default:
      break;
  }
  return message.hitType | HitTypeOf(message.SkillAttribute);
}

void ChangeAttribute(DamageMessage& message, ESkillAttribute attribute) {
  using enum HitType;
  // The conversion below can add a flag but not take one away, so the old ones go first, those
  // from the weapon's attribute included.
  HitMaskUtil::RemoveFlag(message.hitType, FIRE | ICE | ELECTRO | EARTH | POISON | HOLY | DARK);
  message.SkillAttribute = attribute;
  message.hitType = ConvertSkillAttributeToHitType(message);
}

}  // namespace DamageMessageExtensions

void HitMessageExtensions::OverrideSkillMessage(HitMessage& hit, int32_t handle, int32_t hitIndex, double delay,
                                                FocFieldSkill& fieldSkill) {
  if (hit.AttackerHandle == 0) hit.AttackerHandle = handle;
  hit.HitIndex = hitIndex;
  hit.CreateIndex = fieldSkill.SkillUseInfo()->CreateIndex;
  hit.HitDelay = delay;
  FieldObject& self = *fieldSkill.Self();
  // A knockback that the hit already has takes precedence over the object's properties.
  if (hit.KbMsg || !self.GetBoolOrDefault("IsKBack")) return;

  const auto kb = Ref<KnockbackMessage_Direction>::New();
  kb->CasterHandle = handle;
  kb->IsKbDir = self.GetBoolOrDefault("KBackDir");
  kb->KbDir = self.LookDirection();
  kb->KbForce = GetVec3(self, "KBackVector");
  kb->KbDuration = self.Get("KBackDuration");
  const double buffTime = self.GetOrDefault("KBackBuffTime");
  // A time of 0 or none means as long as the knockback itself: a KBackDuration of 0.4 alone gives
  // 0.4 for both.
  kb->KbBuffTime = buffTime != 0 ? buffTime : kb->KbDuration;
  hit.KbMsg = kb;
}

}  // namespace ZoneServerLib::Messages
