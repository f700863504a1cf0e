// Selling items, putting them into the family's storage and taking them out again, and the
// room that it buys, as the stand-in keeps it.
#include "data/IES/IESTable.h"
#include "rules/PureFormula/Availability.h"
#include "rules/ServiceCommon/BarrackUtil.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;

// Each brings its price.
static CharItemSellModel Sell(WebGameServer& server, const GameData& data, Account& account, uint64_t guid, int32_t count) {
  CharItemSellModel sale;
  const DbItemObject* item = FindItem(account, guid);
  const auto* row = item ? data.Find("Item", item->ClassId) : nullptr;
  sale.Result = item ? CharItemSellModel::ResultCode::FailedOverStackCount : CharItemSellModel::ResultCode::FailedNullItem;
  if (!TakeItem(account, guid, count)) return sale;
  sale.Result = CharItemSellModel::ResultCode::Success;
  const int64_t price = row ? int64_t{row->Int("SellPrice")} * count : 0;
  sale.SellMoney = server.Give(account, {{.Kind = GoodsKind::GameMoney, .Count = price}}).GameMoney;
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
  On<CharItemSell>([this](Account& account, const CharItemSell& request) {
    const CharItemSellModel sale = Sell(*this, options_.Data, account, request.ItemGuid, request.Count);
    CharItemSell::Response answer;
    answer.Result = static_cast<CharItemSell::Response::ResultCode>(sale.Result);
    answer.GameMoney = account.Family.CurrentGameMoney;
    answer.Removed = sale.Removed;
    answer.UpdateStackCount = sale.CurrentStackCount;
    return answer;
  });
  On<CharItemsSell>([this](Account& account, const CharItemsSell& request) {
    CharItemsSell::Response answer;
    answer.Error = CharItemsSell::Response::ErrorCode::Ok;
    for (const CharItemModel& item : request.Items)
      answer.ItemResults.Set(item.Guid, Sell(*this, options_.Data, account, item.Guid, item.Count));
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
    // What leaves whole is no longer on display, also if it comes back.
    for (auto& [slot, shown] : account.Family.FamilyStorageDisplaySlots.Edit())
      if (shown == moved->Guid) shown = 0;
    answer.AddedItem = Ref<DbItemObject>::New(*moved);
    return answer;
  });
  On<FamilyStorageItemDisplay>([](Account& account, const FamilyStorageItemDisplay& request) {
    account.Family.FamilyStorageDisplaySlots.Set(request.SlotIdx, request.StorageItemGuid);
    return FamilyStorageItemDisplay::Response{FamilyStorageItemDisplay::Response::ErrorCode::Success, request.SlotIdx,
                                              request.StorageItemGuid};
  });
  On<FamilyStorageExtend>([this](Account& account, const FamilyStorageExtend& request) {
    using enum FamilyStorageExtend::Response::ErrorCode;
    using PureFormula::StorageUtil::ECost;
    FamilyStorageExtend::Response answer;
    const int32_t* extend = account.Family.Props.Find("StorageExtend");
    answer.CurrentExtend = extend ? *extend : 0;
    if (request.Increase < 1) return answer;
    int32_t price = 0, next = 0;
    const ECost cost =
        PureFormula::StorageUtil::GetCostTp(options_.Data.Table("FamilyStorage"), answer.CurrentExtend, request.Increase, price, next);
    answer.Result = cost != ECost::Ok ? AlreadyMax : PayCash(account, price) ? Ok : NotEnoughTP;
    if (answer.Result != Ok) return answer;
    account.Family.Props.Set("StorageExtend", answer.CurrentExtend = next);
    answer.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(*account.Family.CurrentCash);
    return answer;
  });
  On<ExtendInventorySlots>([this](Account& account, const ExtendInventorySlots& request) {
    using enum ExtendInventorySlots::Response::ResultCode;
    ExtendInventorySlots::Response answer;
    auto& props = account.Player().Props;
    const int32_t* current = props.Find("MaxInventorySlot");
    answer.MaxInventorySlotId = current ? *current : 1;
    int32_t price = 0, next = 0;
    const bool isOffered = ServiceCommon::Util::InventoryUtil::GetCostTp(&options_.Data.Table("MaxInventorySlot"),
                                                                         answer.MaxInventorySlotId, request.Increase, price, next);
    answer.Result = request.MaxInvSlotId != answer.MaxInventorySlotId ? FailInvalidId
                    : request.Increase < 1                            ? FailInvalidRequest
                    : !isOffered                                      ? FailLastId
                    : PayCash(account, price)                         ? Success
                                                                      : FailNotEnoughTp;
    if (answer.Result != Success) return answer;
    props.Set("MaxInventorySlot", answer.MaxInventorySlotId = next);
    answer.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(*account.Family.CurrentCash);
    return answer;
  });
}

}  // namespace LocalServices
