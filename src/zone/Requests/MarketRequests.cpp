// Requests to the market, a service of its own. It delivers by mail; the game's service gets a record of each change.
#include "data/IES/GUID.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/ItemUtil.h"
#include "services/Market/MarketServiceClient.h"
#include "services/WebGameService/Logging.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Shop.h"
#include "zone/Items/FocItemInventory.h"
#include "zone/Requests/Ask.h"
#include "zone/Requests/Trade.h"

namespace ZoneServerLib::ClientPacketDispatchers {

using namespace Packet::Message;
using namespace Market::Interfaces;
using Logger::Log::Error;
using Code = PKS_ZC_MARKET_RESPONSE::EErrorCode;
using Self = ClientPacketDispatcher;

// Passes a client's requests to the market service and turns the answers into replies. Most
// handlers first test a running flag and drop the request if it is set; the same flag goes to Ask
// with the call and its two handlers. The answer handler looks up the player again where it needs
// him, changes money or items only on status Ok, and sends the game's service a record of the
// change. Status codes become reply codes through ConvertMarketStatusCodeToResponse. In the
// records the old balance must be read before SetGameMoney replaces it.
static void LogFailure(const char* request, const std::exception& error) {
  Error("Market", "{0} request has raised exception : {1}", request, error.what());
}

// The other fields keep their defaults; callers that know the listing's id or count add them
// afterwards.
static PKS_ZC_MARKET_RESPONSE Reply(Code error) {
  PKS_ZC_MARKET_RESPONSE reply;
  reply.Error = error;
  return reply;
}

static Code ConvertMarketStatusCodeToResponse(EMarketServiceStatusCode statusCode) {
  // Up to this code both enumerations have the same names and values.
  if (statusCode > EMarketServiceStatusCode::Unknown && statusCode <= EMarketServiceStatusCode::DoNotSelf)
    return static_cast<Code>(statusCode);
  // Reached by Unknown, by anything below it and by any code after DoNotSelf. A plain cast would
  // send the client a number that its enumeration may not have.
  Error("Market", "MarketServiceStatusCode UnhandledStatusCode : {0}", statusCode);
  return Code::Unknown;
}

// Lists.

void Self::OnPacketReceive(const PKS_CZ_MARKET_MY_LOAD&) {
  if (_isRunningMarketLoad) return;
  Ask(
      &Self::_isRunningMarketLoad, PersistencyClient()->Market().GetMyItems(),
      [](Self& self, const Seq<MarketItemModel>& listings) {
        PKS_ZC_MARKET_MY_LOAD reply;
        for (const MarketItemModel& listing : listings) {
          PKS_ZC_MARKET_MY_LOAD::Item item;
          item.MarketId = listing.marketId;
          item.AccountName = listing.accountName;
          // The market's numbers are narrowed to the 32 bits that the packet has for them, here
          // and in the two lines below.
          item.ItemClassId = static_cast<int32_t>(listing.itemClassId);
          item.Amount = static_cast<int32_t>(listing.amount);
          item.SellPrice = static_cast<int32_t>(listing.sellPrice);
          item.RegTime = listing.regTime;
          item.Level = listing.level;
          item.Reinforce = listing.reinforce;
          item.Transcendence = listing.transcendence;
          item.Props = listing.props;
          for (const Card& card : listing.cards) item.Cards.Add({card.ClassId, card.Level});
          item.Expired = listing.expired;
          reply.ItemList.Add(item);
        }
        // Sent even if there are no listings, so the client gets an empty list as its answer.
        self.SendPacket(reply);
      },
      [](Self&, const std::exception& error) { LogFailure("MarketMyLoad", error); });
}

void Self::OnPacketReceive(const PKS_CZ_MARKET_CALCULATE_LOAD&) {
  if (_isRunningCalcLoad) return;
  Ask(
      &Self::_isRunningCalcLoad, PersistencyClient()->Market().GetCalculate(),
      [](Self& self, const Seq<CalculateModel>& sales) {
        PKS_ZC_MARKET_CALCULATE_LOAD reply;
        for (const CalculateModel& sale : sales) {
          reply.CalcList.Add({sale.calculateId, static_cast<int32_t>(sale.itemClassId), static_cast<int32_t>(sale.amount),
                              static_cast<int32_t>(sale.soldPrice), sale.soldTime});
        }
        self.SendPacket(reply);
      },
      [](Self& self, const std::exception& error) {
        LogFailure("MarketCalculateLoad", error);
        // The client gets an empty list on failure, so its request does not stay open. The list of
        // own listings above is only logged when it fails.
        self.SendPacket(PKS_ZC_MARKET_CALCULATE_LOAD());
      });
}

// The money for sold items.

void Self::OnPacketReceive(const PKS_CZ_MARKET_CALCULATE& request) {
  if (_isRunningCalc) return;
  // The market deletes the entries for sold items and returns the new balance with the details of
  // each sale, which the answer handler needs for the record.
  Ask(
      &Self::_isRunningCalc, PersistencyClient()->Market().DeleteCalculate(request.CalculateIds),
      [](Self& self, const CalculateConsumeResponse& answer) {
        const auto player = self.Player();
        if (!player) return;
        if (answer.StatusCode == EMarketServiceStatusCode::Ok) {
          Seq<Web::MarketCalculateLogging::Calculate> sales(empty);
          for (const CalculateInfo& sale : answer.Calculates) {
            sales.Add({static_cast<int32_t>(sale.CurrentGameMoney), sale.CalculateGuid, sale.MarketGuid, sale.ItemGuid, sale.ItemId,
                       sale.SellCount, sale.BuyerGuid});
          }
          // Must come before SetGameMoney, since GameMoney() still gives the old balance here.
          // With 1000 before and 1300 in the answer, the record carries 1000. An answer without
          // sales makes no record, but the balance is still set.
          if (!sales.empty()) self.PersistencyClient()->Send(Web::MarketCalculateLogging{player->GameMoney(), sales});
          player->SetGameMoney(static_cast<int32_t>(answer.CurrentGameMoney), false, true);
        }
        // Sent for a failure too, with the code converted from the market's status.
        self.SendPacket(Reply(ConvertMarketStatusCodeToResponse(answer.StatusCode)));
      },
      [](Self&, const std::exception& error) { LogFailure("MarketCalculate", error); });
}

// Listings.

static Code CheckRegister(const ItemPtr& item, const PKS_CZ_MARKET_REGISTER& request) {
  // The first failed test decides the code, and null must be caught before the item is read.
  if (!item) return Code::NotFoundItem;
  if (item->IsAwaitWebResponse()) return Code::ItemBusy;
  if (!PureFormula::ItemUtil::IsAbleToMarket(*item)) return Code::IsNotTrade;
  // OnRegistered takes -Amount off the stack, so an amount below zero would add to it. This test
  // keeps such amounts out.
  if (request.Amount <= 0) return Code::AmountZero;
  if (request.SellPrice <= 0) return Code::SellPriceZero;
  // An item that does not stack can only be listed singly. For the others the stack must suffice:
  // with 5 in the stack an amount of 5 passes and 6 is refused.
  if ((!item->IsStackable() && request.Amount > 1) || item->StackCount() < request.Amount) return Code::ShortageStackCount;
  return Code::Ok;
}

static void OnRegistered(FieldObject& player, IPersistencyClient& service, const ItemPtr& item, const UpdateItemResponse& answer,
                         const PKS_CZ_MARKET_REGISTER& request) {
  auto items = player.Items();
  const int32_t before = player.GameMoney();
  // Must be decided before the stack shrinks. With 10 in the stack and 5 listed it is false; read
  // after AddStackCount it would compare 5 with 5, and the remaining 5 would be removed as well.
  const bool isWhole = item->StackCount() == request.Amount;
  if (!isWhole) items->AddStackCount(item, -request.Amount, false);
  // A partly listed stack is recorded with the count that is left, a wholly listed one with its
  // full count, as nothing has been taken off it. That is why the whole item is removed only after
  // this.
  service.Send(Web::MarketRegisterLogging{answer.MarketIdx, request.Amount, request.SellPrice, before, answer.CurrentMoney,
                                          Ref<DbItemObject>::New(item->ToDbItemObject())});
  if (isWhole) items->RemoveItemByHandle(item->Handle());
  player.SetGameMoney(answer.CurrentMoney, false, true);
}

void Self::OnPacketReceive(const PKS_CZ_MARKET_REGISTER& request) {
  if (_isRunningMarketReg) return;
  const auto player = Player();
  auto items = player ? player->Items() : nullptr;
  if (!items) return;
  const ItemPtr item = items->Get(request.ItemHandle);
  // Refusals are sent before anything goes to the market and before the item is held.
  if (const Code refusal = CheckRegister(item, request); refusal != Code::Ok) return SendPacket(Reply(refusal));

  const auto registered = Spend(
      m_client,
      [item, request, seller = IES::GUIDGroup::GetGUID(player->Handle()).value_or(IES::GUID())](IPersistencyClient& to) {
        return to.Market().RegisterItem(seller.Value, item->Guid(), item->ClassId(), request.Amount, request.SellPrice);
      },
      items->StoreCounts({item}));
  // Holds the item until the answer is in.
  item->BeginRequest();
  // A shared pointer runs its deleter even when it holds null, so EndRequest is called when the
  // last copy goes. The answer handler's capture keeps a copy, although its body never uses it;
  // without that copy the hold would end as soon as this function returns. No handler has to end
  // it by hand, whichever way the request finishes.
  const std::shared_ptr<void> hold(nullptr, [item](void*) { item->EndRequest(); });
  Ask(
      &Self::_isRunningMarketReg, registered,
      [item, request, hold](Self& self, const UpdateItemResponse& answer) {
        const auto player = self.Player();
        if (!player) return;
        // Stack, money and record change only when the market has accepted the listing. Any other
        // status leaves them alone and just sends its code.
        if (answer.StatusCode == EMarketServiceStatusCode::Ok) OnRegistered(*player, *self.PersistencyClient(), item, answer, request);
        PKS_ZC_MARKET_RESPONSE reply = Reply(ConvertMarketStatusCodeToResponse(answer.StatusCode));
        reply.MarketId = answer.MarketIdx;
        self.SendPacket(reply);
      },
      [](Self& self, const std::exception& error) {
        LogFailure("MarketRegister", error);
        self.SendPacket(Reply(Code::Unknown));
      });
}

// Purchases and cancellations.

static void OnDone(FieldObject& player, IPersistencyClient& service, const UpdateItemResponse& answer,
                   const PKS_CZ_MARKET_ACTION& request) {
  Web::MarketUpdateLogging log;
  log.Action = request.Action;
  log.MarketIdx = request.MarketIdx;
  log.SellerIdx = answer.SellerIdx;
  log.Amount = request.Amount;
  // Read before SetGameMoney below, so that the record holds the balances before and after: with
  // 800 now and 500 in the answer it gets 800 and 500.
  log.CurrentGameMoney = player.GameMoney();
  log.NextGameMoney = answer.CurrentMoney;
  log.ItemGuid = answer.ItemIdx;
  log.MailIdx = answer.MailId;
  // The answer says whether the balance changes at all, and a negative figure is never taken over.
  // The record is sent in either case.
  if (answer.ChangeMoney && answer.CurrentMoney >= 0) player.SetGameMoney(answer.CurrentMoney, false, false);
  service.Send(log);
}

void Self::OnPacketReceive(const PKS_CZ_MARKET_ACTION& request) {
  if (_isRunningMarketAction) return;
  Ask(
      &Self::_isRunningMarketAction,
      Spend(m_client,
            [request](IPersistencyClient& to) { return to.Market().UpdateItem(request.Action, request.MarketIdx, request.Amount); }),
      [request](Self& self, const UpdateItemResponse& answer) {
        const auto player = self.Player();
        if (!player) return;
        PKS_ZC_MARKET_RESPONSE reply = Reply(ConvertMarketStatusCodeToResponse(answer.StatusCode));
        if (answer.StatusCode == EMarketServiceStatusCode::Ok) {
          // The record needs both the answer and the request: the action, listing and amount stand
          // only in the request, which is why it is captured.
          OnDone(*player, *self.PersistencyClient(), answer, request);
          reply.MarketId = request.MarketIdx;
          reply.Count = request.Amount;
        }
        self.SendPacket(reply);
      },
      [id = request.MarketIdx](Self& self, const std::exception& error) {
        // No answer exists here, so the listing's id comes from the capture and tells the client
        // which request failed.
        LogFailure("MarketAction", error);
        PKS_ZC_MARKET_RESPONSE reply = Reply(Code::Unknown);
        reply.MarketId = id;
        self.SendPacket(reply);
      });
}

void Self::OnPacketReceive(const PKS_CZ_MARKET_EXPIRE& request) {
  // An empty list of ids is dropped without a reply, as is a request made while another is
  // running.
  if (request.MarketIds.empty() || _isRunningMarketExpire) return;
  Ask(
      &Self::_isRunningMarketExpire, PersistencyClient()->Market().ExpireItems(request.MarketIds),
      [](Self& self, const ExpireItemsResponse& answer) {
        Seq<Web::MarketExpireLogging::Market> expired(empty);
        for (const auto& result : answer.Results) expired.Add({result.MarketIdx, result.ItemIdx, result.MailIdx});
        if (!expired.empty()) self.PersistencyClient()->Send(Web::MarketExpireLogging{expired});
        // Success is judged by the results, not by a status. If 3 ids were sent and 2 results come
        // back, both are recorded and the reply is Ok; with no results there is no record and the
        // reply is ExpireFail.
        self.SendPacket(Reply(expired.empty() ? Code::ExpireFail : Code::Ok));
      },
      [](Self& self, const std::exception& error) {
        LogFailure("MarketExpire", error);
        self.SendPacket(Reply(Code::Unknown));
      });
}

}  // namespace ZoneServerLib::ClientPacketDispatchers
