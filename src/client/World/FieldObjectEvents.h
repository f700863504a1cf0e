// Applies the zone's reports of field objects to the client's. Reports of objects that aren't in view do nothing.
#pragma once

#include "client/Session/Client.h"

namespace Packet::Message {
struct PKS_ZC_FIELDOBJECT_ACTIONFSM;
struct PKS_ZC_FIELDOBJECT_ATTACK_HIT;
struct PKS_ZC_FIELDOBJECT_EQUIPMENTS;
struct PKS_ZC_FIELDOBJECT_EQUIPMENTS_COMPANION;
struct PKS_ZC_FIELDOBJECT_FACTION;
struct PKS_ZC_FIELDOBJECT_IES;
struct PKS_ZC_FIELDOBJECT_INFO;
struct PKS_ZC_FIELDOBJECT_LOOK;
struct PKS_ZC_FIELDOBJECT_MOVEFSM_RESET;
struct PKS_ZC_FIELDOBJECT_STANCE_INFO;
struct PKS_ZC_VIEW_REFRESH;
}  // namespace Packet::Message

namespace ClientLib {

// A new object, or one that is there already, which is brought up to date.
void FieldObjectEnter(Client& client, const Packet::Message::PKS_ZC_FIELDOBJECT_INFO& p);
void RefreshFieldObject(Client& client, const Packet::Message::PKS_ZC_VIEW_REFRESH& pks);
void FieldObjectAction(Client& client, Packet::Message::PKS_ZC_FIELDOBJECT_ACTIONFSM& pks);
void FieldObjectMoveFsmReset(Client& client, const Packet::Message::PKS_ZC_FIELDOBJECT_MOVEFSM_RESET& pks);
void FieldObjectLook(Client& client, const Packet::Message::PKS_ZC_FIELDOBJECT_LOOK& pks);
void FieldObjectEquipments(Client& client, const Packet::Message::PKS_ZC_FIELDOBJECT_EQUIPMENTS& pks);
void FieldObjectEquipmentCompanion(Client& client, const Packet::Message::PKS_ZC_FIELDOBJECT_EQUIPMENTS_COMPANION& pks);
void FieldObjectFaction(Client& client, const Packet::Message::PKS_ZC_FIELDOBJECT_FACTION& pks);
void FieldObjectStanceInfo(Client& client, const Packet::Message::PKS_ZC_FIELDOBJECT_STANCE_INFO& pks, const char* caller);
void FieldObjectAttackHit(Client& client, const Packet::Message::PKS_ZC_FIELDOBJECT_ATTACK_HIT& pks);
void FieldObjectDamage(Client& client, int32_t targetHandle, int32_t attackerHandle);
void FieldObjectUpdateIESProperty(Client& client, const Packet::Message::PKS_ZC_FIELDOBJECT_IES& pks);

}  // namespace ClientLib
