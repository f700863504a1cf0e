#include "zone/Items/FocItemInventory.h"

namespace ZoneServerLib::Components::Basic {

void FocItemInventory::CardEquipped(const ItemPtr& item, uint64_t guid, int32_t classId, int32_t level) {}
void FocItemInventory::CardUnequipped(const ItemPtr& item, uint64_t cardGuid) {}
void FocItemInventory::EquipCardByWeb(const Packet::Message::PKS_CZ_CARD_ITEM_EQUIP& request) {}
void FocItemInventory::UnequipCardByWeb(const Packet::Message::PKS_CZ_CARD_ITEM_UNEQUIP& request) {}
void FocItemInventory::Apply(Ptr<IFieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody) {}

}  // namespace ZoneServerLib::Components::Basic
