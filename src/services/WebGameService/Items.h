// Requests about a character's items.
#pragma once

#include <optional>

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "rules/PureFormula/ItemTypes.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

// An item and a count, for sell and recycle requests.
struct CharItemModel {
  // Both CharItemsSell and CharItemRecycle send lists of this type, so a field changed here
  // changes both requests.
  uint64_t Guid{};
  int32_t ClassId{}, Count{};
  FIELDS(Guid, ClassId, Count)
};

// Outcome of selling one item.
struct CharItemSellModel {
  // Success comes first and therefore has the value 0, which Result{} also gives. A result that
  // was never filled in reads as Success, so failure paths have to set the code explicitly.
  ENUM(ResultCode, int32_t, Success, FailedNullItemHandle, FailedNullItem, FailedOverStackCount, FailedBadClassId, FailedSellItem);
  ResultCode Result{};
  int32_t SellMoney{};
  // Decides how CurrentStackCount is read: once this is true, the count no longer describes a
  // stack that exists.
  bool Removed{};
  int32_t CurrentStackCount{};  // count left when not removed
  FIELDS(Result, SellMoney, Removed, CurrentStackCount)
};

// Sell some of one item.
struct CharItemSell {
  struct Response {
    // Same names in the same order as CharItemSellModel::ResultCode, yet a separate type. Keep the
    // two lists in step if code handles single and batch sales alike.
    ENUM(ResultCode, int32_t, Success, FailedNullItemHandle, FailedNullItem, FailedOverStackCount, FailedBadClassId, FailedSellItem);
    ResultCode Result{};
    int32_t GameMoney{};
    bool Removed{};
    int32_t UpdateStackCount{};  // count left when not removed
    FIELDS(Result, GameMoney, Removed, UpdateStackCount)
  };
  uint64_t ItemGuid{};
  int32_t Count{};
  FIELDS(ItemGuid, Count)
  ZONE_ROUTE(POST, "/character/item/sell", Response)
};

// Sell several items.
struct CharItemsSell {
  struct Response {
    // Ok is 1 and Failed is 2, so a nonzero test doesn't prove success; compare with Ok. This code
    // covers the whole batch, while each item has its own Result in ItemResults.
    ENUM(ErrorCode, int32_t, NoChange, Ok, Failed);
    ErrorCode Error{};
    int32_t GameMoney{};
    // Keyed by guid, so it holds at most one outcome per item: two request entries with the same
    // guid can't be told apart here.
    Dict<uint64_t, CharItemSellModel> ItemResults{empty};  // item guid to outcome
    FIELDS(Error, GameMoney, ItemResults)
  };
  Seq<CharItemModel> Items{empty};
  FIELDS(Items)
  ZONE_ROUTE(POST, "/character/items/sell", Response)
};

// Recycle items into materials.
struct CharItemRecycle {
  struct Response {
    // Fail is 0 and Ok is last, at 5, so the default is a failure and the values 1 to 4 are
    // failures too.
    ENUM(ErrorCode, int32_t, Fail, InvalidRequest, NotEnoughCount, NotFoundItem, InvalidItem, Ok);
    ErrorCode Error{};
    // New and changed items travel as full objects, whereas removed ones in DeleteItems are named
    // by guid alone.
    Seq<Models::Persistency::DbItemObject> CreateItems, UpdateItems;
    Seq<uint64_t> DeleteItems;
    Seq<Models::Persistency::DbFamilyItem> FamilyItems;
    FIELDS(Error, CreateItems, UpdateItems, DeleteItems, FamilyItems)
  };
  Seq<CharItemModel> Items;
  FIELDS(Items)
  ZONE_ROUTE(POST, "/character/items/recycle", Response)
};

// Use an item.
struct CharItemUse {
  struct Response {
    ENUM(ErrorCode, int32_t, Success, FailedNotFoundItem, FailedInvalidState, AboveUsageLevel, FailedTimeExpired, FailedUsable, Failed);
    ErrorCode Error{};
    // Optional, so that an absent balance differs from a balance of 0; check that it has a value
    // before using it.
    std::optional<int32_t> CurrentGameMoney;
    // Starts without an object, unlike the DBError of GuildLevelUpResponse, which is built with
    // New().
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    int32_t RewardGameMoney{}, RewardCash{};
    // These concern single items and are DbIESObject references, while the drop lists below hold
    // DbItemObject entries.
    Ref<Models::Persistency::DbIESObject> UpdatedItem, DeletedItem;
    Seq<Models::Persistency::DbItemObject> CreatedDropItem, UpdatedDropItem;
    Dict<Str, int32_t> RewardItemDic;  // item class name to count
    Seq<Models::Persistency::DbFamilyItem> CurFamilyItemList;
    Dict<Str, int32_t> RewardFamilyItemDic;  // family item class name to count
    Seq<FellowData> FellowDataList;
    Seq<Models::Persistency::DbFamilyVidaru> VidaruDataList;
    Seq<Models::Persistency::DbCompanionInfo> CompanionDataList;
    int32_t FellowTotalCount{};
    FIELDS(Error, CurrentGameMoney, CurrentCash, RewardGameMoney, RewardCash, UpdatedItem, DeletedItem, CreatedDropItem, UpdatedDropItem,
           RewardItemDic, CurFamilyItemList, RewardFamilyItemDic, FellowDataList, VidaruDataList, CompanionDataList, FellowTotalCount)
  };
  uint64_t ItemGuid{};
  Seq<int32_t> Choices;
  FIELDS(ItemGuid, Choices)
  ZONE_ROUTE(POST, "/character/items/use", Response)
};

