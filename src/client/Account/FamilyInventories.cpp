/*
 * Implements the family's shared item counts, its storage and its buffs, each on a map of its own.
 * The storage is keyed by handle, and its display slots hold handles rather than items, so
 * FindDisplaySlot looks the item up anew on each call. Adding or removing a buff changes the map
 * first and then raises the event, so listeners see the new state.
 */
#include "client/Account/FamilyInventories.h"

#include "client/Account/FamilyInfo.h"
#include "data/IES/GUID.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"

namespace ClientLib::Family {

using IES::IESTableManager::GetClass;

// Items.

void FamilyInventory::Load(const Dict<int32_t, int32_t>& items) {
  Clear();
  for (const auto& [classId, count] : items) items_[classId] = {classId, count};
}
void FamilyInventory::Update(int32_t familyItem, int32_t newValue) {
  // A count of 0 removes the entry, and with it the last count: going from 3 to 5 gives LastCount
  // 3, but going to 0 and then to 2 gives LastCount 0.
  if (newValue == 0) {
    items_.Remove(familyItem);
    return;
  }
  FamilyItemInstance& item = items_[familyItem];
  // The braces read the old item.Count before the assignment overwrites it.
  item = {familyItem, newValue, item.Count};
}
int32_t FamilyInventory::GetCount(int32_t familyItem) const {
  const auto* item = items_.Find(familyItem);
  return item ? item->Count : 0;
}

// The storage.

Ref<ItemInstance> FamilyStorage::Find(int32_t handle) const {
  const auto* item = items_.Find(handle);
  return item ? *item : nullptr;
}

// Items are keyed by handle, so this walks through the whole storage.
Ref<ItemInstance> FamilyStorage::FindByGuid(uint64_t guid) const {
  for (const auto& [handle, item] : items_)
    if (item->Guid == guid) return item;
  return nullptr;
}

// The property "StorageExtend" holds the class id of a row whose TotalAdd is added to the base: a
// Value of 60 and a TotalAdd of 20 give 80. Without the property nothing is added, and without the
// base row the base is 40.
int32_t FamilyStorage::MaxStorageCount() const {
  const auto standard = GetClass("FamilyStorage", "DefaultMaxCount");
  const int32_t* extension = info_.Props().Find("StorageExtend");
  const auto extended = extension ? GetClass("FamilyStorage", *extension) : nullptr;
  return (standard ? standard->GetIntOrDefault("Value") : 40) + (extended ? extended->GetIntOrDefault("TotalAdd") : 0);
}

// Slots are stored without a check that the item is there; FindDisplaySlot gives null for such a
// slot.
void FamilyStorage::LoadStorageDisplaySlots(const Dict<int32_t, uint64_t>& slots) {
  displaySlots_.clear();
  for (const auto& [slot, guid] : slots) displaySlots_[slot] = IES::GUIDGroup::ConvertHandle(IES::GUID{guid});
}
void FamilyStorage::SetStorageDisplaySlot(int32_t slotIdx, int32_t storageItemHandle) {
  if (storageItemHandle < 1) {
    displaySlots_.Remove(slotIdx);
  } else if (Find(storageItemHandle)) {
    displaySlots_[slotIdx] = storageItemHandle;
  } else {
    // The slot keeps what it showed before.
    Logger::Log::Warn("SetStorageDisplaySlot", "invalid storage item handle. {0}", storageItemHandle);
  }
}
Ref<ItemInstance> FamilyStorage::FindDisplaySlot(int32_t slotIdx) const {
  const int32_t* handle = displaySlots_.Find(slotIdx);
  return handle ? Find(*handle) : nullptr;
}

// Buffs.

Ref<FamilyBuffInstance> FamilyBuffInstance::Create(int32_t classId, int32_t handle) {
  const auto row = GetClass("FamilyBuff", classId);
  if (row) return Ref<FamilyBuffInstance>::New(row, handle);
  Logger::Log::Error("FamilyBuffInstance", "Create error - not found familyBuff : {0}", classId);
  return nullptr;
}

// The buff must not be null, so a result of Create has to be checked first. Replacing a buff
// raises OnAddBuff alone, with no OnRemoveBuff for the old one.
void FamilyBuffInventory::Add(const Ref<FamilyBuffInstance>& buff) {
  buffs_[buff->ClassId()] = buff;
  OnAddBuff(buff);
}
void FamilyBuffInventory::Remove(const Ref<FamilyBuffInstance>& buff) {
  const Ref<FamilyBuffInstance> removed = buff;  // the caller's may be the one in here
  // Goes by class id, so the stored buff of that class is removed even if it is another instance.
  buffs_.Remove(removed->ClassId());
  OnRemoveBuff(removed);
}
Ref<FamilyBuffInstance> FamilyBuffInventory::Find(int32_t classId) const {
  const auto* buff = buffs_.Find(classId);
  return buff ? *buff : nullptr;
}
int32_t FamilyBuffInventory::TokenMulLocalRewardValue() const {
  const auto token = GetToken();
  return token ? token->GetIntOrDefault("MulLocalRewardValue", 1) : 1;
}
void FamilyBuffInventory::Clear() {
  buffs_.clear();
  OnAddBuff.Clear();
  OnRemoveBuff.Clear();
}

}  // namespace ClientLib::Family
