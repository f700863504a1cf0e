// The player market. Searches go to the market service; whatever changes items or money goes through the zone, whose
// answers come as events.
#pragma once

#include "base/Event.h"
#include "base/Promise.h"
#include "client/Fwd.h"
#include "services/Market/MarketServiceClient.h"

namespace ClientLib {

namespace Events {

struct MarketResponseEventArgs {
  ENUM(EError, int32_t, Unknown, Ok, NotFoundFamily, NotFoundCharacter, NotFoundItem, NotFoundMarket, NotFoundMoney, NotFoundCalc,
       OverDailyPrice, AmountZero, SellPriceZero, ShortageStackCount, ShortageMoney, AlreadyStoreMarket, TooManyStoreMarket, DoNotSelf,
       ExpireFail);
  EError Error{};
  uint64_t MarketId = 0;  // these two are 0 if the answer names none
  int32_t Count = 0;
};

struct MarketLoadEventArgs {
  // The sales that wait for settlement, or the player's own listings.
  ENUM(EType, int32_t, Calculate, MyMarket);
  struct Item {
    struct Card {
      int32_t ClassId = 0, Level = 0;
    };
    uint64_t Guid = 0;  // the listing, or the sale
    Str AccountName;
    int32_t ItemClassId = 0, Amount = 0, Price = 0;
    DateTime Time;
    int32_t Level = 0, Reinforce = 0, Transcendence = 0;
    Dict<Str, int32_t> Props;
    Seq<Card> Cards;
    bool Expired = false;
  };
  EType LoadType{};
  Seq<Item> LoadList;
};

}  // namespace Events

// The connection to the market service, and what the zone tells of trades.
class MarketLink {
 public:
  explicit MarketLink(Client& client);

  void Address(const Str& url) { service_.Initialize(url); }
  const Str& Address() const { return service_.ServiceUrl(); }
  // In every frame.
  void Update() { service_.ProcessWebRequests(); }
  // Only one search runs at a time: a second one is rejected. Empty texts don't narrow it. A failure also raises OnReject.
  Promise<Seq<::Market::Interfaces::MarketItemModel>> Search(const Str& group, const Str& subCategory, int32_t page, const Str& orderby,
                                                             const Str& grade, const Str& classId);

  base::Event<> OnReject;
  base::Event<const Events::MarketResponseEventArgs&> OnResponse;
  base::Event<const Events::MarketLoadEventArgs&> OnLoad;

 private:
  Client& client_;
  Market::MarketServiceClient service_;
  bool isSearching_ = false;
};

void ReqZoneMarketMyLoad(Client& client);
void ReqZoneMarketCalculateLoad(Client& client);
void ReqZoneMarketCalculate(Client& client, const Seq<uint64_t>& calcIds);
void ReqZoneMarketRegister(Client& client, int32_t handle, int32_t price, int32_t amount);
void ReqZoneMarketAction(Client& client, ServiceCommon::EMarketServiceAction action, uint64_t marketIdx, int32_t amount);
void ReqZoneMarketExpire(Client& client, const Seq<uint64_t>& marketIds);
void ReqZoneRecvMarketMails(Client& client, uint64_t playerGuid, const Seq<uint64_t>& mailGuids);

}  // namespace ClientLib
