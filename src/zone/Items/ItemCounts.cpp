#include "zone/Items/FocItemInventory.h"

namespace ZoneServerLib::Components::Basic {

Promise<> FocItemInventory::UpdateItemAdd(const ItemPtr& item, bool consumed) { return Promise<>::Resolved(); }
Promise<> FocItemInventory::StoreCounts(const std::vector<ItemPtr>& items) { return Promise<>::Resolved(); }
Promise<> FocItemInventory::SaveData() { return Promise<>::Resolved(); }
bool FocItemInventory::CreateItemByHuntAndCollect(std::string_view className, Vec2 dropPos, bool overstack, int32_t stackCount) {
  return false;
}
void FocItemInventory::UpdatePostStackCount() {}

}  // namespace ZoneServerLib::Components::Basic
