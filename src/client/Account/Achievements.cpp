#include "client/Account/Achievements.h"

#include <algorithm>
#include <optional>

#include "base/Format.h"
#include "client/Web/RankingRequests.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"

namespace ClientLib {

using IES::IESTableManager::Contains, IES::IESTableManager::GetClass, IES::IESTableManager::GetTable;
using WebGameService::Contracts::Models::RankingEventType;

namespace {

// The groups into which the fog over a zone is divided; none if its tables don't tell.
std::optional<int32_t> CountFogGroups(const IES::IESClass& achievement) {
  const auto zone = GetClass("Zone", achievement.Category());
  if (!zone) return std::nullopt;
  const Str name = Format("{0}_mapfog", zone->ClassName());
  if (!Contains(name)) {
    Logger::Log::Error("Client",
                       "InitFieldAchievementData : UseMapFog가 true인데, 맵포그 테이블이 없습니다 - {0}. The zone says that it has fog, "
                       "and has no such table.",
                       name);
    return std::nullopt;
  }
  const auto rows = GetTable(name)->GetByCategory("MapFogData");
  if (rows.empty()) {
    Logger::Log::Error("Client", "InitFieldAchievementData : not found MapFogData - {0}", name);
    return std::nullopt;
  }
  OrderedSet<int32_t> groups;
  for (const auto row : rows) groups.Add(row->GetIntOrDefault("GroupID"));
  return static_cast<int32_t>(groups.size());
}

}  // namespace

Ptr<IES::IESClass> AchievementReward(const IES::IESClass& achievement, int32_t level) {
  if (!Contains("AchievementReward")) return nullptr;
  for (const auto reward : IES::IESTableManager::GetByCategory("AchievementReward", achievement.ClassName()))
    if (reward->GetIntOrDefault("Level") == level) return reward;
  return nullptr;
}

AchievementData& Achievements::Of(int32_t classId) {
  if (AchievementData* known = all_.Find(classId)) return *known;
  AchievementData& data = all_[classId];
  data.ClassId = classId;
  const auto row = GetClass("Achievement", classId);
  if (const auto reward = row ? AchievementReward(*row, data.Level) : nullptr) data.MaxValue = reward->GetIntOrDefault("Value");
  return data;
}

void Achievements::Init() {
  if (Contains("Achievement"))
    for (const auto& row : GetTable("Achievement")->Rows()) Of(row->ClassId());

  goals_.clear();
  if (!Contains("FieldAchievement")) return;
  for (const auto& row : GetTable("FieldAchievement")->Rows()) {
    std::optional<int32_t> count;
    if (row->GetStringOrDefault("Type") != "MapFog") {
      count = row->ContainsKey("Value") ? static_cast<int32_t>(IES::GetStringArray(*row, "Value").size()) : 0;
    } else {
      try {
        count = CountFogGroups(*row);
      } catch (const std::exception& error) {
        Logger::Log::Error("Client", "{0} : {1}", "InitFieldAchievementData", error.what());
      }
    }
    if (count) goals_[row->ClassId()] = {.ClassId = row->ClassId(), .MaxCount = *count};
  }
}

void Achievements::Forget(Ended what) {
  if (what == Ended::Zone) return;
  all_.clear();
  Init();
  if (what == Ended::Session) results_.clear();
}

void Achievements::Reach(int32_t classId, int32_t level, int32_t maxValue, bool isComplete) {
  AchievementData& data = Of(classId);
  data.Level = level;
  data.MaxValue = maxValue;
  data.IsComplete = isComplete;
}

bool Achievements::CountGoal(int32_t classId, int32_t count, bool isRewarded) {
  FieldAchievementData* goal = goals_.Find(classId);
  if (!goal) return false;
  goal->Count = count;
  goal->IsRewarded = isRewarded;
  return true;
}

bool Achievements::RewardGoal(int32_t classId) {
  FieldAchievementData* goal = goals_.Find(classId);
  if (goal) goal->IsRewarded = true;
  return goal;
}

// Results in rankings.

const std::vector<RewardRankingInfo>& Achievements::ResultsOf(int32_t contentsId) const {
  static const std::vector<RewardRankingInfo> none;
  const auto* found = results_.Find(contentsId);
  return found ? *found : none;
}

void Achievements::Add(const RewardRankingInfo& result) {
  auto& known = results_[result.contentsId];
  if (std::ranges::none_of(known, [&](const auto& each) { return each.type == result.type && each.seasonIdx == result.seasonIdx; }))
    known.push_back(result);
}

std::optional<RewardRankingInfo> Achievements::Reward(int32_t contentsId, RankingEventType type) {
  for (RewardRankingInfo& result : results_[contentsId]) {
    if (result.type != type || result.isRewarded) continue;
    result.isRewarded = true;
    return result;
  }
  return {};
}

void Achievements::LoadResults() {
  using ErrorCode = WebGameService::Contracts::Models::Response::RankRewardInfoListResponse::ErrorCode;
  WebReqGetRankingRewardInfos(client_).Then([this](const auto& answer) {
    if (answer.Error != ErrorCode::Ok) {
      if (answer.Error != ErrorCode::NotFound) Logger::Log::Debug("Client", "Fail to GetRankingRewardInfos {0}", EnumName(answer.Error));
      return;
    }
    for (const auto& reward : answer.RankingRewardList)
      if (!reward.IsRewarded)
        Add({reward.Type, reward.ContentsId, reward.SeasonIdx, reward.Rank, reward.JobId, reward.Point, reward.CharName});
  });
}

}  // namespace ClientLib
