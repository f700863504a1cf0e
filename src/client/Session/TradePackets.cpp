#include <optional>

#include "base/EnumInfo.h"
#include "client/Account/FamilyInfo.h"
#include "client/Account/MailInventory.h"
#include "client/Market/MarketOperations.h"
#include "client/Session/Client.h"
#include "client/Session/ClientPacketDispatcher.h"
#include "wire/Packet/Message/Shop.h"
#include "wire/Packet/Message/Social.h"

namespace ClientLib::ClientPacketDispatchers {

using namespace Packet::Message;
using Events::MarketLoadEventArgs;
using Events::MarketResponseEventArgs;

namespace {

// The packets' enumerations have other numbers than the client's own. Nothing for a value that the client doesn't know.
template <class To, class From>
std::optional<To> OfSameName(From value) {
  const auto* member = EnumInfoOf<To>().Find(EnumName(value).view());
  return member ? std::optional(static_cast<To>(member->Value)) : std::nullopt;
}

}  // namespace

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_NOTIFY_MAIL_RECV_FINISH& pks) {
  const auto box = OfSameName<Family::MailInventory::EType>(pks.Type);
  if (box && !pks.MailGuids.empty()) client_.MailBox->Remove(*box, pks.MailGuids);
  client_.OnRewardMail(
      {pks.ReceiveGameMoney, pks.RewardBonusTP, pks.ReceiveRecipeId, pks.ReceiveItemIds, pks.ReceiveFamilyItems, pks.ReceiveFurnitureId});
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_MARKET_RESPONSE& pks) {
  using EError = MarketResponseEventArgs::EError;
  client_.Market->OnResponse({OfSameName<EError>(pks.Error).value_or(EError::Unknown), pks.MarketId, pks.Count});
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_MARKET_CALCULATE_LOAD& pks) {
  MarketLoadEventArgs args{MarketLoadEventArgs::EType::Calculate, Seq<MarketLoadEventArgs::Item>(empty)};
  for (const auto& sale : pks.CalcList) {
    args.LoadList.Add({.Guid = sale.CalcId,
                       .AccountName = client_.FamilyData->FamilyName,
                       .ItemClassId = sale.ItemClassId,
                       .Amount = sale.Amount,
                       .Price = sale.SoldPrice,
                       .Time = sale.SoldTime});
  }
  client_.Market->OnLoad(args);
}

void ClientPacketDispatcher::OnPacketReceive(PKS_ZC_MARKET_MY_LOAD& pks) {
  MarketLoadEventArgs args{MarketLoadEventArgs::EType::MyMarket, Seq<MarketLoadEventArgs::Item>(empty)};
  for (const auto& listing : pks.ItemList) {
    auto& item = args.LoadList.Add({.Guid = listing.MarketId,
                                    .AccountName = listing.AccountName,
                                    .ItemClassId = listing.ItemClassId,
                                    .Amount = listing.Amount,
                                    .Price = listing.SellPrice,
                                    .Time = listing.RegTime,
                                    .Level = listing.Level,
                                    .Reinforce = listing.Reinforce,
                                    .Transcendence = listing.Transcendence,
                                    .Props = listing.Props,
                                    .Expired = listing.Expired});
    for (const auto& [classId, level] : listing.Cards) item.Cards.Add({classId, level});
  }
  client_.Market->OnLoad(args);
}

}  // namespace ClientLib::ClientPacketDispatchers
