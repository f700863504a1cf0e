#include "rules/GameCommon/SkillData.h"
#include "zone/Items/FocItemInventory.h"

namespace ZoneServerLib::Components::Basic {

Ptr<IItemInstance> FocItemInventory::GetEquipItem(int32_t slotid) { return GetEquipSlot(slotid).get(); }
Seq<GameCommon::EquippedItemInfo> FocItemInventory::CustomizeEquippedItems() { return empty; }
ItemPtr FocItemInventory::GetEquipSlot(int32_t slotId) const {
  const auto* item = m_equipSlots.Find(slotId);
  return item ? *item : nullptr;
}
GameCommon::EquipResponse FocItemInventory::EquipItem(int32_t itemHandle, int32_t slotIndex, bool save, bool sync) { return {}; }
GameCommon::EquipResponse FocItemInventory::Equip(int32_t slotId, const ItemPtr& item, bool save) { return {}; }
bool FocItemInventory::UnEquipItem(int32_t slotIndex) { return {}; }
bool FocItemInventory::Unequip(int32_t slotId, bool save) { return {}; }
void FocItemInventory::TakeOff(int32_t slotId, bool save) {}
int32_t FocItemInventory::FindEquipableSlotIndex(const ItemPtr& item) const { return -1; }
void FocItemInventory::AddEquipItemBuff(int32_t slot, Ptr<IESTable> itemOptionTable) {}
void FocItemInventory::RemoveAllEquipItemBuff() {}
void FocItemInventory::ReCalc() {}

}  // namespace ZoneServerLib::Components::Basic
