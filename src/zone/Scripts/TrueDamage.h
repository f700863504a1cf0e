// Damage that scripts deal besides a hit, and that no defence lessens.
#pragma once

#include <cmath>

#include "zone/Combat/DOTHelper.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Fwd.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Scripting {

// The amount travels in the TrueDamage field of a DOTMessage, and the attacker is named by handle.
inline void SendTrueDamage(FieldObject& owner, FieldObject& target, double damage, GameCommon::EDamageType damageType,
                           GameCommon::HitType hitType = GameCommon::HitType::NONE,
                           GameCommon::ESkillAttribute attribute = GameCommon::ESkillAttribute::None) {
  DOTMessage message;
  // Drops the fraction towards zero: 12.9 becomes 12, and 0.6 becomes 0, which is still sent.
  message.TrueDamage = std::trunc(damage);
  message.AttackerHandle = owner.Handle();
  message.damageType = damageType;
  message.hitType = hitType;
  message.SkillAttribute = attribute;
  DOTHelper::SendMessage(&owner, &target, message);
}

}  // namespace ZoneServerLib::Scripting
