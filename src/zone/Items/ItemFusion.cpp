// One piece of equipment or card out of several.
#include "zone/Items/FocItemInventory.h"

namespace ZoneServerLib::Components::Basic {

void FocItemInventory::FusionItemByWeb(int32_t mainItemHandle, int32_t targetItemHandle) {}
void FocItemInventory::FusionCardItemByWeb(const Packet::Message::PKS_CZ_CARD_ITEM_FUSION& request) {}

}  // namespace ZoneServerLib::Components::Basic
