// Sale and recycling.
#include "zone/Items/FocItemInventory.h"

namespace ZoneServerLib::Components::Basic {

void FocItemInventory::ItemSellByWeb(const Packet::Message::PKS_CZ_ITEM_SELL& request) {}
void FocItemInventory::ItemsSellByWeb(const Packet::Message::PKS_CZ_ITEMS_SELL& request) {}
void FocItemInventory::Recycle(const Dict<int32_t, int32_t>& itemHandles) {}

}  // namespace ZoneServerLib::Components::Basic
