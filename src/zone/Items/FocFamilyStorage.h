// The family's storage, which all its characters share, and the items on display for visitors.
#pragma once

#include <memory>
#include <utility>

#include "base/Dict.h"
#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "zone/Items/Confirming.h"
#include "zone/Items/ItemInstance.h"

namespace ZoneServerLib::Components::Family {

class StorageItemInstance;

class FocFamilyStorage : public Confirming<FocFamilyStorage> {
 public:
  static constexpr std::string_view kLogger = "FocFamilyStorage";

  FocFamilyStorage();
  ~FocFamilyStorage();

  // `displaySlots` has the ids of stored items by slot.
  void Load(const Seq<DbItemObject>& items, const Dict<int32_t, uint64_t>& displaySlots);
  // The following operations send the client the answer to its request themselves.
  void Store(const ItemPtr& item, int32_t stackCount);
  void Take(int32_t handle, int32_t stackCount);
  void Extend(int32_t increase);
  // 0 empties the slot.
  void DisplaySlotSet(int32_t slotIndex, int32_t storageItemHandle);
  // The items on display for visitors, by slot.
  Seq<std::pair<int32_t, Ptr<StorageItemInstance>>> GetDisplaySlots();
  const OrderedMap<int32_t, std::shared_ptr<StorageItemInstance>>& GetItems() const { return items_; }
  // Counts stacks, not pieces.
  int32_t MaxCount() const;

  void OnDispose() override;

 private:
  using StorageItemPtr = std::shared_ptr<StorageItemInstance>;
  enum class Kind { Store, Take, Extend, Display };

  StorageItemPtr Get(int32_t handle) const;
  int32_t CurrentExtendClassId() const;
  void Add(const StorageItemPtr& item);
  void Remove(const StorageItemPtr& item);
  void SetStackCount(StorageItemInstance& item, int32_t stackCount);
  void UpdateDisplayBuffs();

  OrderedMap<int32_t, StorageItemPtr> items_;         // by handle
  OrderedMap<int32_t, StorageItemPtr> displaySlots_;  // by slot
};

}  // namespace ZoneServerLib::Components::Family
