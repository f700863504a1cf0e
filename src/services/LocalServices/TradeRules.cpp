// What the player sells and makes, and what it puts into the family's storage and takes out
// again, as the stand-in keeps it.
#include <algorithm>

#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;

// What can be made, from the game's own tables: the ids are those of items.
struct Recipe {
  std::string_view Name;
  int32_t MaterialId, MaterialCount, Money, ResultId;
};
static constexpr Recipe kRecipes[] = {{"Potion", 40, 2, 5, 50}};

// Each brings its price.
static CharItemSellModel Sell(Account& account, uint64_t guid, int32_t count) {
  CharItemSellModel sale;
  sale.Result =
      FindItem(account, guid) ? CharItemSellModel::ResultCode::FailedOverStackCount : CharItemSellModel::ResultCode::FailedNullItem;
  if (count < 1 || !TakeItem(account, guid, count)) return sale;
  sale.Result = CharItemSellModel::ResultCode::Success;
  sale.SellMoney = Price * count;
  account.Family.CurrentGameMoney += sale.SellMoney;
  const DbItemObject* left = FindItem(account, guid);
  sale.Removed = !left;
  sale.CurrentStackCount = left ? left->StackCount() : 0;
  return sale;
}

// Moves them from one list to the other. Part of a stack becomes a new one; null, and nothing moved, if there are fewer.
static DbItemObject* Move(Seq<DbItemObject>& from, Seq<DbItemObject>& to, uint64_t guid, int32_t count, uint64_t newGuid) {
  for (size_t i = 0; i < from.size(); ++i) {
    if (from[i].Guid != guid) continue;
    DbItemObject moved = from[i];
    const int32_t left = moved.StackCount() - count;
    if (count < 1 || left < 0) return nullptr;
    if (left == 0) {
      from.RemoveAt(i);
    } else {
      from.Edit().begin()[i].StackCount(left);
      moved.StackCount(count);
      moved.Guid = newGuid;
    }
    return &to.Add(moved);
  }
  return nullptr;
}

void WebGameServer::AddTradeRules() {
  // Fills the stacks that have room, then makes new ones.
  const auto gain = [this](Account& account, int32_t classId, int32_t count, Seq<DbItemObject>& created, Seq<DbItemObject>& updated) {
    auto& items = account.Player().Items;
    for (DbItemObject& item : items.Edit()) {
      const int32_t added = item.ClassId == classId ? std::clamp(options_.MaxStack - item.StackCount(), 0, count) : 0;
      if (added == 0) continue;
      item.StackCount(item.StackCount() + added);
      updated.Add(item);
      count -= added;
    }
    while (count > 0) {
      DbItemObject item;
      item.Guid = NextGuid();
      item.ClassId = classId;
      item.Idspace = "Item";
      item.StackCount(std::min(count, options_.MaxStack));
      count -= item.StackCount();
      created.Add(items.Add(item));
    }
  };
  On<CharItemCraft>([gain](Account& account, const CharItemCraft& request) {
    using enum CharItemCraft::Response::ResultCode;
    CharItemCraft::Response answer;
    answer.Result = Failed;
    answer.GameMoney = account.Family.CurrentGameMoney;
    const auto* recipe = std::ranges::find(kRecipes, request.CraftName.view(), &Recipe::Name);
    if (recipe == std::end(kRecipes) || request.CraftCount < 1) return answer;

    const int64_t price = int64_t{recipe->Money} * request.CraftCount;
    int64_t missing = int64_t{recipe->MaterialCount} * request.CraftCount;
    Dict<uint64_t, int32_t> taken{empty};
    for (const DbItemObject& item : account.Player().Items) {
      if (item.ClassId != recipe->MaterialId || missing == 0) continue;
      missing -= taken.Set(item.Guid, static_cast<int32_t>(std::min<int64_t>(item.StackCount(), missing)));
    }
    answer.Result = missing > 0 ? FailedNotEnoughMaterial : answer.GameMoney < price ? FailedNotEnoughGold : Success;
    if (answer.Result != Success) return answer;

    Pay(account, static_cast<int32_t>(price));
    answer.GameMoney = account.Family.CurrentGameMoney;
    for (const auto& [guid, count] : taken) {
      TakeItem(account, guid, count);
      const DbItemObject* left = FindItem(account, guid);
      answer.ResultMatCounts.Set(guid, left ? left->StackCount() : 0);
    }
    Seq<DbItemObject> updated(empty);
    gain(account, recipe->ResultId, request.CraftCount, answer.CreatedResultItems, updated);
    for (const DbItemObject& item : updated) answer.UpdatedResultItems.Set(item.Guid, item.StackCount());
    return answer;
  });
  On<CharItemSell>([](Account& account, const CharItemSell& request) {
    const CharItemSellModel sale = Sell(account, request.ItemGuid, request.Count);
    CharItemSell::Response answer;
    answer.Result = static_cast<CharItemSell::Response::ResultCode>(sale.Result);
    answer.GameMoney = account.Family.CurrentGameMoney;
    answer.Removed = sale.Removed;
    answer.UpdateStackCount = sale.CurrentStackCount;
    return answer;
  });
  On<CharItemsSell>([](Account& account, const CharItemsSell& request) {
    CharItemsSell::Response answer;
    answer.Error = CharItemsSell::Response::ErrorCode::Ok;
    for (const CharItemModel& item : request.Items) answer.ItemResults.Set(item.Guid, Sell(account, item.Guid, item.Count));
    answer.GameMoney = account.Family.CurrentGameMoney;
    return answer;
  });
  On<FamilyStorageStore>([this](Account& account, const FamilyStorageStore& request) {
    FamilyStorageStore::Response answer;
    answer.Error = FamilyStorageStore::Response::ErrorCode::NotEnoughStackCount;
    const auto* moved = Move(account.Player().Items, account.Family.FamilyStorage, request.ItemGuid, request.StackCount, NextGuid());
    if (!moved) return answer;
    answer.Error = FamilyStorageStore::Response::ErrorCode::Ok;
    if (moved->Guid != request.ItemGuid) answer.NewStorageItem = Ref<DbItemObject>::New(*moved);
    return answer;
  });
  On<FamilyStorageTake>([this](Account& account, const FamilyStorageTake& request) {
    FamilyStorageTake::Response answer;
    answer.Error = FamilyStorageTake::Response::ErrorCode::NotEnoughStackCount;
    const auto* moved = Move(account.Family.FamilyStorage, account.Player().Items, request.StorageGuid, request.StackCount, NextGuid());
    if (!moved) return answer;
    answer.Error = FamilyStorageTake::Response::ErrorCode::Ok;
    answer.AddedItem = Ref<DbItemObject>::New(*moved);
    return answer;
  });
  On<FamilyStorageItemDisplay>([](Account& account, const FamilyStorageItemDisplay& request) {
    account.Family.FamilyStorageDisplaySlots.Set(request.SlotIdx, request.StorageItemGuid);
    return FamilyStorageItemDisplay::Response{FamilyStorageItemDisplay::Response::ErrorCode::Success, request.SlotIdx,
                                              request.StorageItemGuid};
  });
}

}  // namespace LocalServices
