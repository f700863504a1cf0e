// Progress of achievements, and rewards of rankings that wait to be taken.
#pragma once

#include "client/Session/Client.h"

namespace ClientLib {

struct Client::AchievementData {
  int32_t ClassId, Value = 0, Level = 1;
  int32_t MaxValue;  // needed for the next level
  bool IsComplete = false;

  explicit AchievementData(int32_t classId);
};

struct Client::FieldAchievementData {
  int32_t ClassId = 0, Count = 0, MaxCount = 0;
  bool IsRewarded = false;
  bool IsComplete() const { return Count >= MaxCount; }
};

struct Client::RewardRankingInfo {
  WebGameService::Contracts::Models::RankingEventType type{};
  int32_t contentsId = 0, seasonIdx = 0, rank = 0, jobId = 0, point = 0;
  Str charName;
  bool isRewarded = false;
};

// The reward of an achievement at that level, or null.
Ptr<IES::IESClass> AchievementReward(const IES::IESClass& achievement, int32_t level);

// Adds an achievement for each row of "Achievement" that has none yet.
void InitAchievementData(Client& client);
// Anew, one for each row of "FieldAchievement" that can be counted.
void InitFieldAchievementData(Client& client);
// Asks the web game service for the rewards that weren't taken yet, and adds what is new.
void InitRankingRewards(Client& client);

}  // namespace ClientLib
