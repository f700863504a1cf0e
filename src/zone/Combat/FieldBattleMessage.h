// How scripts change HP, MP and positions: each function sends the target a battle message.
// Without a sender or a target nothing happens.
#pragma once

#include <string_view>

#include "rules/GameCommon/Fwd.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting::FieldBattleMessage {

// Buffs and abilities of both sides may change a heal or cancel it.
void HpHeal(Ptr<FieldObject> target, double healPower, std::string_view skillName);
void HpHeal(Ptr<FieldObject> sender, Ptr<FieldObject> target, double healPower, std::string_view skillName);
void HpHealByItem(Ptr<FieldObject> sender, Ptr<FieldObject> target, double healPower, std::string_view itemSubcategory, int32_t itemGrade,
                  bool success);
void HpHealByItem(Ptr<FieldObject> sender, Ptr<FieldObject> target, ItemHealMessage& message);
void MpHeal(Ptr<FieldObject> self, double value, bool clientVisible);
void MpHeal(Ptr<FieldObject> sender, Ptr<FieldObject> target, double value, bool clientVisible);
void MPReduce(Ptr<FieldObject> sender, Ptr<FieldObject> target, double mpValue, bool clientVisible);

void KnockbackDirection(Ptr<FieldObject> sender, Ptr<FieldObject> target, KnockbackMessage_Direction& message);
void KnockbackLocation(Ptr<FieldObject> sender, Ptr<FieldObject> target, KnockbackMessage_Location& message);

// Elemental hits add up until the defender gets the ailment: Burning, Freeze ...
void DebuffStack(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, int32_t stackValue, GameCommon::ESkillAttribute attribute);

}  // namespace ZoneServerLib::Scripting::FieldBattleMessage