// Use a whole stack of an item.
struct CharItemUseAll {
  struct Response {
    // FailedChoiceItem sits before Failed, so Failed is 7 here but 6 in CharItemUse. Numeric codes
    // of the two responses must not be mixed.
    ENUM(ErrorCode, int32_t, Success, FailedNotFoundItem, FailedInvalidState, AboveUsageLevel, FailedTimeExpired, FailedUsable,
         FailedChoiceItem, Failed);
    ErrorCode Error{};
    std::optional<int32_t> CurrentGameMoney;
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    int32_t RewardGameMoney{}, RewardCash{};
    Ref<Models::Persistency::DbIESObject> UpdatedItem, DeletedItem;
    Seq<Models::Persistency::DbItemObject> CreatedDropItem, UpdatedDropItem;
    Dict<Str, int32_t> RewardItemDic;
    Seq<Models::Persistency::DbFamilyItem> CurFamilyItemList;
    Dict<Str, int32_t> RewardFamilyItemDic;
    Seq<FellowData> FellowDataList;
    Seq<Models::Persistency::DbFamilyVidaru> VidaruDataList;
    Seq<Models::Persistency::DbCompanionInfo> CompanionDataList;
    int32_t FellowTotalCount{};
    FIELDS(Error, CurrentGameMoney, CurrentCash, RewardGameMoney, RewardCash, UpdatedItem, DeletedItem, CreatedDropItem, UpdatedDropItem,
           RewardItemDic, CurFamilyItemList, RewardFamilyItemDic, FellowDataList, VidaruDataList, CompanionDataList, FellowTotalCount)
  };
  // No Choices list goes with the guid, so unlike CharItemUse this request can't carry a
  // selection.
  uint64_t ItemGuid{};
  FIELDS(ItemGuid)
  ZONE_ROUTE(POST, "/character/items/use/all", Response)
};

// Craft an item by a recipe.
struct CharItemCraft {
  struct Response {
    ENUM(ResultCode, int32_t, Success, Failed, FailedCraftReward, FailedNullItem, FailedNotEnoughMaterial, FailedNullOptionSlot,
         FailedNotEnoughGold, FailedNoRequest);
    ResultCode Result{};
    int32_t GameMoney{};
    // The default is -1 rather than 0 because 0 is a possible amount of experience.
    int64_t CurrentJobExp = -1;  // job experience after the craft; -1 when not given
    Seq<Models::Persistency::DbItemObject> CreatedResultItems;
    // Holds totals, not differences: a stack of 5 that gains 2 is reported as 7, so the receiver
    // replaces its count instead of adding.
    Dict<uint64_t, int32_t> UpdatedResultItems;  // item guid to its new count
    // Also totals: 10 pieces of material with 3 used up give 7.
    Dict<uint64_t, int32_t> ResultMatCounts;     // material guid to its remaining count
    bool FirstReward{};                          // the first-craft reward was given
    // Read together with FirstReward, since 0 alone doesn't separate a reward without experience
    // from no reward.
    int32_t FirstRewardJobExp{};
    Seq<int32_t> FirstRewardItems;
    Seq<Models::Persistency::DbItemObject> UpdatedRewardItems, CreatedRewardItems;
    FIELDS(Result, GameMoney, CurrentJobExp, CreatedResultItems, UpdatedResultItems, ResultMatCounts, FirstReward, FirstRewardJobExp,
           FirstRewardItems, UpdatedRewardItems, CreatedRewardItems)
  };
  Str CraftName;
  int32_t QuestClassId{};
  // Starts at 1, so a request that leaves it alone asks for one craft instead of none.
  int32_t CraftCount = 1;  // how many to craft
  FIELDS(CraftName, QuestClassId, CraftCount)
  ZONE_ROUTE(POST, "/character/items/craft", Response)
};

// Lift the binding of an item with an unlock item.
struct CharItemBindUnlock {
  struct Response {
    // Success is Ok, the last value at 5; the default 0 is Fail.
    ENUM(ErrorCode, int32_t, Fail, NotFoundItem, IsBindLock, AlreadyBindUnlock, NotMatchItem, Ok);
    ErrorCode Error{};
    uint64_t DeletedItemGuid{}, UpdatedItemGuid{};
    // One key and one value, so a response can describe only a single changed property, on the
    // item in UpdatedItemGuid.
    Str UpdatedKey;  // name of the item property changed
    int32_t UpdatedValue{};
    FIELDS(Error, DeletedItemGuid, UpdatedItemGuid, UpdatedKey, UpdatedValue)
  };
  uint64_t TargetItemGuid{}, UnlockItemGuid{};
  FIELDS(TargetItemGuid, UnlockItemGuid)
  ZONE_ROUTE(POST, "/character/items/bindlock", Response)
};

// Enlarge the character's inventory.
struct ExtendInventorySlots {
  struct Response {
    // Here 0 is Success, the reverse of CharItemBindUnlock, where 0 is Fail.
    ENUM(ResultCode, int32_t, Success, Fail, FailInvalidRequest, FailInvalidId, FailLastId, FailNotEnoughTp);
    ResultCode Result{};
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    int32_t MaxInventorySlotId{};
    FIELDS(Result, CurrentCash, MaxInventorySlotId)
  };
  int32_t MaxInvSlotId{};
  // An amount, not a slot id like MaxInvSlotId; the default 0 asks for no extra slots.
  int32_t Increase{};  // slots to add
  FIELDS(MaxInvSlotId, Increase)
  ZONE_ROUTE(POST, "/character/inventoryslot", Response)
};

}  // namespace WebGameService::Contracts
