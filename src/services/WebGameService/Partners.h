// The family's fellows and companions.
#pragma once

#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

// One fellow (partner creature) of the family.
struct FellowData {
  int32_t ClassId{};
  int64_t Exp{};
  int32_t Level{}, Rank{}, Stamina{};
  bool Locked{}, Summoned{};
  FIELDS(ClassId, Exp, Level, Rank, Stamina, Locked, Summoned)
};

// Why a fellow was dismissed.
ENUM(UnsummonType, int32_t, Cheat, OtherFellowSpawn, ShortageStamina, UserInteraction);

// Record that a fellow was dismissed.
struct UnSummonFellow {
  struct Response {
    ENUM(ResultCode, int32_t, Unknown, Success, NotFoundCharacter);
    ResultCode Result{};
    FIELDS(Result)
  };
  Str ActionId;  // for the logs
  UnsummonType Type{};
  int32_t FellowId{}, FellowLevel{}, FellowRank{};
  FIELDS(ActionId, Type, FellowId, FellowLevel, FellowRank)
  ZONE_ROUTE(DELETE, "character/fellow", Response)
};

// Record that a fellow was summoned.
struct SummonFellow {
  struct Response {
    ENUM(ErrorCode, int32_t, Unknown, NotFoundData, InTask, ShortageStamina, Ok);
    ErrorCode Error{};
    int32_t FellowId{}, CurrentStamina{};
    FIELDS(Error, FellowId, CurrentStamina)
  };
  Str ActionId;  // for the logs
  int32_t FellowId{}, FellowLevel{}, FellowRank{};
  FIELDS(ActionId, FellowId, FellowLevel, FellowRank)
  ZONE_ROUTE(POST, "character/fellow", Response)
};

// Open a fellow box.
struct FellowLootBoxRequest {
  struct Response {
    ENUM(ResultCode, int32_t, Unknown, Success, NotFoundFellowBox, NotEnoughTp, NotEnoughCostItem);
    // One fellow drawn.
    struct FellowGacha {
      int32_t ClassId{};
      Ref<FellowData> Fellow;
      int32_t RankUpItem{};
      FIELDS(ClassId, Fellow, RankUpItem)
    };
    ResultCode Result{};
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    Seq<Models::Persistency::DbFamilyItem> CurrentFamilyItems;
    Seq<FellowGacha> GachaResult;
    Ref<Models::Persistency::FamilyBuffData> UpdatedBuffData;
    int32_t FellowTotalCount{};  // fellows owned after the draw
    FIELDS(Result, CurrentCash, CurrentFamilyItems, GachaResult, UpdatedBuffData, FellowTotalCount)
  };
  int32_t FellowBoxId{};
  FIELDS(FellowBoxId)
  ZONE_ROUTE(POST, "family/fellow", Response)
};

// Record a fellow's experience.
struct UpdateFellowExp {
  struct Response {
    ENUM(ResultCode, int32_t, Unknown, Success, NotFoundFamily, NotFoundFellow, AlreadyMax);
    ResultCode Result{};
    int32_t FellowId{};
    FIELDS(Result, FellowId)
  };
  Str ActionId;  // for the logs
  int32_t FellowId{}, PrevExp{}, Exp{};
  FIELDS(ActionId, FellowId, PrevExp, Exp)
  ZONE_ROUTE(PUT, "family/fellow/exp", Response)
};

// Level up a fellow with family items.
struct FellowLevelUp {
  struct Response {
    ENUM(ErrorCode, int32_t, Unknown, NotFoundData, NotFoundFellow, NotFoundFamilyItem, ShortageFamilyItem, AlreadyMaxLevel, LevelUpFail,
         Ok);
    ErrorCode Error{};
    int32_t CurrentExp{};
    Seq<Models::Persistency::DbFamilyItem> CurrentFamilyItems;
    FIELDS(Error, CurrentExp, CurrentFamilyItems)
  };
  int32_t FellowId{}, FamilyItemId{};
  int32_t Count = 1;  // family items to use
  FIELDS(FellowId, FamilyItemId, Count)
  ZONE_ROUTE(PUT, "family/fellow/level", Response)
};

