/*
 * Keeps a character's items, indexed by handle and by class, and keeps the client, the quests and
 * the web game service in step with them. A new item enters through Insert, is reported to the
 * service under a temporary guid and takes the final one from the answer; a deletion waits for
 * that answer. Counts change here first, and a count from the service is corrected by what it
 * hasn't confirmed yet. The frame update handles the items that were woken, then the cards, and
 * merges stacks last.
 */
#include "zone/Items/FocItemInventory.h"

#include <algorithm>

#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/PureFormula/LocalRewardsLimitation.h"
#include "rules/ServiceCommon/PropNames.h"
#include "services/WebGameService/Progress.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/DataObject.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/CardInstance.h"
#include "zone/Items/Confirm.h"
#include "zone/Items/FocCraftInventory.h"
#include "zone/Items/FocFamilyCash.h"
#include "zone/Items/FocLocalRewards.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/FieldMap_Dungeon.h"
#include "zone/Quests/FocPlayWikiChecker.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
using namespace ServiceCommon::IESNames;

// The class row is created in code instead of being looked up in a table, so each inventory has a
// row of its own.
static Ref<IESObject> MakeItemOption() {
  const auto row = Ref<IESClass>::New();
  row->CustomTableId = "ItemOption";
  return Ref<IESObject>::New(row);
}

FocItemInventory::FocItemInventory() : itemOption_(MakeItemOption()) {}
FocItemInventory::~FocItemInventory() = default;

void FocItemInventory::OnAdded() { Parent()->IES()->AddChild(itemOption_); }

// Each item is detached from the inventory before it is disposed of. The other containers are
// emptied too, because they share the same items and would keep them alive.
void FocItemInventory::OnDispose() {
  for (const auto& [handle, item] : m_items) {
    item->Inventory(nullptr);
    item->Dispose();
  }
  m_items.clear();
  itemsOfClass_.clear();
  m_equipSlots.clear();
  m_equipCards.clear();
}

// Lookups.

ItemPtr FocItemInventory::Get(int32_t handle) const {
  const auto* item = m_items.Find(handle);
  return item ? *item : nullptr;
}
// Translates the guid into the handle, so no second index by guid is needed.
ItemPtr FocItemInventory::GetByGuid(uint64_t guid) const { return Get(IES::GUIDGroup::GetHandle(guid)); }

// Returns a copy of the matches, so the caller may add or remove items while walking it. An
// unknown class name gives an empty list, and without a predicate every item of the class matches.
std::vector<ItemPtr> FocItemInventory::FindItemsByClassName(std::string_view className, const Func<bool(ItemInstance&)>& predicate) const {
  std::vector<ItemPtr> found;
  const auto row = IES::IESTableManager::GetClass("Item", className);
  if (const auto* items = row ? itemsOfClass_.Find(row->ClassId()) : nullptr)
    for (const ItemPtr& item : *items)
      if (!predicate || predicate(*item)) found.push_back(item);
  return found;
}
ItemPtr FocItemInventory::FindItemByClassName(std::string_view className) const {
  const auto found = FindItemsByClassName(className);
  // Items of a class are kept in the order in which they were added, so this is the one held
  // longest.
  return found.empty() ? nullptr : found.front();
}

int32_t FocItemInventory::GetItemStackCount(std::string_view className, const Func<bool(ItemInstance&)>& predicate) {
  int32_t count = 0;
  for (const ItemPtr& item : FindItemsByClassName(className, predicate)) count += item->StackCount();
  return count;
}

// Looks at the first item of each class, since the others share its class and so its type. Lists
// emptied by removals stay in the index and are skipped. Stacks of 3 and 4 of one class and 5 of
// another class of the same type give 12.
int32_t FocItemInventory::LR_GetItemStackCount(std::string_view itemType) const {
  int32_t count = 0;
  if (itemType.empty()) return count;
  for (const auto& [classId, items] : itemsOfClass_)
    if (!items.empty() && PureFormula::LocalRewardsLimitation::GetItemType(*items.front()->IES()->GetBaseClass()) == itemType)
      for (const ItemPtr& item : items) count += item->StackCount();
  return count;
}

