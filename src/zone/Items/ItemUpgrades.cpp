// Better equipment.
#include "zone/Items/FocItemInventory.h"

namespace ZoneServerLib::Components::Basic {

void FocItemInventory::EnchantItemByWeb(const Packet::Message::PKS_CZ_ITEM_ENCHANT& request) {}
void FocItemInventory::ItemTranscendenceByWeb(const Packet::Message::PKS_CZ_ITEM_TRANSCENDENCE& request) {}
void FocItemInventory::LevelUpItemByWeb(const Packet::Message::PKS_CZ_ITEM_LEVEL_UP& request) {}
void FocItemInventory::ItemReinforceByWeb(const Packet::Message::PKS_CZ_ITEM_REINFORCE& request) {}
void FocItemInventory::ItemUpdated(const ItemPtr& item) {}
void FocItemInventory::OnItemInfoUpdated(const ItemPtr& item) {}

}  // namespace ZoneServerLib::Components::Basic
