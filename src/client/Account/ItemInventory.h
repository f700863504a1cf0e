// The character's items, with the cooldowns that groups of them share and the two potion slots. The zone alone changes
// what is in it.
#pragma once

#include <array>
#include <vector>

#include "base/Dict.h"
#include "base/OrderedMap.h"
#include "client/Account/ItemInstance.h"

namespace ClientLib {

ENUM(PotionSubCategory, int32_t, HealingPotion, SPPotion, FuryPotion, ManaPotion, ConcentratePotion, DivinePowerPotion, Buff, Max);
ENUM(PotionSlots, int32_t, PotionSlot1, PotionSlot2, Max);
ENUM(UsePotionResult, int32_t, Success, NoItem, MaxHP, MaxMP, Cooldown);

class ItemInventory {
 public:
  using Items = std::vector<Ref<ItemInstance>>;

  // The cooldown of one group, for the screens to draw.
  struct GroupItemCooldownToken {
    std::vector<Ref<IESClass>> items;  // the rows that share it
    bool usable = true;
    float fillAmount = 0;    // the part of the cooldown that is left
    float cooldownTime = 0;  // of the running cooldown or the next, in seconds
    Str cooldownLabel = "";  // the whole seconds left; empty when it can be used
    Ref<IESClass> cooldownIes;
    double lastUsageTime = 0;  // on the zone's clock
  };

  explicit ItemInventory(Client& client) : client_(client) {}

  // Tell the client of the change.
  void Add(const Ref<ItemInstance>& item);
  void Remove(const Ref<ItemInstance>& item);
  void OnUpdate(const Ref<ItemInstance>& item);
  void Clear();
  void Update(double elapsedTime);

  // In the order in which they came.
  auto begin() const { return items_.begin(); }
  auto end() const { return items_.end(); }
  int32_t Count() const { return static_cast<int32_t>(items_.size()); }
  int32_t InventoryCount() const;  // slots in use
  int32_t ItemInventoryMaxSlots() const;

  // Null if there is none; of several, the one that came first.
  Ref<ItemInstance> FindByHandle(int32_t handle) const;
  Ref<ItemInstance> FindByClassName(std::string_view className) const { return First(FindAllByClassName(className)); }
  Ref<ItemInstance> FindByClassId(int32_t classId) const { return First(FindAllByClassId(classId)); }
  // Good until the inventory changes.
  const Items& FindAllByClassName(std::string_view className) const;
  const Items& FindAllByClassId(int32_t classId) const;
  const Items& GetByType(ItemInstance::ItemTypes type) const;
  int32_t GetStackCountByClassName(std::string_view className) const { return GetStackCount(FindAllByClassName(className)); }
  int32_t GetStackCountByClassId(int32_t classId) const { return GetStackCount(FindAllByClassId(classId)); }

  // Cooldowns. An item without a group can always be used.
  const OrderedMap<Str, GroupItemCooldownToken>& GroupItemCooldownTokens() const { return cooldowns_; }
  Ptr<const GroupItemCooldownToken> FindGroupItemCooldownToken(std::string_view group) const { return cooldowns_.Find(group); }
  bool CheckItemCooldown(std::string_view group) const;
  void StartCooldown(std::string_view group);
  // Of the group of that item, which then runs for so many seconds.
  void SetGroupItemCooldown(int32_t classId, float cooldown);
  void ResetToken(std::string_view group);
  void GroupItemCooldownReset();

  // Ask the zone. False, and nothing asked, for an item that isn't here or can't be used now.
  bool UseConsumeItem(Ptr<ItemInstance> item);
  bool UseConsumeItemAll(Ptr<ItemInstance> item);
  bool UseItemBox(Ptr<ItemInstance> item, const Seq<int32_t>& choices);
  bool UseItemBoxAll(Ptr<ItemInstance> item);

  // Which items pay for an upgrade, and how many of each stack, by handle (UpgradeMaterials.cpp). False if they don't suffice; the maps
  // are absent where the tables name no cost, and those of an enchantment wherever its items don't suffice.
  bool FindReinforceMaterials(Ptr<const ItemInstance> mainItem, Dict<int32_t, int32_t>& handleCountDic) const;
  bool FindEnchantMaterials(Ptr<const ItemInstance> mainItem, int32_t fixedOptionCount, Dict<int32_t, int32_t>& enchantMaterials,
                            Dict<int32_t, int32_t>& fixedOptionMaterials) const;
  bool FindTranscendenceMaterials(Ptr<const ItemInstance> mainItem, Dict<int32_t, int32_t>& handleCountDic) const;
  bool FindAbilityLevelUpMaterials(Ptr<const IESClass> abilityClass, int32_t nextLevel, Dict<int32_t, int32_t>& handleCountDic) const;

  const std::array<Ref<ItemInstance>, 2>& GetPotionSlots() const { return potionSlots_; }
  Ref<ItemInstance> GetPotionSlot(PotionSlots slot) const;
  // As the player's behaviours know it; empty for a slot that there isn't.
  static Str GetPotionSlotName(int32_t index);
  // The slot that holds such a potion, or the empty text.
  Str GetPotionSlotName(PotionSubCategory category) const;
  void SetEquipPotionSlot(PotionSlots slot, const Ref<ItemInstance>& item);
  UsePotionResult UsePotionSlot(PotionSlots slot);

  bool CountChangeDetection = false, MaxSlotChangeDetection = false;  // what to look at in the next frame
  base::Event<int32_t, int32_t> InventorySlotChanged;                 // slots in use, capacity
  bool CheckItemCountChange();
  bool CheckMaximumSlotChange();

 private:
  static Ref<ItemInstance> First(const Items& items) { return items.empty() ? nullptr : items.front(); }
  static int32_t GetStackCount(const Items& items);
  void InitCooldownGroup();
  static void Reset(GroupItemCooldownToken& token);
  bool CanUse(Ptr<ItemInstance> item) const;

  Client& client_;
  Items items_;
  OrderedMap<int32_t, Ref<ItemInstance>> byHandle_;
  OrderedMap<int32_t, Items> byClass_;
  std::array<Items, 4> byType_;
  OrderedMap<Str, GroupItemCooldownToken> cooldowns_;
  std::array<Ref<ItemInstance>, 2> potionSlots_;
  int32_t prevInventoryCount_ = 0, prevInventoryMaxSlot_ = 0;
};

}  // namespace ClientLib