int32_t FocItemInventory::GetInventoryCount() const {
  static const Sym kInventoryOccupy{"InventoryOccupy"};
  int32_t count = 0;
  // An item without the property takes one slot. Three items with no value, 0 and 2 occupy 1 + 0 +
  // 2 = 3 slots.
  for (const auto& [handle, item] : m_items) count += item->GetIntOrDefault(kInventoryOccupy, 1);
  return count;
}

Seq<Ptr<ItemInstance>> FocItemInventory::EnumerateItems() {
  Seq<Ptr<ItemInstance>> items{empty};
  for (const auto& [handle, item] : m_items) items.Add(item.get());
  return items;
}
Seq<Ptr<ItemInstance>> FocItemInventory::EnumerateEquippedItems() {
  Seq<Ptr<ItemInstance>> items{empty};
  for (const auto& [handle, item] : m_items)
    if (item->IsEquipped()) items.Add(item.get());
  return items;
}

// Adding.

bool FocItemInventory::Insert(const ItemPtr& item) {
  if (m_items.contains(item->Handle())) {
    // The rejected item has the same handle as the one already held, so its lease is forgotten and
    // the inventory stays as it was.
    item->Lease().Forget();
    return false;
  }
  m_items.Add(item->Handle(), item);
  itemsOfClass_[item->ClassId()].push_back(item);
  item->Inventory(this);
  m_changedInventory = true;
  return true;
}

// For items that the service already has: unlike AddItem it stores nothing, sends no packet and
// raises no quest event.
void FocItemInventory::LoadItem(const ItemPtr& item) {
  if (Insert(item)) return item->OnLoaded(Parent());
  const auto client = Parent()->Client();
  Logger::Log::Debug(kLogger, "[{0}]{1} - FocItemInventory.LoadItem - Item with handle {2} is already added",
                     client ? client->FamilyName() : Str(), client ? client->CharacterName : Str(), item->Handle());
}

void FocItemInventory::AddItem(const ItemPtr& item, const Adding& how) {
  const auto player = Parent();
  if (!Insert(item)) return Logger::Log::Debug(kLogger, "FocItemInventory.AddItem - Item with handle {0} is already added", item->Handle());
  if (how.Save) CreateByWeb(item);
  if (how.Sync) {
    PKS_ZC_IESOBJECT_ADD add;
    add.ownerHandle = player->Handle();
    add.obj = item->GetAddPacket();
    // A default position means that no place was given, and then the client gets no drop
    // properties.
    if (how.Position != Vec2()) {
      add.obj->properties.Add({GameCommon::EPropId::dropX, static_cast<float>(how.Position.X)});
      add.obj->properties.Add({GameCommon::EPropId::dropY, static_cast<float>(how.Position.Y)});
    }
    if (how.NoEffect) add.obj->properties.Add({GameCommon::EPropId::NoEffect, 1});
    player->SendPacket(add);
  }
  // For a new item the quests get the whole stack as the count; SetStackCount later reports
  // differences.
  NotifyItem(QuestMsg::NotifyItemAdded, *item, item->StackCount());
  if (auto wiki = player->PlayWiki()) wiki->OnReceiveWikiMsg(PlayWikiMsg::ItemWiki, item->ClassName());
  item->OnAdded(player, how.SendOnAddedMessageToFoc);
}

