#include "zone/Combat/MessageExtensions.h"

namespace ZoneServerLib::Messages::DamageMessageExtensions {

void AddExtraDamage(DamageMessage& message, int32_t extraDamage) {}
GameCommon::HitType ConvertDamageTypeToHitType(const DamageMessage& message) { return {}; }
GameCommon::HitType ConvertWeaponAttributeToHitType(const DamageMessage& message) { return {}; }
GameCommon::HitType ConvertSkillAttributeToHitType(DamageMessage& message) { return {}; }

}  // namespace ZoneServerLib::Messages::DamageMessageExtensions

namespace ZoneServerLib::Messages::HitMessageExtensions {

void OverrideSkillMessage(HitMessage& hit, int32_t handle, int32_t hitIndex, double delay, IFieldSkill& fieldSkill) {}

}  // namespace ZoneServerLib::Messages::HitMessageExtensions
