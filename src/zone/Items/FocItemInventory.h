// A character's items: it carries, wears, uses, sells and improves them. Items won or
// used up change here at once and reach the web game service within a second or so; all
// else the service confirms first.
#pragma once

#include <memory>
#include <vector>

#include "base/Dict.h"
#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "base/Sym.h"
#include "foundation/Util/Clock.h"
#include "rules/GameCommon/Enums.h"
#include "services/WebGameService/Equipment.h"
#include "services/WebGameService/Items.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Fwd.h"
#include "zone/Items/Confirming.h"
#include "zone/Items/ItemInstance.h"

namespace Packet::Message {
struct PKS_CZ_CARD_ITEM_EQUIP;
struct PKS_CZ_CARD_ITEM_FUSION;
struct PKS_CZ_CARD_ITEM_UNEQUIP;
struct PKS_CZ_CHANGE_CUSTOMIZE;
struct PKS_CZ_ITEMS_SELL;
struct PKS_CZ_ITEM_ENCHANT;
struct PKS_CZ_ITEM_LEVEL_UP;
struct PKS_CZ_ITEM_REINFORCE;
struct PKS_CZ_ITEM_SELL;
struct PKS_CZ_ITEM_TRANSCENDENCE;
}  // namespace Packet::Message

namespace ZoneServerLib::Components::Basic {

class FocItemInventory : public Confirming<FocItemInventory>, public ILeaveWorldProcess {
 public:
  static constexpr std::string_view kLogger = "FocItemInventory";

  // Options for a new item. By default the service confirms it and the client is told.
  struct Adding {
    bool Save = true, Sync = true;
    Vec2 Position;  // the place where the item was won
    bool SendOnAddedMessageToFoc = false;
    bool NoEffect = false;
  };
  struct GroupItemCooldownToken {
    double LastUsageTime = 0, Duration = 0;  // seconds of the engine's clock
    int32_t ClassId = 0;                     // the item that was used last
  };

  FocItemInventory();
  ~FocItemInventory();

  // Lookups. Null if there is none.
  ItemPtr Get(int32_t handle) const;
  ItemPtr GetByGuid(uint64_t guid) const;
  ItemPtr FindItemByClassName(std::string_view className) const;
  std::vector<ItemPtr> FindItemsByClassName(std::string_view className, const Func<bool(ItemInstance&)>& predicate = {}) const;
  const OrderedMap<int32_t, ItemPtr>& GetItems() const { return m_items; }
  // Slots in use.
  int32_t GetInventoryCount() const;
  // The count of items of a kind of local rewards.
  int32_t LR_GetItemStackCount(std::string_view itemType) const;
  // Null if the slot is empty.
  Ptr<ItemInstance> GetEquipItem(int32_t slotid);
  Seq<Ptr<ItemInstance>> EnumerateItems();
  Seq<Ptr<ItemInstance>> EnumerateEquippedItems();
  // The equipment that shows on the character's model.
  Seq<GameCommon::EquippedItemInfo> CustomizeEquippedItems();
  int32_t GetItemStackCount(std::string_view className, const Func<bool(ItemInstance&)>& predicate = {});

  // Adding and removing.
  void LoadItem(const ItemPtr& item);
  void AddItem(const ItemPtr& item, const Adding& how);
  void AddItems(const Seq<DbItemObject>& items, bool save, bool sendOnAddedMessageToFoc);
  void RemoveItem(const ItemPtr& item, bool save, bool sync);
  ItemPtr RemoveItemByHandle(int32_t handle);
  // Removes items that the service has removed.
  void RemoveItems(const Seq<uint64_t>& items);
  void SetStackCount(const ItemPtr& item, int32_t stackCount);
  void AddStackCount(const ItemPtr& item, int32_t addCount, bool byHuntOrCollect);

  // Takes over the counts in the service's answer. They lack the changes that it hasn't been told yet.
  void SetStackCountByWeb(const ItemPtr& item, int32_t stackCount);
  void SetStackCountsByWeb(const Dict<uint64_t, int32_t>& counts);
  void SetPropsByWeb(const ItemPtr& item, const Dict<Str, int32_t>& props);
  void ReflectionUpdateItem(const Ref<DbIESObject>& updateItem);
  void ReflectionDeleteItem(const Ref<DbIESObject>& deleteItem);
  void ReflectionItems(const Seq<DbItemObject>& created, const Seq<DbItemObject>& updated, bool sendOnAddedMessageToFoc);

