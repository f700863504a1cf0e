// Items made from materials.
#include "zone/Items/FocItemInventory.h"

namespace ZoneServerLib::Components::Basic {

void FocItemInventory::CraftItemByWeb(int32_t craftId, int32_t count) {}

}  // namespace ZoneServerLib::Components::Basic
