// Inventories that all characters of the family share: counted items, the storage, buffs.
#pragma once

#include <optional>

#include "base/DateTime.h"
#include "base/Dict.h"
#include "client/Account/ItemInstance.h"

namespace ClientLib::Family {

class FamilyInfo;

// Items without instances, by class id.
class FamilyInventory {
 public:
  struct FamilyItemInstance {
    int32_t ClassId = 0, Count = 0;
    int32_t LastCount = 0;  // before the last change; 0 for a new one
  };

  void Load(const Dict<int32_t, int32_t>& items);
  void Update(int32_t familyItem, int32_t newValue);
  // 0 for those that it doesn't hold.
  int32_t GetCount(int32_t familyItem) const;
  Ptr<const FamilyItemInstance> Find(int32_t familyItem) const { return items_.Find(familyItem); }
  const OrderedMap<int32_t, FamilyItemInstance>& All() const { return items_; }
  void Clear() { items_.clear(); }

 private:
  OrderedMap<int32_t, FamilyItemInstance> items_;
};

class FamilyStorage {
 public:
  explicit FamilyStorage(FamilyInfo& info) : info_(info) {}

  // Keeps the one that has the handle already.
  void Add(const Ref<ItemInstance>& item) { items_.TryAdd(item->Handle, item); }
  void Remove(int32_t handle) { items_.Remove(handle); }
  Ref<ItemInstance> Find(int32_t handle) const;
  Ref<ItemInstance> FindByGuid(uint64_t guid) const;
  const OrderedMap<int32_t, Ref<ItemInstance>>& Items() const { return items_; }
  // The display slots stay.
  void Clear() { items_.clear(); }

  int32_t MaxStorageCount() const;

  // Which item each display stand of the house shows.
  void LoadStorageDisplaySlots(const Dict<int32_t, uint64_t>& slots);
  // 0 for none.
  void SetStorageDisplaySlot(int32_t slotIdx, int32_t storageItemHandle);
  Ref<ItemInstance> FindDisplaySlot(int32_t slotIdx) const;
  const OrderedMap<int32_t, int32_t>& DisplaySlots() const { return displaySlots_; }  // slot to handle

 private:
  FamilyInfo& info_;
  OrderedMap<int32_t, Ref<ItemInstance>> items_;
  OrderedMap<int32_t, int32_t> displaySlots_;
};

class FamilyBuffInstance final : public IESProxy {
 public:
  using IESProxy::IESProxy;
  int32_t RemainTime() const { return GetIntOrDefault("LifeTime"); }
  int32_t ExtraValue() const { return GetIntOrDefault("ExtraValue"); }
  // Null, with a line in the log, without such a row.
  static Ref<FamilyBuffInstance> Create(int32_t classId, int32_t handle);
};

class FamilyBuffInventory {
 public:
  base::Event<const Ref<FamilyBuffInstance>&> OnAddBuff, OnRemoveBuff;

  // In place of another one of its class.
  void Add(const Ref<FamilyBuffInstance>& buff);
  void Remove(const Ref<FamilyBuffInstance>& buff);
  Ref<FamilyBuffInstance> Find(int32_t classId) const;
  const OrderedMap<int32_t, Ref<FamilyBuffInstance>>& All() const { return buffs_; }
  // The buff that the game's token gives, or null.
  Ref<FamilyBuffInstance> GetToken() const { return Find(kToken); }
  bool TokenActivated() const { return static_cast<bool>(GetToken()); }
  // How many times the usual local play may grant.
  int32_t TokenMulLocalRewardValue() const;
  // Also drops the subscriptions to its events: listeners must subscribe again.
  void Clear();

 private:
  static constexpr int32_t kToken = 1001;

  OrderedMap<int32_t, Ref<FamilyBuffInstance>> buffs_;
};

}  // namespace ClientLib::Family

namespace ClientLib::Events {

// Counts that have changed, by class id.
struct FamilyItemUpdateArgs {
  Dict<int32_t, int32_t> FamilyItems;
};

}  // namespace ClientLib::Events
