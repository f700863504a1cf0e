// Requests about shops and events. The service decides; the zone applies the results.
#include "data/IES/IESTableManager.h"
#include "data/IES/TryGet.h"
#include "foundation/Logger/Log.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "services/WebGameService/AllRecords.h"
#include "wire/Packet/Message/Shop.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Items/Confirm.h"
#include "zone/Items/FamilyItem.h"
#include "zone/Items/FocFamilyBuffInventory.h"
#include "zone/Items/FocFamilyCompanions.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFamilyItems.h"
#include "zone/Items/FocFamilyVidarus.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Items/VidaruInstance.h"
#include "zone/Requests/Ask.h"
#include "zone/Requests/Trade.h"

namespace ZoneServerLib::ClientPacketDispatchers {

using namespace Packet::Message;
using namespace ServiceCommon::IESNames;
using GameCommon::EIdspace;
using Logger::Log::Error;

// The goods' idspace in the service's answer. The player has them in any case, so an unknown name is only logged.
static EIdspace ReadIdspace(const Str& name) {
  EIdspace idspace;
  if (!Util::EnumHelper<EIdspace>::TryParse(name, idspace)) Error("ClientPacketDispatcher", "unknown idspace : {0}", name);
  return idspace;
}

// Purchases.

// What an answer has no room for: packages may bring partners. The family has them, and so they are asked for with all that it has.
static void LoadPartners(Client& client) {
  // The callback holds the client weakly, so a pending answer does not keep a departed client
  // alive. If it has gone, has no player, or the answer has no Info, nothing is loaded.
  client.PersistencyClient()
      ->Send(Web::FamilyLoadToZone{})
      .Then([client = client.weak_from_this()](const Web::FamilyLoadToZone::Response& answer) {
        const auto held = client.lock();
        const auto player = held && answer.Info ? held->Player() : nullptr;
        if (!player) return;
        // Fellows are handed over as a whole list, while the two loops below add only what the
        // player does not have yet, leaving the present vidarus and companions untouched.
        if (auto fellows = player->FellowInventory()) fellows->Add(answer.Info->FamilyFellows);
        if (auto vidarus = player->VidaruInventory())
          for (const auto& vidaru : answer.Info->FamilyVidarus)
            if (!vidarus->Find(vidaru.ClassId)) vidarus->Update({vidaru});
        // The service names companions by class id, but Find wants a class name, so the table row
        // is needed to translate. An id without a row is skipped.
        if (auto companions = player->FamilyCompanions())
          for (const auto& companion : answer.Info->FamilyCompanions)
            if (const auto row = IES::IESTableManager::GetClass("Companion", companion.ClassId); row && !companions->Find(row->ClassName()))
              companions->Add({companion});
      })
      .Catch([](const std::exception& error) { Error("ClientPacketDispatcher", "LoadPartners error - {0}", error.what()); });
}

// Translates the service's result for the client and, on success only, applies the goods and the
// new balances. After any other result the reply carries just the code.
static void OnResponse(FieldObject& player, const Web::CharItemShopTrade::Response& answer, int32_t itemCount) {
  using enum Web::CharItemShopTrade::Response::ResultCode;
  using Result = PKS_ZC_SHOP_TRADERESULT::RESULT;
  PKS_ZC_SHOP_TRADERESULT reply;
  // FAILURE is the fallback for results that the table does not list.
  reply.result = Components::Translate({{Success, Result::SUCCESS},
                                        {InvalidCategory, Result::INVALID_CATEGORY},
                                        {InvalidItemId, Result::INVALID_ITEMID},
                                        {InvalidCostType, Result::INVALID_COSTTYPE},
                                        {NotEnoughMoney, Result::NOT_ENOUGH_MONEY},
                                        {NotEnoughTp, Result::NOT_ENOUGH_TP},
                                        {NoLocalPlaytime, Result::NO_LOCAL_PLAYTIME},
                                        {Refresh, Result::REFRESH},
                                        {OverLimitCount, Result::OVER_LIMIT_COUNT},
                                        {NotFoundADID, Result::NOT_FOUND_ADID},
                                        {NotFoundIDFV, Result::NOT_FOUND_IDFV}},
                                       answer.Result, Result::FAILURE);
  if (answer.Result == Success) {
    // Each inventory is updated only if it exists; a missing one stops neither the rest nor the
    // reply.
    if (auto items = player.Items()) items->ReflectionItems(answer.CreatedItems, answer.UpdatedItems, true);
    auto buffs = player.FamilyBuffInventory();
    if (buffs && !answer.FamilyBuffList.empty()) buffs->AddBuffs(answer.FamilyBuffList);
    // CurrentGameMoney counts only for a purchase paid in game money, so the cost type is tested
    // first. Otherwise a purchase paid by other means would write an unrelated balance. Cash needs
    // no such test, as it is optional.
    if (answer.CostType == Web::CostType::GameMoney) player.SetGameMoney(answer.CurrentGameMoney, false, true);
    if (answer.CurrentCash) player.SetCash(*answer.CurrentCash);
    const auto familyItems = player.FamilyItems();
    if (familyItems && !answer.CurrentFamilyItems.empty()) familyItems->Update(answer.CurrentFamilyItems);

    reply.IdSpace = ReadIdspace(answer.IdSpace);
    // Runs in the background: the reply below goes out without waiting for the partners.
    if (reply.IdSpace == EIdspace::Package) LoadPartners(*player.Client());
    reply.ClassId = answer.ClassId;
    // The count is the one from the request, carried here by the callback, because it is not read
    // from the answer.
    reply.BuyingCount = itemCount;
    // The shop's limits are sent only if the answer has them; otherwise shopInfo stays unset.
    if (const auto& bought = answer.ShopItemInfo) {
      reply.shopInfo = Ref<PKS_ZC_SHOP_INFO>::New();
      reply.shopInfo->shopId = bought->ShopId;
      reply.shopInfo->restrictedUtcTime = bought->ResetTime;
      reply.shopInfo->purchaseCount = bought->StockCount;
    }
  }
  player.SendPacket(reply);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_SHOP_TRADE& request) {
  // A second purchase during the first is dropped without an answer, whereas pick-up trades answer
  // DuplicateRequest.
  if (_runningShopBuy) return;
  // The flag goes to Ask, as nothing in this handler sets or clears it. The request and its count
  // are copied into the lambdas, since the packet's reference ends with this method.
  Ask(
      &ClientPacketDispatcher::_runningShopBuy,
      Spend(m_client,
            [request](IPersistencyClient& to) {
              return to.Send(Web::CharItemShopTrade{request.category, request.shopId, request.count, nullptr});
            }),
      [count = request.count](ClientPacketDispatcher& self, const Web::CharItemShopTrade::Response& answer) {
        if (const auto player = self.Player()) OnResponse(*player, answer, count);
      },
      [](ClientPacketDispatcher& self, const std::exception& error) {
        Error("ClientPacketDispatcher", "PKS_CZ_SHOP_TRADE error - {0}", error.what());
        PKS_ZC_SHOP_TRADERESULT reply;
        // After an exception the client still gets a result, so that it is not left waiting for
        // its purchase.
        reply.result = PKS_ZC_SHOP_TRADERESULT::RESULT::FAILURE;
        self.SendPacket(reply);
      });
}

// Pick-up trades: family items for a fellow or a kupole.

using PickUp = PKS_ZC_PICK_UP_TRADE;

// The error that the zone finds by itself, or Ok. NullError if the player has no place for the reward.
static PickUp::EErrorCode CheckPickUp(FieldObject& player, int32_t pickUpId) {
  using enum PickUp::EErrorCode;
  // Runs before the service is asked, so that plain refusals cost no call. The cost is tested
  // before ownership: a player who lacks the items and already has the reward gets NotEnoughCount.
  const auto row = IES::IESTableManager::GetClass(TableNames::PickUpGroupCategory, pickUpId);
  if (!row) return Fail;
  // CostFamilyItem holds the item's name and its count in one text. A count that cannot be read as
  // a number is taken as 1.
  const auto [name, text] = Util::StringParserNew::ToStringString(row->GetStringOrDefault("CostFamilyItem"));
  const int32_t cost = Util::StringParserNew::ToIntOrDefault(text, 1);
  const auto items = player.FamilyItems();
  const auto item = items ? items->FindFamilyItem(name) : nullptr;
  // With a cost of 10, a stack of 9 is refused and one of 10 passes. No such item, or no family
  // items at all, counts as not enough.
  if (!item || item->StackCount() < cost) return NotEnoughCount;

  const Str type = row->GetStringOrDefault(PropNames::Type);
  if (type == "Fellow") {
    // The pick-up row has the same class name as its fellow, but Contains wants the fellow's class
    // id, hence the second lookup. If there is no such fellow, the request passes on to the
    // service.
    const auto fellow = IES::IESTableManager::TryGetClass(TableNames::Fellow, row->ClassName());
    if (fellow && Ptr(player.FellowInventory())->Contains(fellow->ClassId())) return AlreadyHave;
  } else if (type == "Vidaru") {
    // Vidarus are found by class name directly, so no second table is needed.
    if (Ptr(player.VidaruInventory())->Find(row->ClassName())) return AlreadyHave;
  }
  // Rewards of other types are not checked for ownership here; the service decides on them.
  return Ok;
}

static void OnPickUp(FieldObject& player, const Web::PickUpTrade::Response& answer) {
  using enum Web::PickUpTrade::Response::ErrorCode;
  using Code = PickUp::EErrorCode;
  PickUp reply;
  // Only these codes of the service have a counterpart for the client; the others become Unknwon.
  reply.ErrorCode = Components::Translate({{AlreadyHave, Code::AlreadyHave}, {NotEnoughCount, Code::NotEnoughCount}, {Ok, Code::Ok}},
                                          answer.Error, Code::Unknwon);
  if (answer.Error == Ok) {
    // The three blocks fill the same Idspace and ClassId, so the last one that applies wins.
    if (answer.Fellow) {
      if (auto fellows = player.FellowInventory()) fellows->Add({*answer.Fellow});
      reply.Idspace = EIdspace::Fellow;
      reply.ClassId = answer.Fellow->ClassId;
    }
    if (answer.Vidaru) {
      if (auto vidarus = player.VidaruInventory()) vidarus->Update({*answer.Vidaru});
      reply.Idspace = EIdspace::Vidaru;
      reply.ClassId = answer.Vidaru->ClassId;
    }
    const auto items = player.FamilyItems();
    if (items && !answer.FamilyItems.empty()) items->Update(answer.FamilyItems);
    // Comes last on purpose: a RewardType replaces what the fellow or vidaru block wrote to the
    // reply, though their inventory updates stay.
    if (!answer.RewardType.empty()) {
      reply.Idspace = ReadIdspace(answer.RewardType);
      reply.ClassId = answer.RewardClassId;
    }
  }
  player.SendPacket(reply);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_PICK_UP_TRADE& request) {
  const auto player = Player();
  if (!player) return;
  PickUp refusal;
  // The running flag is tested first, so CheckPickUp is not called for a duplicate. CheckPickUp
  // may throw NullError, which leaves this method before anything is sent.
  refusal.ErrorCode = _runningPickUpBuy ? PickUp::EErrorCode::DuplicateRequest : CheckPickUp(*player, request.PickUpId);
  // Here Ok means only that the zone has no objection; it is not sent, and the real reply comes
  // from OnPickUp.
  if (refusal.ErrorCode != PickUp::EErrorCode::Ok) return SendPacket(refusal);
  const auto service = PersistencyClient();
  if (!service) return;
  // An exception from the service is only logged; this handler sends the client no result for it.
  Ask(
      &ClientPacketDispatcher::_runningPickUpBuy, service->Send(Web::PickUpTrade{request.GachaId, request.PickUpId}),
      [](ClientPacketDispatcher& self, const Web::PickUpTrade::Response& answer) {
        if (const auto player = self.Player()) OnPickUp(*player, answer);
      },
      [](ClientPacketDispatcher&, const std::exception& error) { Error("OnPacketReceive(PKS_CZ_PICK_UP_TRADE)", "{0}", error.what()); });
}

// Events.

static void OnEventChecked(FieldObject& player, const Web::UserEventReward::Response& answer, int32_t eventId) {
  using enum Web::UserEventReward::Response::ResultCode;
  using Result = PKS_ZC_CHECK_EVENT::RESULT;
  // The items are applied whatever the result code is, so a refusal changes the inventory only if
  // its lists hold something.
  PKS_ZC_CHECK_EVENT reply;
  reply.result = Components::Translate({{Success, Result::SUCCESS},
                                        {FailedInvalidEventDateTime, Result::FAILED_INVALID_DATETIME},
                                        {FailedAlreadyAttendanceToday, Result::FAILED_ALREADY_ATTENDANCE}},
                                       answer.Result, Result::FAILED);
  reply.eventId = eventId;
  reply.eventValue = answer.UpdateValue;
  // Created items are counted even if the player has no inventory; grown stacks are counted only
  // in the loop below.
  AddCounts(reply.rewardItems, answer.Created);
  if (auto items = player.Items()) {
    items->AddItems(answer.Created, false, true);
    // Updated holds each stack's new total, not the amount gained. An unknown guid is logged and
    // skipped, and the remaining stacks are still handled.
    for (const auto& [guid, count] : answer.Updated) {
      const ItemPtr item = items->GetByGuid(guid);
      if (!item) {
        Error("CheckEvent", "not found item : {0}", guid);
        continue;
      }
      // Must be read before the new count is set, or the gain would come out as 0.
      const int32_t before = item->StackCount();
      items->SetStackCountByWeb(item, count);
      // A stack that goes from 3 to 8 adds 5 to its class. Adding rather than assigning keeps what
      // was already counted for that class, as when two stacks of one item grow.
      reply.rewardItems.Edit()[item->ClassId()] += item->StackCount() - before;
    }
  }
  player.SendPacket(reply);
}

void ClientPacketDispatcher::OnPacketReceive(const PKS_CZ_CHECK_EVENT& request) {
  // A missing player is an error here and raises an exception, where the other handlers of shop
  // requests return quietly.
  if (!Player()) throw NullError("player");
  // The event id is copied for the callback, because the reply must name the event and takes the
  // id from the request.
  Ask(
      nullptr, PersistencyClient()->Send(Web::UserEventReward{request.eventId}),
      [id = request.eventId](ClientPacketDispatcher& self, const Web::UserEventReward::Response& answer) {
        if (const auto player = self.Player()) OnEventChecked(*player, answer, id);
      },
      [](ClientPacketDispatcher&, const std::exception& error) { OnWebResponseException(error, "CheckEvent"); });
}

}  // namespace ZoneServerLib::ClientPacketDispatchers
