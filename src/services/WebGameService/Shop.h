// Shop offers and purchases, and loot boxes.
#pragma once

#include <optional>

#include "base/DateTime.h"
#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

// The price of an offer.
ENUM(CostType, int32_t, GameMoney, TP, FamilyItem, InApp, Etc);

// One shop offer.
struct ShopItem {
  Str Idspace;  // table of the sold object
  int32_t ClassId{}, ShopId{};
  Str Group;
  Str CostType;  // name of a CostType member
  int32_t CostGameMoney{}, CostTp{};
  Str CostFamilyItemName;  // family item paid with
  int32_t CostFamilyItemCount{};
  std::optional<DateTime> EndUtcTime;              // end of sale
  bool IsPurchaseRestrict{};                       // purchases are limited
  std::optional<DateTime> RestrictedResetUtcTime;  // when the limit resets
  int32_t RestrictedStockCount{};
  Str InAppProductId;       // store product id of an in-app offer
  bool IsPurchaseCashTP{};  // paid only with purchased premium currency
  FIELDS(Idspace, ClassId, ShopId, Group, CostType, CostGameMoney, CostTp, CostFamilyItemName, CostFamilyItemCount, EndUtcTime,
         IsPurchaseRestrict, RestrictedResetUtcTime, RestrictedStockCount, InAppProductId, IsPurchaseCashTP)
};

// Load the offers of one shop category.
struct ShopOpen {
  struct Response {
    Seq<ShopItem> ItemList;
    Str Result;  // service result text
    FIELDS(ItemList, Result)
  };
  Str Category;
  FIELDS(Category)
  WEB_ROUTE(GET, "/character/shop/list", Response)
};

// Stock state of a restricted offer after a purchase.
struct ShopItemPurchaseInfo {
  int32_t ShopId{};
  int32_t StockCount{};  // purchases left
  std::optional<DateTime> ResetTime;
  FIELDS(ShopId, StockCount, ResetTime)
};

// Buy a shop offer.
struct CharItemShopTrade {
  struct Response {
    ENUM(ResultCode, int32_t, Success, Failed, InvalidCategory, InvalidItemId, InvalidCostType, NotEnoughMoney, NotEnoughTp,
         NotEnoughFamilyItem, NoLocalPlaytime, Refresh, OverLimitCount, NotFoundADID, NotFoundIDFV);
    ResultCode Result{};
    Contracts::CostType CostType{};
    int32_t CurrentGameMoney{};
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    Seq<Models::Persistency::DbFamilyItem> CurrentFamilyItems{empty};
    Str IdSpace;  // table of the bought object
    int32_t ClassId{};
    Seq<Models::Persistency::DbItemObject> CreatedItems{empty}, UpdatedItems{empty};
    Seq<Models::Persistency::FamilyBuffData> FamilyBuffList;
    Ref<ShopItemPurchaseInfo> ShopItemInfo;
    FIELDS(Result, CostType, CurrentGameMoney, CurrentCash, CurrentFamilyItems, IdSpace, ClassId, CreatedItems, UpdatedItems,
           FamilyBuffList, ShopItemInfo)
  };
  Str Category;
  int32_t ItemId{}, Count{};
  Str StampToken;  // purchase token; null for offers not bought through the platform store
  FIELDS(Category, ItemId, Count, StampToken)
  ZONE_ROUTE(PUT, "/character/item/shop/trade", Response)
};

// Restore (deliver again) a purchase made through the platform store.
struct CharItemShopRestore {
  struct Response {
    ENUM(ResultCode, int32_t, Success, Failed, InvalidItemId, InvalidCostType);
    ResultCode Result{};
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    Seq<Models::Persistency::DbFamilyItem> CurrentFamilyItems{empty};
    Str IdSpace;
    int32_t ClassId{};
    Seq<Models::Persistency::DbItemObject> CreatedItems{empty}, UpdatedItems{empty};
    Seq<Models::Persistency::FamilyBuffData> FamilyBuffList;
    FIELDS(Result, CurrentCash, CurrentFamilyItems, IdSpace, ClassId, CreatedItems, UpdatedItems, FamilyBuffList)
  };
  Str ProductId, StampToken;
  int32_t ShopId{};
  FIELDS(ProductId, StampToken, ShopId)
  ZONE_ROUTE(PUT, "/character/item/shop/restore", Response)
};

// Load the loot-box (gacha) schedule.
struct LoadGachaList {
  struct Response {
    // One scheduled loot-box group.
    struct Gacha {
      Str GachaType;
      int32_t GachaSchedulingId{};
      Str PickUpClassName;
      std::optional<DateTime> CloseUtcTime;
      Str MainTarget, Banner, QuorraScale, QuorraPos, Name;
      Seq<int32_t> BoxList{empty};
      FIELDS(GachaType, GachaSchedulingId, PickUpClassName, CloseUtcTime, MainTarget, Banner, QuorraScale, QuorraPos, Name, BoxList)
    };
    Dict<Str, Gacha> GachaList{empty};
    FIELDS(GachaList)
  };
  NO_FIELDS
  WEB_ROUTE(GET, "lootbox", Response)
};

// Open a loot box.
struct LootBoxRequest {
  struct Response {
    ENUM(ResultCode, int32_t, Success, Failed, InvalidRequest, NotEnoughTp, NotEnoughGamemoney);
    ResultCode Result{};
    Seq<int32_t> Rewarded;  // class ids drawn
    Seq<Models::Persistency::DbItemObject> Created, Updated;
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    int32_t CurrentGameMoney{};
    FIELDS(Result, Rewarded, Created, Updated, CurrentCash, CurrentGameMoney)
  };
  int32_t LootBoxId{};
  FIELDS(LootBoxId)
  ZONE_ROUTE(POST, "lootbox", Response)
};

// Buy the pick-up reward of a loot-box group.
struct PickUpTrade {
  struct Response {
    ENUM(ErrorCode, int32_t, Unknown, DataFail, AlreadyHave, NotEnoughCount, DbFail, Ok);
    ErrorCode Error{};
    Ref<FellowData> Fellow;
    Ref<Models::Persistency::DbFamilyVidaru> Vidaru;
    Seq<Models::Persistency::DbFamilyItem> FamilyItems{empty};
    Str RewardType;
    int32_t RewardClassId{};
    FIELDS(Error, Fellow, Vidaru, FamilyItems, RewardType, RewardClassId)
  };
  int32_t GachaId{}, PickUpId{};
  FIELDS(GachaId, PickUpId)
  ZONE_ROUTE(PUT, "/gacha/pickup/trade", Response)
};

}  // namespace WebGameService::Contracts