void FocItemInventory::AddItems(const Seq<DbItemObject>& items, bool save, bool sendOnAddedMessageToFoc) {
  constexpr size_t kFewest = 3;  // this many or more go into one packet
  // Decided by the number of records, before it is known which of them are held already. Two
  // records go out as single packets; three go out as one list, even if one of them merely updates
  // a stack and two items are new.
  const bool asList = items.size() >= kFewest;
  PKS_ZC_IESOBJECT_ADD_LIST list;
  list.ownerHandle = Parent()->Handle();
  for (const DbItemObject& stored : items) {
    // The item may have been merged with a stack in the inventory.
    if (const ItemPtr held = GetByGuid(stored.Guid)) {
      SetStackCountByWeb(held, stored.StackCount());
      continue;
    }
    const ItemPtr item = ItemFactory::LoadInstance(*GetEngine(), stored);
    if (!item) continue;
    AddItem(item, {.Save = save, .Sync = !asList, .SendOnAddedMessageToFoc = sendOnAddedMessageToFoc});
    // Taken after AddItem, so the packet is made when the item's OnAdded has already run.
    if (asList) list.objects.Add(*item->GetAddPacket());
  }
  // Stays unsent if the records were all held already or couldn't be loaded.
  if (!list.objects.empty()) Parent()->SendPacket(list);
}

// Sends the item under its temporary guid and finishes when the answer brings the final one. The
// promise is kept in item->Stored. On failure the item is taken away from the player again.
void FocItemInventory::CreateByWeb(const ItemPtr& item) {
  const auto client = Parent()->Client();
  if (!client) return;
  // Determined before the request, and used again in the answer to decide whether recipes are
  // learned.
  const bool needLearn = NeedLearnFromItem(*item);
  const IES::GUID guid{item->Guid()};
  const auto hold = Hold({item});
  const auto stored = Ref<DbIESObject>::New();
  stored->Guid = guid.Value;
  stored->ClassId = item->ClassId();
  stored->Idspace = "Item";
  stored->Props = {{PropNames::StackCount.Text(), item->StackCount()}};
  item->Stored = client->PersistencyClient()
                     ->Send(Web::QueryCreateCharacterItem{needLearn, stored})
                     .Then([hold, item, guid, needLearn](const Web::QueryCreateCharacterItem::Response& answer) {
                       // Also if the player has gone: the item's deletion may be waiting for the id.
                       item->HasTemporaryGuid = !IES::GUIDGroup::UpdateGuid(guid, IES::GUID{answer.Guid});
                       // Both outcomes end the hold, and both must cope with a player who has left
                       // in the meantime.
                       const auto player = hold->End();
                       if (!player) return Logger::Log::Error(kLogger, "CreateCharacterItem - ClientDisposed");
                       auto& self = *player->Items();
                       if (item->HasTemporaryGuid) {
                         Logger::Log::Fatal(kLogger, "CreateCharacterItem - UpdateGuid fail, old:{0}, new:{1}", guid.Value, answer.Guid);
                         // An item that couldn't take over its final guid can't stay, so it is
                         // removed here and on the client without asking the service.
                         self.RemoveItemByHandle(item->Handle());
                       } else {
                         // Goes through SetPropsByWeb so that items won or used since the request
                         // was sent aren't lost.
                         self.SetPropsByWeb(item, answer.ItemProps);
                       }
                       const Str kind = PureFormula::LocalRewardsLimitation::GetItemType(*item->IES()->GetBaseClass());
                       // The total of the kind is counted after the item's properties were taken
                       // over, so it includes the corrected stack.
                       self.OnItemStored(*item, answer.LocalRewards, self.LR_GetItemStackCount(kind), needLearn);
                     })
                     .Catch([hold, item](const std::exception& error) {
                       Logger::Log::Error(kLogger, "CreateCharacterItem error - {0}", error.what());
                       const auto player = hold->End();
                       // The item may have been removed while the request was under way, and its
                       // handle may lead to another one, so the pointers are compared. Nothing is
                       // saved, because the service didn't confirm the item.
                       if (player && player->Items()->Get(item->Handle()) == item) player->Items()->RemoveItem(item, false, true);
                     });
}

