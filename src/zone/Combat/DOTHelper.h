// Damage that comes from no hit: ticks of buffs, traps, forced deaths.
#pragma once

#include "rules/GameCommon/Fwd.h"
#include "zone/Combat/Fwd.h"

namespace ZoneServerLib::Scripting::DOTHelper {

// Fills in what the damage depends on, from both sides. The amount stays as it is.
void CreateDOTMessage(IFieldChar& user, IFieldChar& target, DOTMessage& msgBody);
// Without a sender or a target nothing happens.
void SendMessage(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, DOTMessage& message);
// The target counts as its own sender.
void SendMessage(Ptr<IFieldObject> target, double trueDamage, int32_t attackerHandle, GameCommon::EDamageType damageType,
                 GameCommon::HitType hitType, GameCommon::ESkillAttribute attribute);
void Suicide(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, GameCommon::EDamageType damageType);
inline void Suicide(Ptr<IFieldObject> fo, GameCommon::EDamageType damageType) { Suicide(fo, fo, damageType); }

}  // namespace ZoneServerLib::Scripting::DOTHelper
