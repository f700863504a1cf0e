// How scripts change HP, MP and places: each of these sends the target a battle message.
// Without a sender or a target nothing happens.
#pragma once

#include <string_view>

#include "rules/GameCommon/Fwd.h"
#include "zone/Combat/Fwd.h"

namespace ZoneServerLib::Scripting::FieldBattleMessage {

// Buffs and abilities of both may change a heal or call it off.
void HpHeal(Ptr<IFieldObject> target, double healPower, std::string_view skillName);
void HpHeal(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, double healPower, std::string_view skillName);
void HpHealByItem(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, double healPower, std::string_view itemSubcategory, int32_t itemGrade,
                  bool success);
void HpHealByItem(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, ItemHealMessage& message);
void MpHeal(Ptr<IFieldObject> self, double value, bool clientVisible);
void MpHeal(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, double value, bool clientVisible);
void MPReduce(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, double mpValue, bool clientVisible);

void KnockbackDirection(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, KnockbackMessage_Direction& message);
void KnockbackLocation(Ptr<IFieldObject> sender, Ptr<IFieldObject> target, KnockbackMessage_Location& message);

// Elemental hits add up until the defender burns, freezes ...
void DebuffStack(Ptr<IFieldObject> attacker, Ptr<IFieldObject> defender, int32_t stackValue, GameCommon::ESkillAttribute attribute);

}  // namespace ZoneServerLib::Scripting::FieldBattleMessage
