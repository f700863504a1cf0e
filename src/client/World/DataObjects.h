// Applies the zone's reports of skills, items, buffs, quests and all other rows with properties.
#pragma once

#include <optional>

#include "client/Session/Client.h"

namespace Packet::Message {
struct PKS_ZC_CARD_SLOT;
struct PKS_ZC_IESOBJECT;
struct PKS_ZC_ITEM_EQUIP;
struct PKS_ZC_ITEM_UNEQUIP;
struct PKS_ZC_PROPERTY;
}  // namespace Packet::Message

namespace ClientLib {

// `invoke` raises the event for that kind of object; lists do it once at their end.
void IESObjectAdd(Client& client, int32_t ownerHandle, const Packet::Message::PKS_ZC_IESOBJECT& object, bool invoke);
void IESObjectUpdate(Client& client, int32_t ownerHandle, const Packet::Message::PKS_ZC_IESOBJECT& object, bool invoke);
void IESObjectRemove(Client& client, GameCommon::EIdspace idspace, int32_t ownerHandle, int32_t objHandle, int32_t objClassId, bool invoke);
void IESObjectInvoke(Client& client, GameCommon::EIdspace idspace);

void PlayerEquipItem(Client& client, const Packet::Message::PKS_ZC_ITEM_EQUIP& pks);
void PlayerUnequipItem(Client& client, const Packet::Message::PKS_ZC_ITEM_UNEQUIP& pks);
// The item may come later than its cards: they wait for it, 10 seconds at most.
void PlayerItemChangedSlot(Client& client, const Packet::Message::PKS_ZC_CARD_SLOT& pks);

// Of the first element with that id.
std::optional<double> ValueOf(const Seq<Packet::Message::PKS_ZC_PROPERTY>& properties, GameCommon::EPropId id);

// Runs `apply`, and logs its error, so that the other elements of a packet are applied all the same.
void Guarded(const Func<void()>& apply);

}  // namespace ClientLib
