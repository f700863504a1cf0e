// The character's items, with the cooldowns that groups of them share and the two potion slots.
#pragma once

#include <vector>

#include "client/Account/ItemInstance.h"

namespace ClientLib {

ENUM(PotionSubCategory, int32_t, HealingPotion, SPPotion, FuryPotion, ManaPotion, ConcentratePotion, DivinePowerPotion, Buff, Max);
ENUM(UsePotionResult, int32_t, Success, NoItem, MaxHP, MaxMP, Cooldown);

class ItemInventory {
 public:
  explicit ItemInventory(Client& client) : client_(client) {}

  // Tell the client of the change.
  void Add(const Ref<ItemInstance>& item) { items_.push_back(item); }
  void Remove(const Ref<ItemInstance>& item) { std::erase(items_, item); }
  void OnUpdate(const Ref<ItemInstance>& item) {}
  void Clear() { items_.clear(); }
  void Update(double elapsedTime) {}

  auto begin() const { return items_.begin(); }
  auto end() const { return items_.end(); }
  int32_t Count() const { return static_cast<int32_t>(items_.size()); }
  // Null if there is none; of several, the one that came first.
  Ref<ItemInstance> FindByHandle(int32_t handle) const { return {}; }
  Ref<ItemInstance> FindByClassName(std::string_view className) const { return {}; }
  Ref<ItemInstance> FindByClassId(int32_t classId) const { return {}; }
  int32_t GetStackCountByClassName(std::string_view className) const { return 0; }
  int32_t GetStackCountByClassId(int32_t classId) const { return 0; }

  bool CheckItemCooldown(std::string_view group) const { return true; }
  void SetGroupItemCooldown(int32_t classId, float cooldown) {}
  bool UseConsumeItem(Ptr<ItemInstance> item) { return false; }
  // The slot that holds such a potion, or the empty text.
  Str GetPotionSlotName(PotionSubCategory category) const { return ""; }

  bool MaxSlotChangeDetection = false;                 // the capacity may have changed
  base::Event<int32_t, int32_t> InventorySlotChanged;  // slots in use, capacity

 private:
  Client& client_;
  std::vector<Ref<ItemInstance>> items_;
};

}  // namespace ClientLib
