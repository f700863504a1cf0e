// Operations on the bodies of battle messages.
#pragma once

#include "zone/Contracts/Messages/BattleMessages.h"
#include "zone/Contracts/Messages/HitMessage.h"

namespace ZoneServerLib::Messages {

// Properties that a buff gets in place of its row's.
using BuffProps = Dict<Str, IESProperty>;

namespace AddBuffMessageExtensions {
inline void AddOverrideProperty(AddBuffMessage& message, std::string_view key, const IESProperty& value) {
  message.overrideProps.Set(key, value);
}
}  // namespace AddBuffMessageExtensions

namespace DamageMessageExtensions {

// Adds damage that clients show as a number of its own.
void AddExtraDamage(DamageMessage& message, int32_t extraDamage);
int32_t SumOfExtraDamages(const DamageMessage& message);
// Leaves 1 of the defender's HP. False if the damage doesn't kill anyway.
bool Survive(DamageMessage& message, double hp);
// The message's hit type with the flag of its damage type, of its weapon's and of its skill's attribute. A skill's
// attribute also gets the level 1 in the message.
GameCommon::HitType ConvertDamageTypeToHitType(const DamageMessage& message);
GameCommon::HitType ConvertWeaponAttributeToHitType(const DamageMessage& message);
GameCommon::HitType ConvertSkillAttributeToHitType(DamageMessage& message);
// Replaces all attributes of a hit that is on its way.
void ChangeAttribute(DamageMessage& message, GameCommon::ESkillAttribute attribute);

}  // namespace DamageMessageExtensions

namespace HitMessageExtensions {

inline void AddBuffOverrideProp(HitMessage& hit, std::string_view key, const IESProperty& value) { hit.buffOverrideProps.Set(key, value); }
// Completes a hit that a skill object's script made.
void OverrideSkillMessage(HitMessage& hit, int32_t handle, int32_t hitIndex, double delay, FocFieldSkill& fieldSkill);

}  // namespace HitMessageExtensions

}  // namespace ZoneServerLib::Messages
