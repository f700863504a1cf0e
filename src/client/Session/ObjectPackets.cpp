#include "client/Control/SkillInstance.h"
#include "client/Session/Client.h"
#include "client/Session/ClientPacketDispatcher.h"
#include "client/World/DataObjects.h"
#include "client/World/FieldObject.h"
#include "client/World/FieldObjectEvents.h"
#include "client/World/FieldObjects.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Combat.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Item.h"
#include "wire/Packet/Message/Movement.h"
#include "wire/Packet/Message/Reward.h"
#include "wire/Packet/Message/Social.h"

namespace ClientLib::ClientPacketDispatchers {

using namespace Packet::Message;

// Rows with properties.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_IESOBJECT_ADD& pks) { IESObjectAdd(client_, pks.ownerHandle, *pks.obj, true); }
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_IESOBJECT_UPDATE& pks) { IESObjectUpdate(client_, pks.ownerHandle, *pks.obj, true); }
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_IESOBJECT_REMOVE& pks) {
  IESObjectRemove(client_, pks.idspace, pks.ownerHandle, pks.objHandle, pks.ObjClassId, true);
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_IESOBJECT_ADD_LIST& pks) {
  for (const auto& object : pks.objects) {
    updates_.Add(object.idspace);
    Guarded([&] { IESObjectAdd(client_, pks.ownerHandle, object, false); });
  }
  InvokeUpdated();
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_IESOBJECT_UPDATE_LIST& pks) {
  for (const auto& object : pks.objects) {
    updates_.Add(object.idspace);
    Guarded([&] { IESObjectUpdate(client_, pks.ownerHandle, object, false); });
  }
  InvokeUpdated();
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_IESOBJECT_REMOVE_LIST& pks) {
  for (const auto& [idspace, list] : pks.RemoveList) {
    updates_.Add(idspace);
    for (const auto& object : list)
      Guarded([&, kind = idspace] { IESObjectRemove(client_, kind, object.OwnerHandle, object.ObjHandle, object.ObjClassId, false); });
  }
  InvokeUpdated();
}

void ClientPacketDispatcher::InvokeUpdated() {
  for (const auto idspace : std::exchange(updates_, {})) Guarded([&, kind = idspace] { IESObjectInvoke(client_, kind); });
}

// Field objects.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_VIEW_REFRESH& pks) { RefreshFieldObject(client_, pks); }
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_INFO& pks) { FieldObjectEnter(client_, pks); }
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_LEAVE& pks) { client_.RemoveFieldObject(pks.handle); }
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_ACTIONFSM& pks) { FieldObjectAction(client_, pks); }
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_MOVE_INFO& pks) {
  if (const auto fo = client_.GetFieldObject(pks.handle)) fo->MoveEnqueue(pks);
}
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_FIXEDMOVE_INFO& pks) {
  if (const auto fo = client_.GetFieldObject(pks.Handle)) fo->SetFixedMoveInfo(pks);
}
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_MOVEFSM_RESET& pks) { FieldObjectMoveFsmReset(client_, pks); }
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_LOOK& pks) { FieldObjectLook(client_, pks); }
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_IES& pks) { FieldObjectUpdateIESProperty(client_, pks); }
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_ATTACK_HIT& pks) { FieldObjectAttackHit(client_, pks); }
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_EQUIPMENTS& pks) { FieldObjectEquipments(client_, pks); }
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_EQUIPMENTS_COMPANION& pks) { FieldObjectEquipmentCompanion(client_, pks); }
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_FACTION& pks) { FieldObjectFaction(client_, pks); }
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_STANCE_INFO& pks) {
  FieldObjectStanceInfo(client_, pks, "OnPacketReceive(PKS_ZC_FIELDOBJECT_STANCE_INFO)");
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_GUILD_INFO& pks) {
  const auto fo = client_.GetFieldObject(pks.Handle);
  if (!fo) return;
  fo->GuildName(pks.GuildName);
  fo->GuildEmblemIdx(pks.GuildEmblemIdx);
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_CUSTOMIZEINFO& pks) {
  if (const auto fo = client_.GetFieldObject(pks.handle)) fo->Customize = pks.rawString;
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_PARTNERID& pks) {
  const auto fo = client_.GetFieldObject(pks.Handle);
  if (!fo) return;
  fo->PartnerId = pks.PartnerID;
  fo->OnChangeRelation();
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_AGGRO_TABLE& pks) {
  if (const auto fo = client_.GetFieldObject(pks.Handle)) fo->AggroTable = pks.AggroTable;
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_FIELDOBJECT_BATTLE_ACTIVE& pks) { client_.IsBattle = pks.IsBattle; }
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_REWARD&) {
  if (client_.Player) client_.Player->NeedRefresh = true;
}
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_CARD_SLOT& pks) { PlayerItemChangedSlot(client_, pks); }

// For developers.

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_DEBUGMSG_FSM& pks) {
  const auto fo = client_.GetFieldObject(pks.handle);
  if (!fo) return;
  fo->NeedRefresh = true;
  fo->ServerActionFSM = pks.actionState;
  fo->ServerCasterState = pks.casterState;
}
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_DEBUGMSG_SKILLNAME& pks) {
  const auto fo = client_.GetFieldObject(pks.handle);
  if (!fo) return;
  fo->NeedRefresh = true;
  fo->ServerSkillNameForDebug = pks.skillName;
}
void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_DEBUGMSG_POSITION& pks) {
  const auto fo = client_.GetFieldObject(pks.handle);
  if (!fo) return;
  fo->NeedRefresh = true;
  fo->ServerPosForDebug = {pks.x, pks.y};
  fo->ServerTargetDestinationForDebug = {pks.destX, pks.destY, pks.destZ};
}

}  // namespace ClientLib::ClientPacketDispatchers