  // Sending won and used counts to the service (ItemCounts.cpp).
  Promise<> UpdateItemAdd(const ItemPtr& item, bool consumed);
  // Settles when the service knows all counts of the items, won and used. Requests about a stack wait for it.
  Promise<> StoreCounts(const std::vector<ItemPtr>& items);
  Promise<> SaveData() override;
  // Adds hunted or collected items. In the client the limits of local rewards cut the count. False for an unknown item.
  bool CreateItemByHuntAndCollect(std::string_view className, Vec2 dropPos = {}, bool overstack = true, int32_t stackCount = 1);

  // Equipment (ItemEquipment.cpp). `save` tells the service, `sync` the clients.
  GameCommon::EquipResponse EquipItem(int32_t itemHandle, int32_t slotIndex, bool save, bool sync);
  GameCommon::EquipResponse Equip(int32_t slotId, const ItemPtr& item, bool save);
  bool UnEquipItem(int32_t slotIndex);
  // False if the slot is empty, or its item can't be taken off now.
  bool Unequip(int32_t slotId, bool save);
  ItemPtr GetEquipSlot(int32_t slotId) const;
  const OrderedMap<int32_t, ItemPtr>& GetEquippedSlots() const { return m_equipSlots; }
  // The first free slot that the item fits, else -1.
  int32_t FindEquipableSlotIndex(const ItemPtr& item) const;
  void AddEquipItemBuff(int32_t slot, Ptr<IESTable> itemOptionTable = {});
  void RemoveAllEquipItemBuff();
  // Sums up the options of the equipment.
  void ReCalc();

  // Cards in equipment (ItemCards.cpp).
  void CardEquipped(const ItemPtr& item, uint64_t guid, int32_t classId, int32_t level);
  void CardUnequipped(const ItemPtr& item, uint64_t cardGuid);
  void EquipCardByWeb(const Packet::Message::PKS_CZ_CARD_ITEM_EQUIP& request);
  void UnequipCardByWeb(const Packet::Message::PKS_CZ_CARD_ITEM_UNEQUIP& request);
  // Passes a battle event, one of ApplyMsg, to every active card.
  void Apply(Ptr<FieldObject> target, std::string_view msgId, Ptr<MessageBase> msgBody);

  // Use and cooldowns (ItemUse.cpp).
  GameCommon::ItemUseResponse UseItem(int32_t handle);
  GameCommon::ItemUseResponse UseItemAll(int32_t handle);
  void SetItemCooldown(const Seq<WebGameService::Contracts::Models::Persistency::CooldownData>& itemCooldowns);
  bool IsItemCooldownPassed(ItemInstance& item);
  // Seconds left, below 0 if it has passed.
  double GetGroupItemCooldown(ItemInstance& item);
  void ResetGroupItemCooldown(ItemInstance& item);

  // Boxes (ItemBoxes.cpp).
  virtual Promise<WebGameService::Contracts::CharItemUse::Response> UseItemBox(int32_t handle, const Seq<int32_t>& choices);
  virtual Promise<WebGameService::Contracts::CharItemUseAll::Response> UseItemBoxAll(int32_t handle);
  void LootBoxOpenRequest(int32_t lootboxId);

  // Trade and looks (ItemTrade.cpp, ItemCustomize.cpp). These and all that follow answer the client themselves.
  void ItemSellByWeb(const Packet::Message::PKS_CZ_ITEM_SELL& request);
  void ItemsSellByWeb(const Packet::Message::PKS_CZ_ITEMS_SELL& request);
  void Recycle(const Dict<int32_t, int32_t>& itemHandles);
  void ChangedCustomize(const Packet::Message::PKS_CZ_CHANGE_CUSTOMIZE& request);
  void BindUnlock(int32_t unlockItemHandle, int32_t targetItemHandle);
  void ExtendInventorySlotsByWeb(int32_t maxInvSlotId, int32_t increase);

  // Upgrades (ItemUpgrades.cpp, ItemFusion.cpp) and crafting (ItemCrafting.cpp).
  void EnchantItemByWeb(const Packet::Message::PKS_CZ_ITEM_ENCHANT& request);
  void ItemTranscendenceByWeb(const Packet::Message::PKS_CZ_ITEM_TRANSCENDENCE& request);
  void LevelUpItemByWeb(const Packet::Message::PKS_CZ_ITEM_LEVEL_UP& request);
  void ItemReinforceByWeb(const Packet::Message::PKS_CZ_ITEM_REINFORCE& request);
  void FusionItemByWeb(int32_t mainItemHandle, int32_t targetItemHandle);
  void FusionCardItemByWeb(const Packet::Message::PKS_CZ_CARD_ITEM_FUSION& request);
  void CraftItemByWeb(int32_t craftId, int32_t count);
  // Call it after an improvement: updates computed properties and the packets of the item.
  void ItemUpdated(const ItemPtr& item);
  void OnItemInfoUpdated(const ItemPtr& item);

