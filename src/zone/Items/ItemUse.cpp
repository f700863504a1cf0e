#include "zone/Items/FocItemInventory.h"

namespace ZoneServerLib::Components::Basic {

GameCommon::ItemUseResponse FocItemInventory::UseItem(int32_t handle) { return {}; }
GameCommon::ItemUseResponse FocItemInventory::UseItemAll(int32_t handle) { return {}; }
void FocItemInventory::SetItemCooldown(const Seq<WebGameService::Contracts::Models::Persistency::CooldownData>& itemCooldowns) {}
bool FocItemInventory::IsItemCooldownPassed(ItemInstance& item) { return true; }
double FocItemInventory::GetGroupItemCooldown(ItemInstance& item) { return {}; }
void FocItemInventory::ResetGroupItemCooldown(ItemInstance& item) {}

}  // namespace ZoneServerLib::Components::Basic