void FocItemInventory::OnItemStored(ItemInstance& item, const Ref<Web::LocalRewardsInfo>& localRewards, int32_t itemCount, bool needLearn) {
  const Str kind = PureFormula::LocalRewardsLimitation::GetItemType(*item.IES()->GetBaseClass());
  auto rewards = Parent()->LocalRewards();
  // An empty kind means that the item doesn't fall under the limits of local rewards.
  if (localRewards && !kind.empty() && rewards) rewards->SyncByWeb(kind, *localRewards, itemCount);
  auto crafts = Parent()->CraftInventory();
  if (needLearn && crafts) crafts->AddRecipeFromItem(Seq<Str>{item.ClassName()});
}

bool FocItemInventory::NeedLearnFromItem(ItemInstance& item) const {
  auto crafts = Parent()->CraftInventory();
  return crafts && crafts->NeedLearnFromItem(Seq<Str>{item.ClassName()});
}

// Removing.

void FocItemInventory::RemoveItem(const ItemPtr& item, bool save, bool sync) {
  if (!item) {
    Logger::Log::Error(kLogger, "삭제할 아이템이 null. There is no item to remove.");
    throw ArgumentNullError("item");
  }
  // Compares the item itself and not just the handle, so a different item with the same handle
  // isn't removed by mistake.
  if (Get(item->Handle()) != item) return Logger::Log::Warn(kLogger, "없는 아이템 제거하려고 함. The item to remove isn't in the bag.");
  for (const auto& [slot, worn] : m_equipSlots)
    if (worn == item) {
      // Done while the item is still in the inventory. The loop ends right after it, since taking
      // the item off may change the map being walked.
      TakeOff(slot, save);
      break;
    }
  item->OnRemove();
  item->Inventory(nullptr);
  m_items.Remove(item->Handle());
  // Uses the class list that Insert filled; both indexes must always hold the same items.
  std::erase(itemsOfClass_[item->ClassId()], item);

  PKS_ZC_IESOBJECT_REMOVE remove;
  remove.ownerHandle = Parent()->Handle();
  remove.objHandle = item->Handle();
  remove.idspace = GameCommon::EIdspace::Item;
  if (save) {
    // Leaves the disposal to DeleteByWeb, which may have to wait for the item's final guid first.
    DeleteByWeb(item);
  } else {
    item->Dispose();
  }
  // Without sync the caller must inform the client and mark the inventory as changed, as
  // RemoveItems does once for its whole list.
  if (!sync) return;
  Parent()->SendPacket(remove);
  m_changedInventory = true;
}

// Doesn't tell the service, so it suits items that the service has removed or never stored. The
// returned item has already been disposed of.
ItemPtr FocItemInventory::RemoveItemByHandle(int32_t handle) {
  const ItemPtr item = Get(handle);
  if (item) RemoveItem(item, false, true);
  return item;
}

void FocItemInventory::RemoveItems(const Seq<uint64_t>& items) {
  if (items.empty()) return;
  PKS_ZC_IESOBJECT_REMOVE_LIST removes;
  Seq<PKS_ZC_IESOBJECT_REMOVE_LIST::Obj> removed{empty};
  for (const uint64_t guid : items) {
    const ItemPtr item = GetByGuid(guid);
    if (!item) continue;
    // Neither saved nor synced one by one: the service knows already, and the client gets a single
    // list below. Guids that aren't in the bag are skipped.
    RemoveItem(item, false, false);
    removed.Add({Parent()->Handle(), item->Handle(), item->ClassId()});
  }
  removes.RemoveList.Set(GameCommon::EIdspace::Item, removed);
  Parent()->SendPacket(removes);
  m_changedInventory = true;
}

