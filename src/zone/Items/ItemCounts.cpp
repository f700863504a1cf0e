// Stacks: counts that were won and used are sent to the service in portions, and partial stacks are merged.
#include <algorithm>

#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "rules/PureFormula/LocalRewardsLimitation.h"
#include "rules/ServiceCommon/PropNames.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/Confirm.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/FocLocalRewards.h"

namespace ZoneServerLib::Components::Basic {

using namespace ServiceCommon::IESNames;
namespace LocalRewardsLimitation = PureFormula::LocalRewardsLimitation;

// Counts on their way to the service.

Promise<> FocItemInventory::UpdateItemAdd(const ItemPtr& item, bool consumed) {
  // Sends one portion of the item's changed count, either the won or the used one as `consumed`
  // says. The returned promise settles once that portion has been answered.
  const auto client = Parent()->Client();
  if (!client) {
    Logger::Log::Error(kLogger, "m_parent.Client was null");
    return Promise<>::Resolved();
  }
  const int32_t count = item->TakeChangedCount(consumed);
  // With nothing new to send, the caller gets the promise of the item's last send, so waiting on
  // it still covers a portion that is under way.
  if (count == 0) return item->Stored;
  // Worked out before the send, so that the request and the handling of its answer use the same
  // value.
  const bool needLearn = NeedLearnFromItem(*item);
  const int32_t itemCount = LR_GetItemStackCount(LocalRewardsLimitation::GetItemType(*item->IES()->GetBaseClass()));
  const auto hold = Hold({item});
  const auto stored = [=](const Web::QueryAddCharacterItemCount::Response& answer) {
    // The count is marked as answered even if the hold yields no player. What follows in the
    // inventory needs the player.
    item->ChangedCountAnswered(count);
    if (const auto player = hold->End()) player->Items()->OnItemStored(*item, answer.LocalRewards, itemCount, needLearn);
  };
  // Undoes the change of the stack.
  const auto refused = [=] {
    item->ChangedCountAnswered(count);
    hold->End();
    // The stack was changed before the service was asked. With 3 won and the stack at 10, a
    // refusal brings it back to 7.
    item->StackCount(item->StackCount() - count);
  };
  // The promise is also kept in the item, where the early return above finds it on the next call.
  return item->Stored = client->PersistencyClient()
                            ->Send(Web::QueryAddCharacterItemCount{item->Guid(), item->ClassId(), count, consumed, needLearn, DungeonId()})
                            .Then(stored, refused)
                            .Catch([](const std::exception& error) { Logger::Log::Error(kLogger, "UpdateItemAdd - {0}", error.what()); });
}

Promise<> FocItemInventory::StoreCounts(const std::vector<ItemPtr>& items) {
  Seq<Promise<>> stored{empty};
  for (const ItemPtr& item : items) {
    // The won count goes out before the used one. With 2 stored, 5 won and 4 used, the service
    // goes from 2 to 7 to 3; the other way round it would have to take 4 from 2.
    UpdateItemAdd(item, false);
    // The service answers in order, so the promise of an item's last count stands for all.
    stored.Add(UpdateItemAdd(item, true));
  }
  return Promise<>::All(stored);
}

// Gathers the deletions, the cooldowns and the item counts into one promise, so that a caller can
// wait for the whole save. Without a client there is nothing to send to, and the promise is
// resolved at once.
Promise<> FocItemInventory::SaveData() {
  const auto client = Parent()->Client();
  if (!client) return Promise<>::Resolved();
  Seq<Promise<>> saves = deletions_;
  Dict<int32_t, int32_t> cooldowns{empty};
  for (const auto& [group, token] : m_tokens) {
    const auto row = IES::IESTableManager::GetClass("ItemCooldown", group);
    // What is left of the cooldown now: a duration of 60 that was started 45 ago leaves 15. Zero
    // or less means that it has run out, and it isn't stored.
    const double remaining = token.Duration - (GetEngine()->Timestamp() - token.LastUsageTime);
    if (row && row->GetBoolOrDefault("Save") && remaining > 0) cooldowns.Set(token.ClassId, static_cast<int32_t>(remaining));
  }
  // Also sends an empty list, else the service would keep the old ones.
  if (const auto service = client->PersistencyClient()) saves.Add(service->SendUnchecked(Web::QuerySaveGroupItemCooldown{cooldowns}));
  std::vector<ItemPtr> items;
  for (const auto& [handle, item] : m_items) items.push_back(item);
  saves.Add(StoreCounts(items));
  return Promise<>::All(saves);
}

// Hunted and collected items.

bool FocItemInventory::CreateItemByHuntAndCollect(std::string_view className, Vec2 dropPos, bool overstack, int32_t stackCount) {
  // False means an unknown class, missing reward data or no room in the bag. True can also mean
  // that a cap left nothing to create.
  const auto row = IES::IESTableManager::GetClass("Item", className);
  if (!row) return false;
  // The reward caps apply to local engines. Elsewhere the count asked for is used as it is.
  if (GetEngine()->IsLocal()) {
    const auto caps = IES::IESTableManager::GetTable("LocalRewards");
    auto rewards = Parent()->LocalRewards();
    const Str kind = LocalRewardsLimitation::GetItemType(*row);
    const int32_t level = Parent()->Level();
    // Without the table, the player's counters or a kind, no cap can be worked out, so nothing is
    // created.
    if (!caps || !rewards || kind.empty()) return false;
    if (kind == PropNames::Equip_Item.Text()) {
      if (LocalRewardsLimitation::CreateItem_Equip(*caps, rewards->Equip_Item(), level)) {
        rewards->AddEquipmentItem();
      } else {
        // Equipment isn't clamped but allowed or not. Zero leads to the successful return below,
        // without an item.
        stackCount = 0;
      }
    } else if (kind == PropNames::Material_Normal.Text()) {
      // The clamped count is what gets added to the counter and created. If 3 of 5 are still
      // allowed, both go by 3.
      stackCount = LocalRewardsLimitation::ClampMaterial_Normal(*caps, stackCount, rewards->Material_Normal(), level);
      rewards->AddMaterial_Normal(stackCount);
    } else {
      // Any kind that is neither equipment nor normal material is counted as rare material.
      stackCount = LocalRewardsLimitation::ClampMaterial_Rare(*caps, stackCount, rewards->Material_Rare(), level);
      rewards->AddMaterial_Rare(stackCount);
    }
  }
  // A reached cap isn't a failure.
  if (stackCount <= 0) return true;
  if (row->GetIntOrDefault(PropNames::MaxStackPerSlot) > 1) return OnReceiveCreateStackableItem(*row, stackCount, dropPos, overstack);
  int32_t created = 0;
  // Unstackable items are made one by one, and one that finds no room doesn't end the loop. If 1
  // of 3 fits, the result is still true.
  for (int32_t i = 0; i < stackCount; ++i) created += OnReceiveCreateItem(*row, 1, dropPos, overstack);
  return created > 0;
}

// Puts the whole count on the first stack that can take all of it, and never splits it. With a
// maximum of 100, 5 more fit on a stack of 95 but not on one of 98. If no stack fits, a new one is
// made. Stacks with a temporary guid or an open request are passed over.
bool FocItemInventory::OnReceiveCreateStackableItem(IESClass& itemClass, int32_t createdItemStackCount, Vec2 dropPosition,
                                                    bool isOverstack) {
  const int32_t max = itemClass.GetInt(PropNames::MaxStackPerSlot);
  if (const auto* stacks = itemsOfClass_.Find(itemClass.ClassId()))
    for (const ItemPtr& item : *stacks)
      if (!item->HasTemporaryGuid && !item->IsAwaitWebResponse() && item->StackCount() + createdItemStackCount <= max) {
        item->DropPosition = dropPosition;
        // `item` refers to an element of the list in itemsOfClass_. The copy keeps the item valid
        // during the call, whatever happens to that list.
        AddStackCount(ItemPtr(item), createdItemStackCount, true);
        return true;
      }
  return OnReceiveCreateItem(itemClass, createdItemStackCount, dropPosition, isOverstack);
}

// Takes a new slot for the item, so a full bag refuses it unless `isOverstack` is set.
bool FocItemInventory::OnReceiveCreateItem(IESClass& itemClass, int32_t stackCount, Vec2 dropPosition, bool isOverstack) {
  if (!isOverstack && GetInventoryCount() >= Parent()->ItemInventoryMaxSlots()) return false;
  const ItemPtr item = ItemFactory::CreateInstance(*GetEngine(), itemClass.ClassId());
  if (stackCount > 1) item->StackCount(stackCount);
  AddItem(item, {.Position = dropPosition, .SendOnAddedMessageToFoc = true});
  return true;
}

// Merging.

void FocItemInventory::UpdatePostStackCount() {
  // Starts at most one merge per call, and none while another is waiting for its answer.
  if (!m_changedInventory || isMerging_) return;
  // Cleared before the search, because the search sets it again for stacks that have to wait.
  // Clearing it afterwards would lose them.
  m_changedInventory = false;
  for (const auto& [classId, items] : itemsOfClass_) {
    // All items in the list share a class, so the first one tells whether they stack.
    if (items.size() < 2 || !items.front()->IsStackable()) continue;
    ItemPtr first;
    for (const ItemPtr& item : items) {
      if (item->StackCount() >= item->MaxStackCount()) continue;
      if (item->IsAwaitWebResponse() || item->HasChangedCount()) {
        // The service would merge the stacks without the counts that it hasn't been told yet.
        m_changedInventory = true;
      } else if (!first) {
        // The first partial stack becomes the target and the next one the source. Of stacks with
        // 100, 40 and 70 and a maximum of 100, the 100 is skipped and the 70 is merged into the
        // 40.
        first = item;
      } else {
        return MergeItemStackCount(item, first);
      }
    }
  }
}

// Asks the service to merge and changes the stacks when its answer arrives. Until then isMerging_
// keeps UpdatePostStackCount from starting another merge.
void FocItemInventory::MergeItemStackCount(const ItemPtr& srcItem, const ItemPtr& dstItem) {
  const auto client = Parent()->Client();
  if (!client) return;
  isMerging_ = true;
  const auto hold = Hold({srcItem, dstItem});
  // Shared by the answer and the error, since both have to clear isMerging_; otherwise no further
  // merge would start. Gives null if there is no player any more.
  const auto end = [hold]() -> Ptr<FocItemInventory> {
    const auto player = hold->End();
    auto self = player ? player->Items() : nullptr;
    if (self) self->isMerging_ = false;
    return self;
  };
  client->PersistencyClient()
      ->SendUnchecked(Web::QueryMergetCharacterItem{srcItem->Guid(), dstItem->Guid()})
      .Then([end](const Web::QueryMergetCharacterItem::Response& answer) {
        // Comes before the result is checked, so that a refused merge also ends the hold and
        // clears the flag.
        auto self = end();
        if (!self || answer.Result != Web::QueryMergetCharacterItem::Response::ErrorCode::Ok) return;
        for (const auto& [guid, count] : answer.UpdateItems)
          if (const ItemPtr item = self->GetByGuid(guid)) {
            self->SetStackCountByWeb(item, count);
            item->StackItemMerge = true;
            self->OnItemInfoUpdated(item);  // sent together with the removal, so that the client never shows too few
          }
        // A guid of 0 means that no stack was used up.
        if (answer.RemoveItem != 0) self->RemoveItemByHandle(IES::GUIDGroup::GetHandle(answer.RemoveItem));
      })
      .Catch([end](const std::exception& error) {
        Logger::Log::Error(kLogger, "MergeItemStackCount error - {0}", error.what());
        end();
      });
}

}  // namespace ZoneServerLib::Components::Basic
