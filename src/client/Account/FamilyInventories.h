// What all characters of the family share: counted items, the storage, buffs.
#pragma once

#include "base/Dict.h"
#include "client/Account/ItemInstance.h"

namespace ClientLib::Family {

class FamilyInfo;

class FamilyInventory {
 public:
  void Load(const Dict<int32_t, int32_t>& items) {}
  void Update(int32_t familyItem, int32_t newValue) {}
  // 0 for those that it doesn't hold.
  int32_t GetCount(int32_t familyItem) const { return 0; }
};

class FamilyStorage {
 public:
  explicit FamilyStorage(FamilyInfo& info) : info_(info) {}

  void Add(const Ref<ItemInstance>& item) {}
  void Remove(int32_t handle) {}
  Ref<ItemInstance> Find(int32_t handle) const { return {}; }
  void SetStorageDisplaySlot(int32_t slotIdx, int32_t storageItemHandle) {}
  // The capacity has changed.
  void Extend() {}
  void Clear() {}

 private:
  FamilyInfo& info_;
};

class FamilyBuffInstance final : public IESProxy {
 public:
  using IESProxy::IESProxy;
  int32_t RemainTime() const { return GetIntOrDefault("LifeTime"); }
  // Null, with a line in the log, without such a row.
  static Ref<FamilyBuffInstance> Create(int32_t classId, int32_t handle);
};

class FamilyBuffInventory {
 public:
  base::Event<const Ref<FamilyBuffInstance>&> OnAddBuff, OnRemoveBuff;

  void Add(const Ref<FamilyBuffInstance>& buff) {}
  void Remove(const Ref<FamilyBuffInstance>& buff) {}
  Ref<FamilyBuffInstance> Find(int32_t classId) const { return {}; }
  // The buff that the game's token gives, or null.
  Ref<FamilyBuffInstance> GetToken() const { return {}; }
  // How many times the usual local play may grant.
  int32_t TokenMulLocalRewardValue() const {
    const auto token = GetToken();
    return token ? token->GetIntOrDefault("MulLocalRewardValue", 1) : 1;
  }
  void Clear() {}
};

}  // namespace ClientLib::Family
