// Damage without a hit: ticks of buffs, traps, forced deaths.
#pragma once

#include "rules/GameCommon/Fwd.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting::DOTHelper {

// Fills in the modifiers of both sides. The amount stays as it is.
void CreateDOTMessage(FieldObject& user, FieldObject& target, DOTMessage& msgBody);
// Without a sender or a target nothing happens.
void SendMessage(Ptr<FieldObject> sender, Ptr<FieldObject> target, DOTMessage& message);
// The target itself is the sender.
void SendMessage(Ptr<FieldObject> target, double trueDamage, int32_t attackerHandle, GameCommon::EDamageType damageType,
                 GameCommon::HitType hitType, GameCommon::ESkillAttribute attribute);
void Suicide(Ptr<FieldObject> sender, Ptr<FieldObject> target, GameCommon::EDamageType damageType);
inline void Suicide(Ptr<FieldObject> fo, GameCommon::EDamageType damageType) { Suicide(fo, fo, damageType); }

}  // namespace ZoneServerLib::Scripting::DOTHelper
