// Achievements, daily quests, events and battle passes.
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

namespace Models {

// Those about the family's fellows: how many there are, and how often their ranks have risen.
namespace AchievementIds {
inline constexpr int32_t FellowTotalCount = 300701, FellowRankUp = 300702;
}

// State of one achievement.
struct AchievementModel {
  int32_t ClassId{}, Value{}, CurrentLevel = 1;
  int32_t RewardLevel{};  // last level rewarded
  FIELDS(ClassId, Value, CurrentLevel, RewardLevel)
};

}  // namespace Models

// Take the rewards of achievements.
struct AchievementReward {
  struct Response {
    Dict<int32_t, Models::AchievementModel> UpdateAchievements;  // class id to new state
    std::optional<int32_t> CurrentFamilyExp;
    int32_t RewardFamilyExp{};
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    int32_t RewardBonusTp{};
    Seq<Models::Persistency::DbFamilyItem> RewardFamilyItems;
    Seq<int32_t> RewardCharacterTitles;  // title ids gained
    Seq<int32_t> AddUnlocks;             // content ids unlocked
    FIELDS(UpdateAchievements, CurrentFamilyExp, RewardFamilyExp, CurrentCash, RewardBonusTp, RewardFamilyItems, RewardCharacterTitles,
           AddUnlocks)
  };
  Seq<int32_t> Achievements;
  bool All{};  // take every reward that is due
  FIELDS(Achievements, All)
  ZONE_ROUTE(PUT, "/achievement", Response)
};

// Load the family's battle passes.
struct LoadBattlePass {
  struct Response {
    Seq<Models::BattlePass> BattlePassList{empty};
    FIELDS(BattlePassList)
  };
  NO_FIELDS
  WEB_ROUTE(GET, "/battlepass", Response)
};

namespace Models {

// State of one daily quest.
struct DailyQuestModel {
  int32_t DailyQuestClassId{};
  Seq<int32_t> Rewards;  // reward ids taken
  int32_t Count{};       // clear count
  FIELDS(DailyQuestClassId, Rewards, Count)
};

}  // namespace Models

// Take the reward of one daily quest.
struct DailyQuestRewardRequest {
  struct Response {
    ENUM(ErrorCode, int32_t, Unknown, Success, NotExistFamily, NotExistDailyQuest, InvalidData, DuplicationReward, NotEnoughClearCount);
    ErrorCode Result{};
    Seq<Models::Persistency::DbItemObject> CreatedItems;
    Dict<uint64_t, int32_t> UpdatedItems;  // item guid to its new count
    Seq<Models::Persistency::DbFamilyItem> UpdateFamilyItems;
    Seq<int32_t> RewardList;  // reward ids given
    FIELDS(Result, CreatedItems, UpdatedItems, UpdateFamilyItems, RewardList)
  };
  int32_t DailyQuestId{};
  FIELDS(DailyQuestId)
  ZONE_ROUTE(POST, "DailyQuest/Reward", Response)
};

// Take the reward for clearing all daily quests.
struct DailyQuestTotalRewardRequest {
  struct Response {
    ENUM(ErrorCode, int32_t, Unknown, Success, NotExistFamily, NotExistDailyQuest, InvalidData, DuplicationReward, NotEnoughClearCount);
    ErrorCode Result{};
    Seq<Models::Persistency::DbItemObject> CreatedItems;
    Dict<uint64_t, int32_t> UpdatedItems;  // item guid to its new count
    Seq<Models::Persistency::DbFamilyItem> UpdateFamilyItems;
    Seq<int32_t> RewardList;
    FIELDS(Result, CreatedItems, UpdatedItems, UpdateFamilyItems, RewardList)
  };
  int32_t TargetClassId{};
  FIELDS(TargetClassId)
  ZONE_ROUTE(POST, "DailyQuest/TotalReward", Response)
};

// Take the attendance reward of an event.
struct UserEventReward {
  struct Response {
    ENUM(ResultCode, int32_t, Success, FailedInvalidParameters, FailedInvalidEventDateTime, FailedAlreadyAttendanceToday,
         FailedInvalidEventType, FailedInvalidRewardType, FailedTransaction);
    ResultCode Result{};
    int32_t EventId{}, UpdateValue{};
    Seq<Models::Persistency::DbItemObject> Created;
    Dict<uint64_t, int32_t> Updated;  // item guid to its new count
    FIELDS(Result, EventId, UpdateValue, Created, Updated)
  };
  int32_t EventId{};
  FIELDS(EventId)
  ZONE_ROUTE(POST, "/family/event/check", Response)
};

