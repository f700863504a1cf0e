#include "rules/GameCommon/Enums.h"
#include "zone/Contracts/Scripting/IFieldObjectScript.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

void FieldObject::PostUpdate() {}
void FieldObject::Update(double dtSec, bool needToUpdate) {}
void FieldObject::LateUpdate(double dtSec, bool needToUpdate) {}
void FieldObject::SetStateTrigger(GameCommon::ACTIONFSMSTATE state) {}
void FieldObject::ScriptClass(std::shared_ptr<Scripting::IFieldObjectScript> value) {}
void FieldObject::OnReceiveScriptMsg(std::string_view msgId) {}
void FieldObject::OnReceiveScriptMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<ScriptMsgBase> msgBody) {}
void FieldObject::OnReceiveBattleMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void FieldObject::OnReceiveQuestMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}
void FieldObject::RecalcByQueue(const Seq<Str>& msgId) {}
void FieldObject::FOCreated() {}
void FieldObject::FOInitialized() {}
bool FieldObject::SendPacket(const Packet::PKS_BASE& pks) { return {}; }
void FieldObject::BroadcastPacket(const Packet::PKS_BASE& pks) {}
bool FieldObject::BroadcastPacket_InRange(const Packet::PKS_BASE& pks) { return {}; }
void FieldObject::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {}

}  // namespace ZoneServerLib
