// Prepares a hit, a tick of damage or a buff before its target gets it. At fixed
// points the buffs, abilities and items of both sides may change the message.
#pragma once

#include <string_view>

#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting::BattleMsg {

// Each gives false for a message that is not to be delivered.
bool Presequence_HIT(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, HitMessage& msgBody);
bool Presequence_DOT(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, DOTMessage& msgBody);
bool Presequence_BUFF(Ptr<IMessageTarget> attacker, Ptr<FieldObject> defender, AddBuffMessage& message);
// The end of a hit and of a tick: the damage, the hate, the kill.
bool Presequence_Common(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, DamageMessage& msgBody);

// Steps of a hit.
bool CheckDodge(FieldObject& attacker, FieldObject& defender, HitMessage& msgBody);
bool CheckBlocking(FieldObject& attacker, FieldObject& defender, HitMessage& msgBody);
bool CheckCriticalHit(FieldObject& defender, HitMessage& msgBody);
// The boosts that the skill gives against who carries a buff or a tag.
void GetDamageBoostByBuffTag(FieldObject& attacker, FieldObject& defender, HitMessage& msgBody);
// Of a hit that does nothing, all factors but that of its element.
void ClearFactors(DamageMessage& msgBody);
// The damage that the target's defence leaves of the attack power.
double CalcDamageReduce(double attackPower, IMessageTarget& target, const DamageMessage& msgBody);

// The killer's and the victim's things hear of a death, the killer's also of the blow.
void NotifyDead(Ptr<FieldObject> killer, Ptr<FieldObject> victim, Ptr<DamageMessage> blow = {});

// An event of ApplyMsg for what belongs to one side.
void ApplyAttackBuffAndAbility(Ptr<FieldObject> sender, Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);
void ApplyDefenseBuffAndAbility(Ptr<FieldObject> sender, Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);
void ApplyAttackEquipment(Ptr<FieldObject> sender, Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);
void ApplyDefenseEquipment(Ptr<FieldObject> sender, Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);
void ApplyAttakEquipVidaru(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody);
void ApplyDefenseEquipVidaru(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody);
// All of the above for one side.
void ApplyAttack(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody);
void ApplyDefense(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody);
// Events of a buff for what belongs to its sender and its target, if a field object sends it.
void ApplyBuffMessage(Ptr<IMessageTarget> sender, Ptr<FieldObject> target, std::string_view senderId, std::string_view targetId,
                      AddBuffMessage& message);
// The attacker's own buffs, as the start and the end of its skills.
void ApplyAttackBuff(Ptr<FieldObject> attacker, std::string_view msgId, Ptr<MessageBase> msgBody);
// The skill object that the hit came from.
void ApplySkillObject(Ptr<FieldObject> attacker, Ptr<FieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody);

}  // namespace ZoneServerLib::Scripting::BattleMsg
