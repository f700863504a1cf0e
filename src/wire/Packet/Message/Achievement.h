// Achievements, daily quests and titles.
#pragma once

#include "base/Dict.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Seq.h"
#include "wire/Packet/PKS_BASE.h"

namespace Packet::Message {

// All: every reward there is to collect.
struct PKS_CZ_ACHIEVEMENT_REWARD : PKS_BASE {
  Seq<int32_t> Achievements{empty};
  bool All{};
  FIELDS(Achievements, All)
};

struct PKS_ZC_ACHIEVEMENT_REWARD : PKS_BASE {
  ENUM(EErrorCode, int32_t, Fail, Ok);
  EErrorCode ErrorCode{};
  Seq<int32_t> Achivements;
  int32_t RewardFamilyExp{}, RewardBonusTP{};
  Dict<int32_t, int32_t> RewardFamilyItems;
  Seq<int32_t> RewardTitles;
  FIELDS(ErrorCode, Achivements, RewardFamilyExp, RewardBonusTP, RewardFamilyItems, RewardTitles)
};

struct PKS_ZC_ACHIEVEMENT_UPDATE_VALUE : PKS_BASE {
  Dict<int32_t, int32_t> AchievementValueList;
  FIELDS(AchievementValueList)
};

// IsComplete: the reward of the current level was collected.
struct PKS_ZC_ACHIEVEMENT_UPDATE_LEVEL : PKS_BASE {
  struct ACHIEVEMENT_LEVEL : PKS_BASE {
    bool IsComplete{};
    int32_t Level{};
    FIELDS(IsComplete, Level)
  };
  Dict<int32_t, ACHIEVEMENT_LEVEL> AchievementLevelList;
  FIELDS(AchievementLevelList)
};

struct PKS_ZC_ACHIEVEMENT_NOTIFY_SUCCESS : PKS_BASE {
  Seq<int32_t> achievementID;
  FIELDS(achievementID)
};

struct PKS_ZC_ACHIEVEMENT_REDDOT_NOTIFY : PKS_BASE {
  int32_t categoryIdx{};
  FIELDS(categoryIdx)
};

struct PKS_ZC_FIELDACHIEVEMENT_UPDATE : PKS_BASE {
  struct FieldAchievement {
    int32_t FieldAchievementId{}, Count{};
    bool IsRewarded{};
    FIELDS(FieldAchievementId, Count, IsRewarded)
  };
  Dict<int32_t, FieldAchievement> faList;
  FIELDS(faList)
};

struct PKS_CZ_FIELDACHIEVEMENT_REWARD : PKS_BASE {
  int32_t fieldAchieveId{};
  FIELDS(fieldAchieveId)
};

struct PKS_CZ_FIELDACHIEVEMENT_REWARD_ALL : PKS_BASE {
  NO_FIELDS
};

struct PKS_ZC_FIELDACHIEVEMENT_REWARD : PKS_BASE {
  int32_t TP{}, GameMoney{};
  Seq<int32_t> Recipes, Furnitures;
  Dict<int32_t, int32_t> Items;
  Seq<int32_t> FieldAchieveIds;
  FIELDS(TP, GameMoney, Recipes, Furnitures, Items, FieldAchieveIds)
  Ref<PKS_BASE> Clone() override;
};

// Rewards: those already collected.
struct PKS_ZC_UPDATE_DAILY_QUEST_ONCE : PKS_BASE {
  int32_t ClassId{}, Count{};
  Seq<int32_t> Rewards{empty};
  FIELDS(ClassId, Count, Rewards)
};

// The whole list, the all-clear entry included.
struct PKS_ZC_UPDATE_DAILY_QUEST : PKS_BASE {
  bool Loaded{};
  Seq<PKS_ZC_UPDATE_DAILY_QUEST_ONCE> DailyQuests{empty};
  FIELDS(Loaded, DailyQuests)
};

struct PKS_ZC_GET_DAILY_QUEST_TOTAL_REWARD_LIST : PKS_BASE {
  Seq<int32_t> dailyTotalRewardList;
  FIELDS(dailyTotalRewardList)
};

struct PKS_CZ_DAILY_QUEST_REWARD_REQUEST : PKS_BASE {
  int32_t questClass{};
  FIELDS(questClass)
};

// For having cleared the day's quests.
struct PKS_CZ_DAILY_QUEST_TOTAL_CLEAR_REWARD_REQUEST : PKS_BASE {
  int32_t targetClass{};
  FIELDS(targetClass)
};

// Here 0 is a failure.
struct PKS_ZC_DAILYQUEST_REWARD_RESULT : PKS_BASE {
  ENUM(errorType, int32_t, UNKNOWN, SUCCESS, NOT_EXIST_DAILY_REWARD_CLASS, NOT_EXIST_FAMILY, NOT_EXIST_DAILY_QUEST, DUPLICATION_REWARD,
       WEB_EXCEPTION, TIME_OUT, ISUPDATING);
  errorType error{};
  int32_t questClass{}, rewardClassId{};
  Seq<int32_t> rewardItems, rewardFamilyItems;
  FIELDS(error, questClass, rewardClassId, rewardItems, rewardFamilyItems)
};

struct PKS_ZC_DAILY_QUEST_TOTAL_REWARD_COUNT : PKS_BASE {
  int32_t TotalRewardCount{};
  FIELDS(TotalRewardCount)
};

// rewardList: all rewards collected so far. Here 0 is a failure.
struct PKS_ZC_DAILY_QUEST_TOTAL_REWARD_RESULT : PKS_BASE {
  ENUM(errorType, int32_t, UNKNOWN, SUCCESS, DUPLICATION_REWARD, NOT_EXIST_FAMILY, NOT_ENOUGH_CLAER_COUNT, WEB_EXCEPTION, TIME_OUT,
       UPDATING);
  errorType error{};
  Seq<int32_t> rewardItems, rewardFamilyItems, rewardList;
  FIELDS(error, rewardItems, rewardFamilyItems, rewardList)
};

struct PKS_CZ_MASTER_ACHIEVEMENT_REWARD_REQUEST : PKS_BASE {
  int32_t targetClassId{}, rewardClassId{};
  FIELDS(targetClassId, rewardClassId)
};

// The same for the achievement "RankPoint".
struct PKS_CZ_MASTER_ACHIEVEMENT_RANKPOINT_REWARD_REQUEST : PKS_BASE {
  int32_t rewardClassId{};
  FIELDS(rewardClassId)
};

// lastRewardedIdx: "Index" of the last reward's row; isComplete: 0 or 1.
struct MasterAchievement {
  int32_t classId{}, count{}, seasonIdx{}, lastRewardedIdx{};
  int16_t isComplete{};
  FIELDS(classId, count, seasonIdx, lastRewardedIdx, isComplete)
};

struct PKS_ZC_MASTER_ACHIEVEMENT_LIST : PKS_BASE {
  Seq<MasterAchievement> masterAchievementList;
  FIELDS(masterAchievementList)
};

struct PKS_ZC_MASTER_ACHIEVEMENT_UPDATE : PKS_BASE {
  Dict<int32_t, int32_t> updateValues;
  FIELDS(updateValues)
};

// rewardedIndex: "Index" of the reward's row; isComplete: 0 or 1.
struct PKS_ZC_MASTER_ACHIEVEMENT_REWARD_INFO : PKS_BASE {
  ENUM(errorType, int32_t, NONE, SUCCESS);
  Dict<int32_t, int32_t> rewardedItemList;
  Reserved Gap;
  Dict<int32_t, int32_t> rewardedFamilyItemList;
  int32_t RewardedBonusTp{}, rewardedGameMoneny{}, targetClassId{}, rewardedIndex{}, rankPoint{};
  int16_t isComplete{};
  errorType error{};
  FIELDS(rewardedItemList, Gap, rewardedFamilyItemList, RewardedBonusTp, rewardedGameMoneny, targetClassId, rewardedIndex, rankPoint,
         isComplete, error)
};

// Set false and Title 0 take the title away.
struct PKS_CZ_SET_CHARACTERTITLE : PKS_BASE {
  bool Set{};
  int32_t Title{};
  FIELDS(Set, Title)
};

struct PKS_ZC_CHARACTERTITLE : PKS_BASE {
  Seq<int32_t> Titles{empty};
  FIELDS(Titles)
};

}  // namespace Packet::Message
