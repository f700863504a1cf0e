// Boxes that the web game service opens.
#include "zone/Items/FocItemInventory.h"

namespace ZoneServerLib::Components::Basic {

Promise<WebGameService::Contracts::CharItemUse::Response> FocItemInventory::UseItemBox(int32_t handle, const Seq<int32_t>& choices) {
  return nullptr;
}
Promise<WebGameService::Contracts::CharItemUseAll::Response> FocItemInventory::UseItemBoxAll(int32_t handle) { return nullptr; }
void FocItemInventory::LootBoxOpenRequest(int32_t lootboxId) {}

}  // namespace ZoneServerLib::Components::Basic