// State of one event for the family.
struct FamilyEventStatus {
  int32_t EventId{}, ClearCount{}, ClearTimeDiffSec{};
  FIELDS(EventId, ClearCount, ClearTimeDiffSec)
};

// Load the state of the family's events.
struct UserEventList {
  NO_FIELDS
  WEB_ROUTE(GET, "/family/event/list", Seq<FamilyEventStatus>)
};

namespace Models {

// A field achievement and whether its reward was taken.
struct FieldAchievementRewardInfo {
  int32_t FieldAchievementId{};
  bool IsRewarded{};
  FIELDS(FieldAchievementId, IsRewarded)
};

}  // namespace Models

// Record a completed field achievement.
struct CompleteFieldAchievement {
  struct Response {
    ENUM(ErrorCode, int32_t, Unknown, Success, NotExistFamily, Duplicate);
    ErrorCode Result{};
    FIELDS(Result)
  };
  int32_t FieldAchievementId{};
  FIELDS(FieldAchievementId)
  ZONE_ROUTE(POST, "fieldachievement/", Response)
};

// Take the reward of one or all completed field achievements.
struct RewardFieldAchievement {
  struct Response {
    ENUM(ErrorCode, int32_t, Unknown, None, Duplicate, CannotReward, FailToGiveReward);
    ErrorCode Result{};
    Seq<int32_t> FieldAchievementIds{empty};  // achievements rewarded
    int32_t RewardGameMoney{}, RewardBonusTp{};
    Seq<int32_t> RewardRecipes, RewardFurniture;
    Dict<Str, int32_t> RewardItems;  // item class name to count
    Ref<ServiceCommon::CashSimpleInfo> Cash;
    std::optional<int32_t> GameMoney;
    Seq<int32_t> Recipes;              // recipes owned after the reward
    Seq<PremiumFurniture> Furnitures;  // furniture given
    Seq<Models::Persistency::DbItemObject> CreateItems, UpdateItems;
    FIELDS(Result, FieldAchievementIds, RewardGameMoney, RewardBonusTp, RewardRecipes, RewardFurniture, RewardItems, Cash, GameMoney,
           Recipes, Furnitures, CreateItems, UpdateItems)
  };
  int32_t FieldAchievementId{};
  bool AllReceive{};  // take every reward that is due
  FIELDS(FieldAchievementId, AllReceive)
  ZONE_ROUTE(PUT, "fieldachievement/", Response)
};

namespace Models {

// State of one master achievement.
struct MasterAchievementModel {
  int32_t SeasonIdx{}, ClassId{}, Count{};
  int32_t LastRewardedIdx{};  // index of the last reward taken
  int16_t IsComplete{};       // 0 or 1
  FIELDS(SeasonIdx, ClassId, Count, LastRewardedIdx, IsComplete)
};

}  // namespace Models

// Load the master achievements of a season.
struct MasterAchievementGetListRequest {
  struct Response {
    Seq<Contracts::Models::MasterAchievementModel> Models;
    FIELDS(Models)
  };
  int32_t SeasonIdx{};
  FIELDS(SeasonIdx)
  ZONE_ROUTE(GET, "MasterAchievement/List", Response)
};

// Take a master-achievement rank reward.
struct MasterAchievementRankRewardRequest {
  int32_t RewardTarget{};  // rank reward to take
  FIELDS(RewardTarget)
  ZONE_ROUTE(PUT, "MasterAchievement/Rank/RewardRequest", void)
};

// Take a master-achievement reward.
struct MasterAchievementRewardRequest {
  struct Response {
    ENUM(ErrorCode, int32_t, None, Success, Fail);
    ErrorCode Result{};
    int32_t RewardBonusTp{};
    Ref<ServiceCommon::CashSimpleInfo> CurrentCash;
    int32_t CurrentGameMoney{}, RankPoint{};
    int16_t IsComplete{};  // 0 or 1
    Seq<Models::Persistency::DbItemObject> CreatedItem;
    Dict<uint64_t, int32_t> UpdatedItems;  // item guid to its new count
    Seq<Models::Persistency::DbFamilyItem> UpdateFamilyItems;
    int32_t LastRewardedIdx{};
    FIELDS(Result, RewardBonusTp, CurrentCash, CurrentGameMoney, RankPoint, IsComplete, CreatedItem, UpdatedItems, UpdateFamilyItems,
           LastRewardedIdx)
  };
  int32_t SeasonIdx{}, ClassId{};
  FIELDS(SeasonIdx, ClassId)
  ZONE_ROUTE(PUT, "MasterAchievement/RewardRequest", Response)
};

}  // namespace WebGameService::Contracts
