// Sale and recycling.
#include <algorithm>

#include "rules/PureFormula/ItemUtil.h"
#include "services/WebGameService/Items.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Item.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Items/Confirm.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Items/FocItemInventory.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;

namespace {

// The results for one item and for several are equal, but in two enumerations.
template <class To, class From>
To ToResult(From result) {
  // Works for any two enumerations with these names; one that lacks a name fails to compile. A
  // result that isn't listed becomes FAILED_SELL_ITEM.
  return Translate({{From::Success, To::SUCCESS},
                    {From::FailedNullItemHandle, To::FAILED_NULL_ITEM_HANDLE},
                    {From::FailedNullItem, To::FAILED_NULL_ITEM},
                    {From::FailedOverStackCount, To::FAILED_OVER_STACK_COUNT},
                    {From::FailedBadClassId, To::FAILED_BAD_CLASSID}},
                   result, To::FAILED_SELL_ITEM);
}

void NotifyHaveItemCheck(FieldObject& player) {
  NotifyProgressMessage message;  // for no item in particular
  player.OnReceiveQuestMsg(&player, QuestMsg::NotifyHaveItemCheck, &message);
}

Seq<Web::CharItemModel> Models(const std::vector<std::pair<ItemPtr, int32_t>>& counts) {
  Seq<Web::CharItemModel> models{empty};
  // Pairs the service's id and class with the count to trade, which may be less than the whole
  // stack.
  for (const auto& [item, count] : counts) models.Add({item->Guid(), item->ClassId(), count});
  return models;
}

std::vector<ItemPtr> ItemsOf(const std::vector<std::pair<ItemPtr, int32_t>>& counts) {
  // Drops the counts, because Confirm and StoreCounts take only the items. The order stays the
  // same.
  std::vector<ItemPtr> items;
  for (const auto& [item, count] : counts) items.push_back(item);
  return items;
}

}  // namespace

void FocItemInventory::ItemSellByWeb(const PKS_CZ_ITEM_SELL& request) {
  using Code = PKS_ZC_ITEM_SELL_RESULT::RESULT;
  using Response = Web::CharItemSell::Response;
  const auto result = [](Code code) {
    PKS_ZC_ITEM_SELL_RESULT packet;
    packet.result = code;
    return packet;
  };
  const ItemPtr item = Get(request.itemHandle);
  // The upper limit of the count isn't tested here: the service compares it with the stack and
  // answers FailedOverStackCount, which ToResult passes on.
  const auto check = [&] {
    if (IsRunning(Kind::Sell, "ItemSellByWeb")) return Code::DUPLICATED_REQUEST;
    if (request.itemHandle == 0 || request.count < 1) return Code::FAILED_NULL_ITEM_HANDLE;
    if (!item) return Code::FAILED_NULL_ITEM;
    return item->IsAwaitWebResponse() ? Code::WAIT_WEB_RESPONSE : Code::SUCCESS;
  };
  if (const Code code = check(); code != Code::SUCCESS) return Reply(result(code));

  // Counts won or used up since the last store are sent ahead of the sale. If the stack shows 10
  // and 3 of them are still pending, the service knows of 7 and would otherwise judge the sale by
  // that.
  Confirm(
      Kind::Sell, {item}, StoreCounts({item}), "{0} ItemSellByWeb Error {1}", result(Code::FAILED_SELL_ITEM),
      [=, count = request.count](IPersistencyClient& to) {
        return to.Send(Web::CharItemSell{item->Guid(), count}, kNoResult);
      },
      [=](FocItemInventory& self, const Response& answer) {
        if (answer.Result == Response::ResultCode::Success) {
          // Removed means that the whole stack was sold. Otherwise the rest is taken from the
          // answer and not worked out from the requested count.
          if (answer.Removed) {
            self.RemoveItemByHandle(item->Handle());
          } else {
            self.SetStackCountByWeb(item, answer.UpdateStackCount);
          }
          self.Parent()->SetGameMoney(answer.GameMoney, true, true);
        }
        // Runs after a refused sale too, as it stands outside the test for success.
        NotifyHaveItemCheck(*self.Parent());
        return result(ToResult<Code>(answer.Result));
      });
}

