// The family's storage, which all its characters share, and what the family shows of it.
#pragma once

#include <utility>

#include "base/Dict.h"
#include "base/Seq.h"
#include "zone/Items/Confirming.h"
#include "zone/Items/ItemInstance.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyStorage : public Confirming<FocFamilyStorage> {
 public:
  static constexpr std::string_view kLogger = "FocFamilyStorage";

  // The slots show stored items by their ids.
  void Load(const Seq<DbItemObject>& items, const Dict<int32_t, uint64_t>& displaySlots) {}
  void Store(const ItemPtr& item, int32_t stackCount) {}
  void Take(int32_t handle, int32_t stackCount) {}
  void Extend(int32_t increase) {}
  // 0 empties the slot.
  void DisplaySlotSet(int32_t slotIndex, int32_t storageItemHandle) {}
  // What the family shows to visitors, by slot.
  Seq<std::pair<int32_t, Ptr<IStorageItemInstance>>> GetDisplaySlots() { return {}; }
};

}  // namespace ZoneServerLib::Components::Family
