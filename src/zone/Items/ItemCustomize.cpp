// New looks, items freed from their owner, and more room.
#include "zone/Items/FocItemInventory.h"

namespace ZoneServerLib::Components::Basic {

void FocItemInventory::ChangedCustomize(const Packet::Message::PKS_CZ_CHANGE_CUSTOMIZE& request) {}
void FocItemInventory::BindUnlock(int32_t unlockItemHandle, int32_t targetItemHandle) {}
void FocItemInventory::ExtendInventorySlotsByWeb(int32_t maxInvSlotId, int32_t increase) {}

}  // namespace ZoneServerLib::Components::Basic
