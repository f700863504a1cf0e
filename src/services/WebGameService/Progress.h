// A character's jobs, abilities, titles, rest points and explored map, and what it collects in its private field.
#pragma once

#include <optional>

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Ref.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "services/WebGameService/Route.h"

namespace WebGameService::Contracts {

// Learn or level up an ability.
struct LearnAbility {
  struct Response {
    ENUM(ResultCode, int32_t, Success, InvalidTable, InvalidClassId, InvalidLevel, InvalidReqJoblv, Invalid, Failed, FailedLowClv,
         FailedLowJlv, FailedLowAlv, FailedLowMoney, FailedLowItem, FailedMaxAlv, FailedLvUpLowJoblv);
    int32_t ClassId{}, NextLevel{};
    ResultCode Result{};
    bool LevelUpSuccess{};
    int32_t CurrentGameMoney{};
    Dict<uint64_t, int32_t> UpdatedItems;  // item guid to its remaining count
    Seq<uint64_t> RemovedItems;
    FIELDS(ClassId, NextLevel, Result, LevelUpSuccess, CurrentGameMoney, UpdatedItems, RemovedItems)
  };
  int32_t ClassId{};                  // ability class id
  Dict<uint64_t, int32_t> Materials;  // material item guid to count
  FIELDS(ClassId, Materials)
  ZONE_ROUTE(POST, "character/ability", Response)
};

// Acquire a job for the character.
struct AcquireJob {
  struct Response {
    ENUM(ResultCode, int32_t, Success, Failed);
    ResultCode Result{};
    Ref<Models::Persistency::DbIESObject> JobIESObject;
    Seq<Models::Persistency::DbItemObject> CreateItems;
    Dict<uint64_t, int32_t> UpdateItems;  // item guid to its new count
    Seq<uint64_t> RemovedItems;
    Dict<int32_t, Models::Persistency::DbAbility> AddAbilities;
    FIELDS(Result, JobIESObject, CreateItems, UpdateItems, RemovedItems, AddAbilities)
  };
  int32_t ClassId{};  // job class id
  FIELDS(ClassId)
  ZONE_ROUTE(POST, "character/job", Response)
};

// Rewards collected while playing in the private field.
struct LocalRewardsInfo {
  int64_t StartTime{};  // UTC, in ticks of 100 ns since the year 1
  int32_t Level{}, Exp{}, JobExp{}, GameMoney{};
  int32_t EquipItem{};       // equipment items collected
  int32_t MaterialNormal{};  // normal materials collected
  int32_t MaterialRare{};    // rare materials collected
  FIELDS(StartTime, Level, Exp, JobExp, GameMoney, EquipItem, MaterialNormal, MaterialRare)
};

struct LocalRewardsResult {
  bool success{};
  Str error;
  Ref<LocalRewardsInfo> rewards;
  FIELDS(success, error, rewards)
};

// Reload the rewards collected while playing in the private field.
struct LocalRewardsReload {
  struct Response : LocalRewardsInfo {};
  NO_FIELDS
  ZONE_ROUTE(POST, "/character/localrewards", Response)
};

// Load the family's explored map areas of a zone.
struct GetFamilyMapFog {
  struct Response {
    bool IsComplete{};           // the whole zone is explored
    Seq<int32_t> IdList{empty};  // explored area ids
    FIELDS(IsComplete, IdList)
  };
  int32_t ZoneId{};
  FIELDS(ZoneId)
  ZONE_ROUTE(GET, "character/mapfogresult", Response)
};

// Take the rest-point reward.
struct GetRestPointReward {
  struct Response {
    int32_t RestPoint{};  // rest points left
    std::optional<int32_t> CurrentGameMoney;
    Seq<Models::Persistency::DbFamilyItem> RewardFamilyItem;
    Seq<Models::Persistency::DbItemObject> RewardUpdatedItems, RewardCreatedItems;
    FIELDS(RestPoint, CurrentGameMoney, RewardFamilyItem, RewardUpdatedItems, RewardCreatedItems)
  };
  NO_FIELDS
  ZONE_ROUTE(POST, "/character/restpoint", Response)
};

// Change the character's title.
struct SetCharacterTitle {
  struct Response {
    ENUM(ErrorCode, int32_t, Unknown, Fail, Ok, Duplicate, NotFoundFamily, NotFoundCharacter, NotFoundCharacterTitle);
    ErrorCode Error{};
    int32_t CharTitleId{};
    FIELDS(Error, CharTitleId)
  };
  int32_t PrevTitleId{}, CharTitleId{};
  FIELDS(PrevTitleId, CharTitleId)
  ZONE_ROUTE(PUT, "character/title", Response)
};

// Kinds of changes to family items.
ENUM(EFamilyItemContents, int32_t, Sell, Recycle, Use);

// Sell, recycle or use family items.
struct FamilyItemContents {
  struct Response {
    ENUM(ErrorCode, int32_t, Fail, NotEnoughCount, Ok);
    ErrorCode Error{};
    std::optional<int32_t> CurrentGameMoney;
    Seq<Models::Persistency::DbFamilyItem> FamilyItems{empty};
    Ref<Models::Persistency::DbFamilyItem> CreateFamilyItem;
    Seq<Models::Persistency::DbItemObject> CreateItems, UpdateItems;
    Dict<int32_t, int32_t> RewardItems;  // item class id to count
    FIELDS(Error, CurrentGameMoney, FamilyItems, CreateFamilyItem, CreateItems, UpdateItems, RewardItems)
  };
  EFamilyItemContents Type{};
  int32_t FamilyItemId{}, Count{};
  FIELDS(Type, FamilyItemId, Count)
  ZONE_ROUTE(POST, "/family/item/contents", Response)
};

}  // namespace WebGameService::Contracts
