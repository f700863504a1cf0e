// The records between the market service and its clients. Names are the wire's own.
#pragma once

#include <string_view>

#include "base/DateTime.h"
#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "base/Str.h"

namespace Market::Interfaces {

namespace MarketUrl {
inline constexpr std::string_view Calculate = "/calculate", Item = "/items", Mail = "/mails", Test = "/test";
}
namespace MarketHeader {
inline constexpr std::string_view accountId = "accountId", accessToken = "accessToken";
}

ENUM(EMarketServiceStatusCode, int32_t, Unknown, Ok, NotFoundFamily, NotFoundCharacter, NotFoundItem, NotFoundMarket, NotFoundMoney,
     NotFoundCalc, OverDailyPrice, AmountZero, SellPriceZero, ShortageStackCount, ShortageMoney, AlreadyStoreMarket, TooManyStoreMarket,
     DoNotSelf, NotFoundVIP);

// Registers an item, or buys or cancels a listing.
struct ItemRequest {
  Str action;  // "buyAll", "buySome" or "cancel"; absent on registration
  uint64_t marketId{}, accountId{}, characterId{}, itemId{};
  uint32_t itemClassId{}, amount{}, sellPrice{};
  FIELDS(action, marketId, accountId, characterId, itemId, itemClassId, amount, sellPrice)
};

struct CalculateRequest {
  Seq<uint64_t> calculateIds{empty};
  FIELDS(calculateIds)
};

struct ItemExpireRequest {
  Seq<uint64_t> marketIds{empty};
  FIELDS(marketIds)
};

struct CheatRequest {
  Str cmd;
  Seq<Str> args;
  FIELDS(cmd, args)
};

struct BaseModel {
  int32_t result{};  // 0 on success
  Str message = "";
  FIELDS(result, message)
};

// A card socketed in an item.
struct Card {
  int32_t ClassId{}, Level{};
  FIELDS(ClassId, Level)
};

// One listing.
struct MarketItemModel {
  uint64_t marketId{}, accountId{};
  Str accountName;  // the seller's family
  uint64_t characterId{};
  uint32_t amount{}, sellPrice{};
  DateTime regTime;
  bool mine{}, expired{};
  int64_t expire_timestamp{}, expose_timestamp{};
  Str sold;
  bool detailed{};
  uint64_t itemId{};
  uint32_t itemClassId{};
  int32_t level{}, reinforce{}, transcendence{};
  Dict<Str, int32_t> props{empty};
  Seq<Card> cards{empty};

  // The copy and this listing see each other's changes to `props` and `cards`.
  MarketItemModel Clone() {
    MarketItemModel copy = *this;
    copy.props = props.Share();
    copy.cards = cards.Share();
    return copy;
  }

  FIELDS(marketId, accountId, accountName, characterId, amount, sellPrice, regTime, mine, expired, expire_timestamp, expose_timestamp, sold,
         detailed, itemId, itemClassId, level, reinforce, transcendence, props, cards)
};

struct ItemGetModel : BaseModel {
  Seq<MarketItemModel> ItemList{empty};
  FIELDS_OF(BaseModel, ItemList)
};

struct ItemResponseModel : BaseModel {
  uint64_t MarketId{}, SellerId{};
  bool ChangeMoney{};
  uint64_t CurrentGameMoney{};
  uint64_t ItemId{};
  uint64_t MailId{};  // carries the bought item or the returned goods
  FIELDS_OF(BaseModel, MarketId, SellerId, ChangeMoney, CurrentGameMoney, ItemId, MailId)
};

// A sale that waits for settlement.
struct CalculateModel {
  uint64_t calculateId{}, marketId{}, accountId{};
  uint32_t itemClassId{}, amount{}, soldPrice{};
  DateTime soldTime;
  FIELDS(calculateId, marketId, accountId, itemClassId, amount, soldPrice, soldTime)
};

struct CalculateGetModel : BaseModel {
  Seq<CalculateModel> CalculateList{empty};
  FIELDS_OF(BaseModel, CalculateList)
};

// A settled sale.
struct CalculateInfo {
  uint64_t CalculateGuid{}, MarketGuid{};
  uint32_t CurrentGameMoney{};  // the seller's money after this sale
  uint64_t ItemGuid{};
  int32_t ItemId{}, SellCount{};
  uint64_t BuyerGuid{};
  FIELDS(CalculateGuid, MarketGuid, CurrentGameMoney, ItemGuid, ItemId, SellCount, BuyerGuid)
};

struct CalculateConsumeResponse : BaseModel {
  EMarketServiceStatusCode StatusCode{};
  uint32_t CurrentGameMoney{};
  Seq<CalculateInfo> Calculates{empty};
  FIELDS_OF(BaseModel, StatusCode, CurrentGameMoney, Calculates)
};

struct ExpireItemsResponse : BaseModel {
  // One listing taken back.
  struct Result {
    uint64_t MarketIdx{}, ItemIdx{}, MailIdx{};
    Str ErrorMessage;
    FIELDS(MarketIdx, ItemIdx, MailIdx, ErrorMessage)
  };
  Seq<Result> Results{empty};
  FIELDS_OF(BaseModel, Results)
};

// The result of a registration, purchase or cancellation; the client makes it from the answer.
struct UpdateItemResponse {
  uint64_t MarketIdx{}, SellerIdx{};
  int32_t CurrentMoney{};  // -1 after a failure, 0 when the money didn't change
  bool ChangeMoney{};
  uint64_t ItemIdx{}, MailId{};
  EMarketServiceStatusCode StatusCode{};
};

}  // namespace Market::Interfaces
