// Shops, the family's money and the players' market.
#pragma once

#include <optional>

#include "base/DateTime.h"
#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "rules/GameCommon/Fwd.h"
#include "wire/Packet/PKS_BASE.h"

namespace Packet::Message {

// stampToken: the token of a purchase in the platform's store.
struct PKS_CZ_SHOP_TRADE : PKS_BASE {
  // A new member goes into FIELDS below as well; the packets here list theirs in the order of
  // declaration.
  Str category;
  int32_t shopId{}, count{};
  Str stampToken;
  FIELDS(category, shopId, count, stampToken)
};

struct PKS_CZ_RESTORE_PURCHASE : PKS_BASE {
  Str productId, stampToken;
  int32_t shopId{};
  FIELDS(productId, stampToken, shopId)
};

struct PKS_CZ_PICK_UP_TRADE : PKS_BASE {
  int32_t GachaId{}, PickUpId{};
  FIELDS(GachaId, PickUpId)
};

struct PKS_CZ_GUILD_MEMBER_SHOP_BUY : PKS_BASE {
  int32_t GoodsClassId{};
  FIELDS(GoodsClassId)
};

// Has no fields, so the packet's class alone is the request.
struct PKS_CZ_MARKET_CALCULATE_LOAD : PKS_BASE {
  NO_FIELDS
};

struct PKS_CZ_MARKET_MY_LOAD : PKS_BASE {
  NO_FIELDS
};

struct PKS_CZ_MARKET_CALCULATE : PKS_BASE {
  // These ids have the same 64-bit type as CalcId in PKS_ZC_MARKET_CALCULATE_LOAD.
  Seq<uint64_t> CalculateIds{empty};
  FIELDS(CalculateIds)
};

struct PKS_CZ_MARKET_REGISTER : PKS_BASE {
  // An item is offered by its 32-bit handle; the action and expire requests use 64-bit market ids
  // instead. PKS_ZC_MARKET_RESPONSE has separate error codes for a zero Amount and a zero
  // SellPrice.
  int32_t ItemHandle{}, SellPrice{}, Amount{};
  FIELDS(ItemHandle, SellPrice, Amount)
};

// Action: the name of an EMarketServiceAction.
struct PKS_CZ_MARKET_ACTION : PKS_BASE {
  // Travels as text, so renaming a constant of that enum changes what the two sides exchange.
  Str Action;
  uint64_t MarketIdx{};
  int32_t Amount{};
  FIELDS(Action, MarketIdx, Amount)
};

struct PKS_CZ_MARKET_EXPIRE : PKS_BASE {
  Seq<uint64_t> MarketIds{empty};
  FIELDS(MarketIds)
};

struct PKS_ZC_TRADEENTRY : PKS_BASE {
  int32_t classId{}, handle{};
  FIELDS(classId, handle)
};

// restrictedUtcTime: when the purchase limit resets.
struct PKS_ZC_SHOP_INFO : PKS_BASE {
  int32_t shopId{};
  // Optional, so that having no reset time differs from any real time.
  std::optional<DateTime> restrictedUtcTime;
  int32_t purchaseCount{};
  FIELDS(shopId, restrictedUtcTime, purchaseCount)
};

struct PKS_ZC_SHOP_TRADERESULT : PKS_BASE {
  // SUCCESS comes first and is 0, so a default-constructed result already reads as success: a path
  // that refuses the trade must set result.
  ENUM(RESULT, int32_t, SUCCESS, FAILURE, INVALID_CATEGORY, INVALID_ITEMID, INVALID_COSTTYPE, NOT_ENOUGH_MONEY, NOT_ENOUGH_TP,
       NO_LOCAL_PLAYTIME, REFRESH, OVER_LIMIT_COUNT, NOT_FOUND_ADID, NOT_FOUND_IDFV);
  RESULT result{};
  GameCommon::EIdspace IdSpace{};
  int32_t ClassId{}, BuyingCount{};
  // This Ref is the reason for the Clone override. Another Ref member that the copy must not share
  // needs its own line there.
  Ref<PKS_ZC_SHOP_INFO> shopInfo;
  FIELDS(result, IdSpace, ClassId, BuyingCount, shopInfo)
  Ref<PKS_BASE> Clone() override;
};

// Here 0 is a failure.
struct PKS_ZC_PICK_UP_TRADE : PKS_BASE {
  // Ok is 5 here, while SUCCESS is 0 in PKS_ZC_SHOP_TRADERESULT, so the numbers can't be carried
  // from one result to the other.
  ENUM(EErrorCode, int32_t, Unknwon, DuplicateRequest, NotEnoughCount, AlreadyHave, Fail, Ok);
  EErrorCode ErrorCode{};
  GameCommon::EIdspace Idspace{};
  int32_t ClassId{};
  FIELDS(ErrorCode, Idspace, ClassId)
};

// Of the whole family.
struct PKS_ZC_GAME_MONEY : PKS_BASE {
  int32_t Handle{}, Money{};
  FIELDS(Handle, Money)
};

struct PKS_CZ_RECEIVE_MARKET_MAIL : PKS_BASE {
  // Default-constructed, whereas CalculateIds and MarketIds start from the empty tag. Keep that
  // difference when changing these declarations.
  Seq<uint64_t> Mails;
  uint64_t PlayerGuid{};
  FIELDS(Mails, PlayerGuid)
};

// Here 0 is a failure.
struct PKS_ZC_GUILD_SHOP_BUY_RESULT : PKS_BASE {
  // OK is 1, so an Error that nobody set reads as FAIL.
  ENUM(ErrorCode, int32_t, FAIL, OK, NOT_FOUND_GUILD, NOT_FOUND_IES_CLASS, SHORTAGE_GUILD_SYMBOL, SHORTAGE_GUILD_LEVEL,
       SHORTAGE_INVENTORY_SLOT, FAILED_UPDATE_GUILD_SYMBOL, Unintentional_Error);
  ErrorCode Error{};
  int32_t CurrentGuildSymbol{};
  FIELDS(Error, CurrentGuildSymbol)
};

struct PKS_ZC_MARKET_MY_LOAD : PKS_BASE {
  // A plain record without PKS_BASE: it has no Clone or ToString and can't be dispatched by
  // itself. It has to be declared before ItemList, which holds it by value type.
  struct Item {
    struct ItemCard {
      int32_t ClassId{}, Level{};
      FIELDS(ClassId, Level)
    };
    uint64_t MarketId{};
    Str AccountName;
    int32_t ItemClassId{}, Amount{}, SellPrice{};
    DateTime RegTime;
    int32_t Level{}, Reinforce{}, Transcendence{};
    // Keyed by name, so another property needs no new field.
    Dict<Str, int32_t> Props{empty};
    Seq<ItemCard> Cards{empty};
    // An expired offer can still be in ItemList; this flag tells it from the others.
    bool Expired{};
    FIELDS(MarketId, AccountName, ItemClassId, Amount, SellPrice, RegTime, Level, Reinforce, Transcendence, Props, Cards, Expired)
  };
  Seq<Item> ItemList{empty};
  FIELDS(ItemList)
};

struct PKS_ZC_MARKET_CALCULATE_LOAD : PKS_BASE {
  struct Calculate {
    uint64_t CalcId{};
    int32_t ItemClassId{}, Amount{}, SoldPrice{};
    DateTime SoldTime;
    FIELDS(CalcId, ItemClassId, Amount, SoldPrice, SoldTime)
  };
  Seq<Calculate> CalcList{empty};
  FIELDS(CalcList)
};

// Outcome of the four market requests. Here 0 is a failure.
struct PKS_ZC_MARKET_RESPONSE : PKS_BASE {
  // Four requests share these three values, so Type alone doesn't always tell which request is
  // answered.
  ENUM(EType, int32_t, Calculate, Register, Action);
  ENUM(EErrorCode, int32_t, Unknown, Ok, NotFoundFamily, NotFoundCharacter, NotFoundItem, NotFoundMarket, NotFoundMoney, NotFoundCalc,
       OverDailyPrice, AmountZero, SellPriceZero, ShortageStackCount, ShortageMoney, AlreadyStoreMarket, TooManyStoreMarket, DoNotSelf,
       IsNotTrade, ItemBusy, ExpireFail);
  EErrorCode Error{};
  EType Type{};
  uint64_t MarketId{};
  int32_t Count{};
  FIELDS(Error, Type, MarketId, Count)
};

struct PKS_CZ_SANCTUM_WAR_SHOP_BUY : PKS_BASE {
  int32_t shopClassId{};
  FIELDS(shopClassId)
};

// timestamp: zone time of the use, from which the cooldown counts.
struct PKS_ZC_SANCTUM_WAR_SHOP_BUY : PKS_BASE {
  // SUCCESS is 0 again, unlike in the guild shop's result, so each refusal has to set result
  // explicitly.
  ENUM(RESULT, int32_t, SUCCESS, INVALID_CLASSID, INVALID_FACTION, INVALID_COOLDOWN_TYPE, FAILED_AVAILABLETIME, FAILED_BUFFGROUP,
       FAILED_COOLDOWN, FAILED_RESOURCE, FAILED);
  int32_t shopClassId{};
  RESULT result{};
  double timestamp{};
  FIELDS(shopClassId, result, timestamp)
};

}  // namespace Packet::Message