// The item keeps its handle until the service is asked, because only then its final id is known.
void FocItemInventory::DeleteByWeb(const ItemPtr& item) {
  const auto client = Parent()->Client();
  if (!client) return item->Dispose();
  // Runs later, perhaps when the player has left the map or the server, so it keeps the client
  // alive and takes the dungeon's id now.
  const auto ask = [item, client = client->shared_from_this(), dungeonId = DungeonId()] {
    const uint64_t guid = item->Guid();
    item->Dispose();
    // Without a final id the item was never stored.
    return item->HasTemporaryGuid
               ? Promise<>::Resolved()
               : Promise<>(client->PersistencyClient()->Send(Web::QueryDeleteCharacterItem{guid, item->ClassId(), dungeonId}));
  };
  // Rebuilds the list from the deletions still under way, so that it doesn't grow without end.
  // With three deletions of which two have settled, one is kept and the new one makes two.
  Seq<Promise<>> pending{empty};
  for (const auto& deletion : deletions_)
    if (deletion.IsPending()) pending.Add(deletion);
  // Waits for the answer about the item's creation, if there is one to come, so that the guid read
  // in ask is the final one. The error is caught here so that a failed deletion doesn't fail those
  // who wait for the list.
  pending.Add(item->WhenAnswered().Then(ask).Catch(
      [](const std::exception& error) { Logger::Log::Error(kLogger, "DeleteCharacterItem error - {0}", error.what()); }));
  deletions_ = pending;
}

// Gives 0 outside a dungeon or without a map.
int32_t FocItemInventory::DungeonId() const {
  const auto map = Parent()->CurrentMap();
  const auto dungeon = map ? map->AsDungeonMap() : nullptr;
  return dungeon ? dungeon->DungeonClass()->ClassId() : 0;
}

// Stacks.

void FocItemInventory::NotifyItem(std::string_view msgId, ItemInstance& item, int32_t count) {
  ItemCountUpdateMessage message(item.ClassName(), count);
  Parent()->OnReceiveQuestMsg(Parent(), msgId, &message);
}

void FocItemInventory::NotifyProgress(std::string_view msgId, ItemInstance& item) {
  NotifyProgressMessage message;
  message.ClassNameOfTarget = item.ClassName();
  Parent()->OnReceiveQuestMsg(Parent(), msgId, &message);
}

// Quests get the difference, not the new total: going from 5 to 3 reports -2. An equal count does
// nothing at all, and a count of 0 doesn't remove the item here.
void FocItemInventory::SetStackCount(const ItemPtr& item, int32_t stackCount) {
  const int32_t added = stackCount - item->StackCount();
  if (added == 0) return;
  item->StackCount(stackCount);
  NotifyItem(QuestMsg::NotifyItemCountUpdated, *item, added);
  // Lets the periodic merge look at the stacks again.
  m_changedInventory = true;
}

void FocItemInventory::AddStackCount(const ItemPtr& item, int32_t addCount, bool byHuntOrCollect) {
  // Recorded before the count changes, so that it is already noted when the quest handlers run.
  if (byHuntOrCollect) item->ChangeStackCountByHunt(addCount);
  SetStackCount(item, item->StackCount() + addCount);
}

void FocItemInventory::SetStackCountByWeb(const ItemPtr& item, int32_t stackCount) {
  // With 10 from the service and an unconfirmed count of 3 the stack becomes 13; with -2 it
  // becomes 8. Taking over the plain 10 would undo those changes.
  SetStackCount(item, stackCount + item->UnconfirmedCount());
}

void FocItemInventory::SetStackCountsByWeb(const Dict<uint64_t, int32_t>& counts) {
  for (const auto& [guid, count] : counts)
    if (const ItemPtr item = GetByGuid(guid)) SetStackCountByWeb(item, count);
}

void FocItemInventory::SetPropsByWeb(const ItemPtr& item, const Dict<Str, int32_t>& props) {
  for (const auto& [name, value] : props) {
    // The stack count needs the correction for unconfirmed changes; other properties are taken
    // over as they are.
    if (name == PropNames::StackCount.Text()) {
      SetStackCountByWeb(item, value);
    } else {
      item->SetProp(name, value);
    }
  }
}

// Requests of the player.

bool FocItemInventory::IsRunning(Kind kind, std::string_view operation) const {
  if (!IsBusy(kind)) return false;
  const auto client = Parent()->Client();
  Logger::Log::Warn("ItemInventory", "{0} Function is Running. Over Request {1}:{2} player", operation,
                    client ? client->FamilyName() : Str(), client ? client->FamilyGuid : 0);
  return true;
}