// Raise a fellow's rank.
struct RankUpFellow {
  struct Response {
    ENUM(ResultCode, int32_t, Unknown, Success, NotFoundFamily, NotFoundFellow, NotEnoughCost, AlreadyMax);
    ResultCode Result{};
    int32_t FellowId{}, Rank{};
    bool RankUpAchievement{};
    Seq<Models::Persistency::DbFamilyItem> CurrentFamilyItems;
    FIELDS(Result, FellowId, Rank, RankUpAchievement, CurrentFamilyItems)
  };
  int32_t FellowId{};
  FIELDS(FellowId)
  ZONE_ROUTE(PUT, "family/fellow/rank", Response)
};

// Restore a fellow's stamina with a family item.
struct FellowStaminaRecoveryItem {
  struct Response {
    ENUM(ResultCode, int32_t, Invalid, Success, Error);
    ResultCode Result{};
    int32_t FellowId{}, Stamina{};
    Ref<Models::Persistency::DbFamilyItem> ResultItemInfo;
    FIELDS(Result, FellowId, Stamina, ResultItemInfo)
  };
  int32_t FellowId{}, FamilyItemId{};
  FIELDS(FellowId, FamilyItemId)
  ZONE_ROUTE(PUT, "family/fellow/recovery/item", Response)
};

// Restore a fellow's stamina with premium currency.
struct FellowStaminaRecoveryTp {
  struct Response {
    ENUM(ResultCode, int32_t, Invalid, Success, Error);
    ResultCode Result{};
    int32_t FellowId{}, Stamina{};
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    FIELDS(Result, FellowId, Stamina, CurrentCash)
  };
  int32_t FellowId{};
  FIELDS(FellowId)
  ZONE_ROUTE(PUT, "family/fellow/recovery/tp", Response)
};

// Record a fellow's stamina.
struct UpdateFellowStamina {
  struct Response {
    ENUM(ResultCode, int32_t, Unknown, Success, NotFoundFamily, NotFoundCharacter, NotFoundFellow, NotEnoughCost, AlreadyMax, NotAllowed,
         NotFoundRankUpItem, InTask, AlreadyHaveFellow, NotEnoughStamina);
    ResultCode Result{};
    int32_t FellowId{};
    Ref<LocalRewardsInfo> LocalRewards;
    FIELDS(Result, FellowId, LocalRewards)
  };
  Str ActionId;  // for the logs
  int32_t FellowId{}, Stamina{};
  bool Activated{};
  FIELDS(ActionId, FellowId, Stamina, Activated)
  ZONE_ROUTE(PUT, "family/fellow/stamina", Response)
};

// Feed a companion with family items.
struct CompanionFeeding {
  struct Response {
    ENUM(ResultCode, int32_t, Success, Invalid, FailedShortageCount, FailedMaxFeedCount, FailedAlreadyMaxLevel, Failed);
    ResultCode Result{};
    Ref<Models::Persistency::DbCompanionInfo> Info;
    Ref<Models::Persistency::DbFamilyItem> ResultItem;
    bool GreatSuccess{};  // the feeding gave the large bonus
    FIELDS(Result, Info, ResultItem, GreatSuccess)
  };
  int32_t CompanionId{}, FamilyItemId{}, UseItemCount{};
  FIELDS(CompanionId, FamilyItemId, UseItemCount)
  ZONE_ROUTE(PUT, "family/companion/feed", Response)
};

namespace Models {

// Companion status.
ENUM(ECompanionStatus, int32_t, None, Equip, Spawn, Ride, Max);

}  // namespace Models

// Record a companion's status change.
struct UpdateCompanionStatus {
  struct Response {
    bool Success{};
    FIELDS(Success)
  };
  Str ActionId;  // for the logs
  int32_t CompanionId{}, CompanionLevel{};
  Models::ECompanionStatus Prev{}, Status{};
  bool Equipped{};
  FIELDS(ActionId, CompanionId, CompanionLevel, Prev, Status, Equipped)
  ZONE_ROUTE(PUT, "family/companion/status", Response)
};

}  // namespace WebGameService::Contracts
