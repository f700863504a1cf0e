#include "zone/Combat/BattleMsg.h"

namespace ZoneServerLib::Scripting::BattleMsg {

bool Presequence_HIT(Ptr<IFieldObject> attacker, Ptr<IFieldObject> defender, HitMessage& msgBody) { return {}; }
bool Presequence_Common(Ptr<IFieldObject> attacker, Ptr<IFieldObject> defender, DamageMessage& msgBody) { return {}; }
bool CheckDodge(IFieldObject& attacker, IFieldObject& defender, HitMessage& msgBody) { return {}; }
bool CheckBlocking(IFieldObject& attacker, IFieldObject& defender, HitMessage& msgBody) { return {}; }
bool CheckCriticalHit(IFieldObject& defender, HitMessage& msgBody) { return {}; }
void GetDamageBoostByBuffTag(IFieldObject& attacker, IFieldObject& defender, HitMessage& msgBody) {}
double CalcDamageReduce(double attackPower, IMessageTarget& target, const DamageMessage& msgBody) { return {}; }
void ApplyAttackBuffAndAbility(Ptr<IMessageTarget> sender, Ptr<IMessageTarget> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void ApplyDefenseBuffAndAbility(Ptr<IMessageTarget> sender, Ptr<IMessageTarget> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void ApplyAttackEquipment(Ptr<IMessageTarget> sender, Ptr<IMessageTarget> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void ApplyDefenseEquipment(Ptr<IMessageTarget> sender, Ptr<IMessageTarget> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void ApplyAttakEquipVidaru(Ptr<IFieldObject> attacker, Ptr<IFieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void ApplyDefenseEquipVidaru(Ptr<IFieldObject> attacker, Ptr<IFieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void ApplyAttackBuff(Ptr<IFieldChar> attacker, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void ApplySkillObject(Ptr<IFieldObject> attacker, Ptr<IFieldObject> defender, std::string_view msgId, Ptr<MessageBase> msgBody) {}

}  // namespace ZoneServerLib::Scripting::BattleMsg