// Combines the stacks and the money into one promise, so a request that follows it finds both up
// to date at the service. Without a cash component just the stacks are waited for.
Promise<> FocItemInventory::StorePayment(const std::vector<ItemPtr>& items, int64_t price) {
  auto cash = Parent()->FamilyCash();
  return cash ? Promise<>::All({StoreCounts(items), cash->StoreFor(price)}) : StoreCounts(items);
}

// Changes that the service made on its own.

void FocItemInventory::ReflectionUpdateItem(const Ref<DbIESObject>& updateItem) {
  if (!updateItem) return;
  // A record without a stack count stands for a single item, and an item that isn't in the bag is
  // ignored.
  if (const ItemPtr item = GetByGuid(updateItem->Guid)) SetStackCountByWeb(item, updateItem->GetOrDefault(PropNames::StackCount.Text(), 1));
}

void FocItemInventory::ReflectionDeleteItem(const Ref<DbIESObject>& deleteItem) {
  if (deleteItem) RemoveItemByHandle(IES::GUIDGroup::GetHandle(deleteItem->Guid));
}

void FocItemInventory::ReflectionItems(const Seq<DbItemObject>& created, const Seq<DbItemObject>& updated, bool sendOnAddedMessageToFoc) {
  // Not saved, since the service made these items itself. Any that are held already get their
  // count updated instead.
  AddItems(created, false, sendOnAddedMessageToFoc);
  for (const DbItemObject& stored : updated) {
    if (const ItemPtr item = GetByGuid(stored.Guid)) {
      SetStackCountByWeb(item, stored.StackCount());
    } else {
      Logger::Log::Error(kLogger, "ReflectionItems - not found handle, classId:{0}, guid:{1}", stored.ClassId, stored.Guid);
    }
  }
}

// Messages and the frame. The handlers that are called here may add and remove items.

void FocItemInventory::OnReceiveMsg(Ptr<IMessageTarget>, std::string_view msgId, Ptr<MessageBase>) {
  if (msgId != ServerMsg::enteredMap) return;
  // Iterates over a copy, because an item's handler may change m_items.
  std::vector<ItemPtr> items;
  for (const auto& [handle, item] : m_items) items.push_back(item);
  for (const ItemPtr& item : items) item->OnEnteredMap(Parent());
  for (const CardPtr& card : WorkingCards()) card->OnEnteredMap();
}

// The copy keeps the cards alive and the loop valid when a card's handler equips or unequips one.
std::vector<CardPtr> FocItemInventory::WorkingCards() const {
  std::vector<CardPtr> cards;
  for (const auto& [classId, card] : m_equipCards) cards.push_back(card);
  return cards;
}

void FocItemInventory::OnUpdate(double elapsedTime) {
  if (!awake_.empty()) {
    updated_.clear();
    // Items woken during this update land in the emptied awake_ and wait for the next frame, so
    // the loop can't run on forever. Swapping also reuses the memory of both lists.
    std::swap(awake_, updated_);
    PKS_ZC_IESOBJECT_UPDATE_LIST updates;
    for (size_t i = 0; i < updated_.size(); ++i) {
      const ItemPtr item = Get(updated_[i]);
      // The item may have been removed since it was woken.
      if (!item) continue;
      // The handle has left awake_, so an item that needs another update must be woken again.
      item->Update(*Parent(), elapsedTime);
      if (const auto packet = item->GetUpdatePacket()) updates.objects.Add(*packet);
    }
    updates.ownerHandle = Parent()->Handle();
    if (!updates.objects.empty()) Parent()->SendPacket(updates);
  }
  if (!m_equipCards.empty())
    for (const CardPtr& card : WorkingCards()) card->OnUpdate(elapsedTime);
  // Comes last, after the items and cards have had their update, because merging changes the
  // stacks they work on.
  if (m_mergeItemUpdateTick.Update(elapsedTime)) UpdatePostStackCount();
}

}  // namespace ZoneServerLib::Components::Basic
