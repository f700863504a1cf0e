#include "client/Account/AchievementData.h"

#include <algorithm>
#include <optional>

#include "base/Format.h"
#include "client/Web/RankingRequests.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"

namespace ClientLib {

using IES::IESTableManager::Contains, IES::IESTableManager::GetClass, IES::IESTableManager::GetTable;

namespace {

// The groups into which the fog over a zone is divided; none if its tables don't tell.
std::optional<int32_t> CountFogGroups(const IES::IESClass& achievement) {
  const auto zone = GetClass("Zone", achievement.Category());
  if (!zone) return std::nullopt;
  const Str name = Format("{0}_mapfog", zone->ClassName());
  if (!Contains(name)) {
    Logger::Log::Error("Client", "InitFieldAchievementData : UseMapFog가 true인데, 맵포그 테이블이 없습니다 - {0}", name);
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

Client::AchievementData::AchievementData(int32_t classId) : ClassId(classId) {
  const auto row = IES::IESTableManager::GetClass("Achievement", classId);
  const auto reward = row ? AchievementReward(*row, Level) : nullptr;
  MaxValue = reward ? reward->GetIntOrDefault("Value") : 1;
}

Ptr<IES::IESClass> AchievementReward(const IES::IESClass& achievement, int32_t level) {
  if (!Contains("AchievementReward")) return nullptr;
  for (const auto reward : IES::IESTableManager::GetByCategory("AchievementReward", achievement.ClassName()))
    if (reward->GetIntOrDefault("Level") == level) return reward;
  return nullptr;
}

void InitAchievementData(Client& client) {
  if (!Contains("Achievement")) return;
  for (const auto& row : GetTable("Achievement")->Rows()) {
    Ref<Client::AchievementData>& data = client.AchievementDataCollection[row->ClassId()];
    if (!data) data = Ref<Client::AchievementData>::New(row->ClassId());
  }
}

void InitFieldAchievementData(Client& client) {
  client.FieldAchievement.clear();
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
    if (!count) continue;
    const auto data = Ref<Client::FieldAchievementData>::New();
    data->ClassId = row->ClassId();
    data->MaxCount = *count;
    client.FieldAchievement[row->ClassId()] = data;
  }
}

void InitRankingRewards(Client& client) {
  using ErrorCode = WebGameService::Contracts::Models::Response::RankRewardInfoListResponse::ErrorCode;
  WebReqGetRankingRewardInfos(client).Then([&client](const auto& answer) {
    if (answer.Error != ErrorCode::Ok) {
      if (answer.Error != ErrorCode::NotFound) Logger::Log::Debug("Client", "Fail to GetRankingRewardInfos {0}", EnumName(answer.Error));
      return;
    }
    for (const auto& reward : answer.RankingRewardList) {
      if (reward.IsRewarded) continue;
      auto& known = client.LastRankingInfos[reward.ContentsId];
      const bool isKnown =
          std::ranges::any_of(known, [&](const auto& info) { return info->type == reward.Type && info->seasonIdx == reward.SeasonIdx; });
      if (isKnown) continue;
      known.push_back(Ref<Client::RewardRankingInfo>::New(Client::RewardRankingInfo{
          reward.Type, reward.ContentsId, reward.SeasonIdx, reward.Rank, reward.JobId, reward.Point, reward.CharName, reward.IsRewarded}));
    }
  });
}

}  // namespace ClientLib
