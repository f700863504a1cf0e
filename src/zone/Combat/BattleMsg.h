// Prepares a hit, a tick of damage or a buff before its target gets it. At fixed
// points the buffs, abilities and items of both sides may change the message.
#pragma once

#include <string_view>

#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting::BattleMsg {

// Each returns false for a message that is not to be delivered.
bool Presequence_HIT(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, HitMessage& msgBody);
bool Presequence_DOT(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, DOTMessage& msgBody);
bool Presequence_BUFF(Ptr<IMessageTarget> attacker, Ptr<FieldObject> defender, AddBuffMessage& message);
// The last steps of a hit and of a tick: the damage, the hate, the kill.
bool Presequence_Common(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, DamageMessage& msgBody);

// Steps of a hit.
bool CheckDodge(FieldObject& attacker, FieldObject& defender, HitMessage& msgBody);
bool CheckBlocking(FieldObject& attacker, FieldObject& defender, HitMessage& msgBody);
bool CheckCriticalHit(FieldObject& defender, HitMessage& msgBody);
// Adds the skill's boosts against targets with certain buffs or tags.
void GetDamageBoostByBuffTag(FieldObject& attacker, FieldObject& defender, HitMessage& msgBody);
// For a hit without effect: clears all factors except that of its element.
void ClearFactors(DamageMessage& msgBody);
// The damage that the target's defence leaves of the attack power.
double CalcDamageReduce(double attackPower, IMessageTarget& target, const DamageMessage& msgBody);

// Reports a death to the buffs, abilities and items of the killer and the victim, and to the killer's also the hit.
void NotifyDead(Ptr<FieldObject> killer, Ptr<FieldObject> victim, Ptr<DamageMessage> blow = {});

// Pass an event of ApplyMsg to buffs and abilities, equipment or the kupole of one side.
void ApplyAttackBuffAndAbility(Ptr<FieldObject> sender, Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);
void ApplyDefenseBuffAndAbility(Ptr<FieldObject> sender, Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);
void ApplyAttackEquipment(Ptr<FieldObject> sender, Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);
void ApplyDefenseEquipment(Ptr<FieldObject> sender, Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);
void ApplyAttakEquipVidaru(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody);
void ApplyDefenseEquipVidaru(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody);
// All of the above for one side.
void ApplyAttack(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody);
void ApplyDefense(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody);
// Passes events of a buff to the buffs, abilities and items of its sender, if that is a field object, and of its target.
void ApplyBuffMessage(Ptr<IMessageTarget> sender, Ptr<FieldObject> target, std::string_view senderId, std::string_view targetId,
                      AddBuffMessage& message);
// Passes the start and the end of the attacker's skills to its buffs.
void ApplyAttackBuff(Ptr<FieldObject> attacker, std::string_view msgId, Ptr<MessageBase> msgBody);
// Passes the event to the skill object that the hit came from.
void ApplySkillObject(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody);

}  // namespace ZoneServerLib::Scripting::BattleMsg