  // For an item that needs an update in the next frame.
  void Wake(int32_t handle) { awake_.push_back(handle); }

  void OnAdded() override;
  void OnUpdate(double elapsedTime) override;
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;
  void OnDispose() override;

 private:
  // Kinds of requests. At most one of each may be under way.
  enum class Kind {
    Fusion,
    CardFusion,
    Transcendence,
    Enchant,
    LevelUp,
    Reinforce,
    Craft,
    CardEquip,
    CardUnequip,
    Sell,
    SellItems,
    Recycle,
    LootBox,
    Customize,
    BindUnlock,
    ExtendSlots,
  };

  // Also logs it if so.
  bool IsRunning(Kind kind, std::string_view operation) const;
  // Settles when the service knows of all items and money that the player pays.
  Promise<> StorePayment(const std::vector<ItemPtr>& items, int64_t price);

  bool Insert(const ItemPtr& item);
  GameCommon::ItemUseResponse UseOne(const ItemPtr& item);
  void OnItemConsumed(const ItemPtr& item);
  void CreateByWeb(const ItemPtr& item);
  void DeleteByWeb(const ItemPtr& item);
  // Quest events.
  void NotifyItem(std::string_view msgId, ItemInstance& item, int32_t count);
  void NotifyProgress(std::string_view msgId, ItemInstance& item);
  int32_t DungeonId() const;
  bool NeedLearnFromItem(ItemInstance& item) const;
  // Takes over the local rewards, and with `needLearn` the recipes, in the service's answer about an item.
  void OnItemStored(ItemInstance& item, const Ref<WebGameService::Contracts::LocalRewardsInfo>& localRewards, int32_t itemCount,
                    bool needLearn);

  // Asks the service to open one box or a whole stack, unless it is being opened.
  template <class Response>
  Promise<Response> OpenBox(int32_t handle, const char* logText, const Func<bool(ItemInstance&)>& accepts,
                            const Func<Promise<Response>(IPersistencyClient&, uint64_t guid)>& send);
  template <class Response>
  void ApplyBox(ItemInstance& box, const Response& answer);

  void Improved(const ItemPtr& item);
  void ResponseReinforce(const WebGameService::Contracts::CharEquipItemReinforce::Response& answer, const ItemPtr& item);

  void UpdatePostStackCount();
  void MergeItemStackCount(const ItemPtr& srcItem, const ItemPtr& dstItem);
  bool OnReceiveCreateStackableItem(IESClass& itemClass, int32_t createdItemStackCount, Vec2 dropPosition, bool isOverstack);
  bool OnReceiveCreateItem(IESClass& itemClass, int32_t stackCount, Vec2 dropPosition, bool isOverstack);

  // Takes the item off even while a request about it is under way.
  void TakeOff(int32_t slotId, bool save);
  void ItemEquippedChange(ItemInstance& item, bool equip);
  void AddEquipItemBuff(ItemInstance& item, Ptr<IESTable> itemOptionTable);
  std::vector<CardPtr> WorkingCards() const;
  void EquipCard(const CardPtr& card);
  void UnequipCard(int32_t classId, uint64_t guid);

  OrderedMap<int32_t, ItemPtr> m_items;                     // by handle
  OrderedMap<int32_t, std::vector<ItemPtr>> itemsOfClass_;  // the same by class id
  OrderedMap<int32_t, ItemPtr> m_equipSlots;
  OrderedMap<int32_t, CardPtr> m_equipCards;  // the active cards, by class id
  OrderedMap<Str, GroupItemCooldownToken> m_tokens;
  std::vector<int32_t> awake_, updated_;  // items to update in the next frame, and in this one
  Seq<Promise<>> deletions_{empty};       // deletions that the service hasn't confirmed yet

  const Ref<IESObject> itemOption_;  // the sums of the options of all equipment, a child of the character's object
  OrderedMap<Sym, int32_t> optionSums_;

  // Whether stacks have changed since the last attempt to merge some.
  bool m_changedInventory = false, isMerging_ = false;
  Util::Clock m_mergeItemUpdateTick{1};
};

}  // namespace ZoneServerLib::Components::Basic
