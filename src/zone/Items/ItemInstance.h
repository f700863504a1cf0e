// An item: a live object over a row of "Item", in an inventory or on the ground. The
// zone knows it by its handle, which it keeps for life, the web game service by an id.
#pragma once

#include <memory>
#include <vector>

#include "base/DateTime.h"
#include "base/Seq.h"
#include "data/IES/MessageTarget.h"
#include "foundation/Util/Clock.h"
#include "foundation/Util/Range.h"
#include "foundation/Util/Vec2.h"
#include "zone/Fwd.h"
#include "zone/Items/AwaitsWeb.h"
#include "zone/Items/ChildLink.h"
#include "zone/Items/HandleLease.h"
#include "zone/Objects/PacketSyncCache.h"

namespace ZoneServerLib {

using CardPtr = std::shared_ptr<CardInstance>;

class ItemInstance final : public IMessageTarget, public AwaitsWeb, public std::enable_shared_from_this<ItemInstance> {
 public:
  // Whether the service must still give the item its final id.
  bool HasTemporaryGuid = true;
  // Settles when the service has stored the item, and the counts that were sent so far.
  Promise<> Stored = Promise<>::Resolved();
  // Makes the item's live object a child of the wearer's, whose formulas then sum it.
  ChildLink Worn;

  ItemInstance(GameEngine& engine, IESClass& row);
  ~ItemInstance();
  // Gives the handle back. The other values stay readable.
  void Dispose();

  // The item's type, from its row.
  ItemTypes ItemType() { return itemType_; }
  Str Category();
  Str ExtendType();
  bool IsStackable() { return MaxStackCount() > 1; }
  int32_t MaxStackCount();
  Util::Range<int32_t> EquipSlotRange() { return equipSlotRange_; }
  bool CanEquip() const { return equipSlotRange_.min != -1; }
  bool IsEquipped() { return isEquipped_; }
  void IsEquipped(bool value) { isEquipped_ = value; }
  // The character that last used, carried or got the item; only for items with a script.
  Ptr<FieldObject> User() { return user_; }

  // The service's id of the item; 0 if it has none.
  uint64_t Guid() const;
  HandleLease& Lease() { return lease_; }
  void Lease(HandleLease lease);

  // Stored values.
  int32_t StackCount();
  // Also reports an increase to achievements.
  void StackCount(int32_t value);
  void SetLevel(int32_t level, int32_t exp);
  void SetTranscendence(int32_t transcendence);
  void SetReinforce(int32_t reinforce);
  void SetExpireDateTime(DateTime expire);
  // Sets a property that the service stored. Computed properties stay as they are.
  void SetProp(std::string_view name, int32_t value);
  // Unset for an item without a time limit.
  std::optional<DateTime> GetExpireDateTime();
  bool IsExpired();
  DbItemObject ToDbItemObject();

  // Changes of the count that the service hasn't been told yet: won by hunting, and below 0 used up.
  int32_t ChangedCountByHunt() const { return changedCountByHunt_; }
  int32_t ChangedCountByConsumed() const { return changedCountByConsumed_; }
  bool HasChangedCount() const { return changedCountByHunt_ != 0 || changedCountByConsumed_ != 0; }
  void ChangeStackCountByHunt(int32_t addCount);
  void ChangeStackCountByConsumed(int32_t addCount);
  // Takes one of the two counts to send it to the service; ChangedCountAnswered follows with the answer.
  int32_t TakeChangedCount(bool consumed);
  void ChangedCountAnswered(int32_t count) { sentCount_ -= count; }
  // How much the stack differs from the service's count.
  int32_t UnconfirmedCount() const { return changedCountByHunt_ + changedCountByConsumed_ + sentCount_; }

  // Cards, in the order in which they came. Null if there is none.
  const std::vector<CardPtr>& Cards() const { return cards_; }
  CardPtr AddCardSlot(uint64_t guid, int32_t classId, int32_t level);
  CardPtr RemoveCardSlot(uint64_t guid);
  CardPtr GetCard(uint64_t guid) const;
  bool ContainCardSlot(uint64_t guid) const { return bool(GetCard(guid)); }
  // Whether no card, or not that one, is cooling down.
  bool CanUnequipCard() const;
  bool CanUnequipCard(uint64_t guid) const;

  // Calls of the script. They do nothing without one, and don't set the user.
  void OnCreate();
  void OnPostInit();
  GameCommon::ItemUseResponse OnUsed(Ptr<FieldObject> user);
  void OnTaken(Ptr<FieldObject> taker);
  void OnAdded(Ptr<FieldObject> owner, bool sendOnAddedMessageToFoc);
  void OnLoaded(Ptr<FieldObject> owner);
  void OnEnteredMap(Ptr<FieldObject> owner);
  void OnRecalcCp();
  void OnRemove();
  bool IsUsableWebItem(const Seq<int32_t>& choices);
  // Also checks whether the item has expired.
  void OnUpdate(Ptr<FieldObject> owner, double dt);

  // The inventory that updates the item, in frames in which it needs an update.
  void Inventory(FocItemInventory* value);
  void Update(FieldObject& owner, double dt);

  // Packets that tell the client of the item. The next update also says, once, where it was won or that stacks were merged.
  Ref<PKS_ZC_IESOBJECT> GetAddPacket();
  Ref<PKS_ZC_IESOBJECT> GetUpdatePacket();
  std::optional<Vec2> DropPosition;
  bool StackItemMerge = false;

 private:
  void SendItemAddMessages(int32_t count);
  void Wake();
  void UpdateCard(FieldObject& owner);

  GameEngine& engine_;
  FocItemInventory* inventory_ = nullptr;
  const ItemTypes itemType_;
  Util::Range<int32_t> equipSlotRange_;
  bool isEquipped_ = false, isCardSlotChanged_ = false, expireTimeCheck_ = false, updatesScript_ = false, isAwake_ = false;
  int32_t changedCountByHunt_ = 0, changedCountByConsumed_ = 0, sentCount_ = 0;
  Util::Clock autoSyncDbClock_{1};
  Ptr<FieldObject> user_;
  HandleLease lease_;
  std::vector<uint64_t> prevAddedGuids_;  // of the characters that have had the item
  std::vector<CardPtr> cards_;
  PacketSyncCache packetCache_;
  std::unique_ptr<Scripting::IItemScript> script_;
};

using ItemPtr = std::shared_ptr<ItemInstance>;

// Null, with a line in the log, if there is no such row.
namespace ItemFactory {

// A new item with a temporary id, which the service replaces.
ItemPtr CreateInstance(GameEngine& engine, int32_t classId);
ItemPtr CreateInstance(GameEngine& engine, std::string_view className);
// A new item on the ground, without an id.
ItemPtr CreateFieldItemInstance(GameEngine& engine, std::string_view className);
// An item with its stored values.
ItemPtr LoadInstance(GameEngine& engine, const DbItemObject& dbInfo);

}  // namespace ItemFactory

}  // namespace ZoneServerLib
