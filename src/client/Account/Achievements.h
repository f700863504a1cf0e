// How far the family is with its achievements and with the goals of each field, and its results in rankings.
#pragma once

#include <optional>
#include <vector>

#include "base/OrderedMap.h"
#include "client/Session/Subject.h"
#include "data/IES/Fwd.h"
#include "services/WebGameService/Ranking.h"

namespace ClientLib {

struct AchievementData {
  int32_t ClassId = 0, Value = 0, Level = 1;
  int32_t MaxValue = 1;  // needed for the next level
  bool IsComplete = false;

  bool IsDue() const { return !IsComplete && Value >= MaxValue; }  // its reward can be taken
};

struct FieldAchievementData {
  int32_t ClassId = 0, Count = 0, MaxCount = 0;
  bool IsRewarded = false;

  bool IsComplete() const { return Count >= MaxCount; }
};

struct RewardRankingInfo {
  WebGameService::Contracts::Models::RankingEventType type{};
  int32_t contentsId = 0, seasonIdx = 0, rank = 0, jobId = 0, point = 0;
  Str charName;
  bool isRewarded = false;
};

class Achievements final : public Subject {
 public:
  using Subject::Subject;

  // Reads the tables: an achievement for each row of "Achievement" that has none yet, and the fields' goals anew.
  void Init();

  // All of them are by class id; null if there is none.
  const OrderedMap<int32_t, AchievementData>& All() const { return all_; }
  Ptr<const AchievementData> Find(int32_t classId) const { return all_.Find(classId); }
  void Count(int32_t classId, int32_t value) { Of(classId).Value = value; }
  void Reach(int32_t classId, int32_t level, int32_t maxValue, bool isComplete);

  // One for each row of "FieldAchievement" that can be counted.
  const OrderedMap<int32_t, FieldAchievementData>& Goals() const { return goals_; }
  Ptr<const FieldAchievementData> FindGoal(int32_t classId) const { return goals_.Find(classId); }
  // False if there is no such goal.
  bool CountGoal(int32_t classId, int32_t count, bool isRewarded);
  bool RewardGoal(int32_t classId);

  // Of one ranking: those whose reward could be taken since the login.
  const std::vector<RewardRankingInfo>& ResultsOf(int32_t contentsId) const;
  // Asks the web game service for them.
  void LoadResults();
  // Unless it is known.
  void Add(const RewardRankingInfo& result);
  // Marks the family's result as rewarded. Nothing if none waits for a reward.
  std::optional<RewardRankingInfo> Reward(int32_t contentsId, WebGameService::Contracts::Models::RankingEventType type);

  void Forget(Ended what) override;

 private:
  AchievementData& Of(int32_t classId);

  OrderedMap<int32_t, AchievementData> all_;
  OrderedMap<int32_t, FieldAchievementData> goals_;
  OrderedMap<int32_t, std::vector<RewardRankingInfo>> results_;
};

// The reward of an achievement at that level, or null.
Ptr<IES::IESClass> AchievementReward(const IES::IESClass& achievement, int32_t level);

}  // namespace ClientLib