void FocItemInventory::ItemsSellByWeb(const PKS_CZ_ITEMS_SELL& request) {
  using Code = PKS_ZC_ITEMS_SELL_RESULT::RESULT;
  using Response = Web::CharItemsSell::Response;
  // Collects the refusals found here. Both the failure reply and the final reply start as copies
  // of it, so these entries reach the client either way.
  PKS_ZC_ITEMS_SELL_RESULT packet;
  if (IsRunning(Kind::SellItems, "ItemsSellByWeb")) {
    packet.Error = Code::DUPLICATED_REQUEST;
    return Reply(packet);
  }
  std::vector<std::pair<ItemPtr, int32_t>> counts;
  for (const auto& [handle, count] : request.itemHandles) {
    const ItemPtr item = Get(handle);
    // A bad entry is noted and the others go on. For handles 0, 12 and 15 with counts 1, 0 and 2,
    // the first two get an error and only 15 is sold, if the inventory has it.
    if (handle == 0 || count < 1) {
      packet.Results.Set(handle, Code::FAILED_NULL_ITEM_HANDLE);
    } else if (item && item->IsAwaitWebResponse()) {
      packet.Results.Set(handle, Code::WAIT_WEB_RESPONSE);
    } else if (item) {
      counts.emplace_back(item, count);
    }
  }

  const std::vector<ItemPtr> items = ItemsOf(counts);
  // Copied after the loop, so it holds the refusals as well. packet itself keeps its Error
  // untouched for the normal reply.
  PKS_ZC_ITEMS_SELL_RESULT failed = packet;
  failed.Error = Code::FAILED_SELL_ITEM;
  Confirm(
      Kind::SellItems, Things(items.begin(), items.end()), StoreCounts(items), "{0} ItemsSellByWeb Error {1}", failed,
      [=](IPersistencyClient& to) { return to.Send(Web::CharItemsSell{Models(counts)}, "WebService SellItems return null result"); },
      [=](FocItemInventory& self, const Response& answer) {
        // The captured packet is const inside this callback, so the results are added to a copy.
        PKS_ZC_ITEMS_SELL_RESULT reply = packet;
        Seq<uint64_t> removed{empty};
        for (const auto& [guid, sale] : answer.ItemResults) {
          const ItemPtr item = self.GetByGuid(guid);
          // The answer is keyed by service ids, so the item is looked up again. One that has left
          // the inventory or wasn't part of this request is logged and skipped, and the rest still
          // go through.
          if (std::ranges::find(items, item) == items.end() || !item) {
            Logger::Log::Error(kLogger, "ItemsSellByWeb - not found item : {0}", guid);
            continue;
          }
          // Turned back into the handle, the key under which the client sent the item.
          reply.Results.Set(item->Handle(), ToResult<Code>(sale.Result));
          if (sale.Result != Web::CharItemSellModel::ResultCode::Success) continue;
          if (sale.Removed) {
            // Only collected here; one call after the loop removes them together.
            removed.Add(guid);
          } else {
            self.SetStackCountByWeb(item, sale.CurrentStackCount);
          }
        }
        self.RemoveItems(removed);
        // Depends on the result of the whole request, while the stacks above follow the result of
        // each single sale.
        if (answer.Error == Response::ErrorCode::Ok) self.Parent()->SetGameMoney(answer.GameMoney);
        NotifyHaveItemCheck(*self.Parent());
        return reply;
      });
}

void FocItemInventory::Recycle(const Dict<int32_t, int32_t>& itemHandles) {
  using Code = PKS_ZC_ITEM_RECYCLE::EErrorCode;
  using Response = Web::CharItemRecycle::Response;
  const auto result = [](Code code) {
    PKS_ZC_ITEM_RECYCLE packet;
    packet.ErrorCode = code;
    return packet;
  };
  std::vector<std::pair<ItemPtr, int32_t>> counts;
  // Fills counts on the way. Unlike the sale of several items, one unfit item refuses the whole
  // request, and what was collected until then is dropped.
  const auto check = [&] {
    if (IsBusy(Kind::Recycle)) return Code::DuplicateRequest;
    for (const auto& [handle, count] : itemHandles) {
      const ItemPtr item = Get(handle);
      if (!item) return Code::NotFoundItem;
      if (item->IsEquipped()) return Code::EquipItem;
      // Recycling may take from 1 up to the full stack: of 5 pieces, 5 are accepted, while 0 and 6
      // are refused. The null test above has to come first, since this line reads the item.
      if (count < 1 || item->StackCount() < count) return Code::NotEnoughCount;
      if (item->IsAwaitWebResponse()) return Code::WAIT_WEB_RESPONSE;
      if (!PureFormula::ItemUtil::IsAbleToRecycle(item.get())) return Code::InvalidItem;
      counts.emplace_back(item, count);
    }
    return Code::Ok;
  };
  if (const Code code = check(); code != Code::Ok) return Reply(result(code));

  // check has passed, so this holds one entry for each requested handle.
  const std::vector<ItemPtr> items = ItemsOf(counts);
  Confirm(
      Kind::Recycle, Things(items.begin(), items.end()), StoreCounts(items), "Recycle - {1}", result(Code::Fail),
      [=](IPersistencyClient& to) { return to.Send(Web::CharItemRecycle{Models(counts)}, kNoResult); },
      [=](FocItemInventory& self, const Response& answer) {
        using enum Response::ErrorCode;
        // The answer carries the state of the items in case of a failure, too.
        self.ReflectionItems(answer.CreateItems, answer.UpdateItems, true);
        // Follows the created and updated items, and runs whatever the error is, for the reason
        // given above.
        self.RemoveItems(answer.DeleteItems);
        // The family's items are a separate component that may be missing, and then this part of
        // the answer is skipped.
        if (const auto family = self.Parent()->FamilyItems()) family->Update(answer.FamilyItems);
        // Ok is in the table because success and failure share this return. Other errors are
        // reported as Fail.
        return result(
            Translate({{NotFoundItem, Code::NotFoundItem}, {InvalidItem, Code::InvalidItem}, {Ok, Code::Ok}}, answer.Error, Code::Fail));
      });
}

}  // namespace ZoneServerLib::Components::Basic
