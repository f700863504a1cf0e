// A player's master achievements: counters that last for a season.
#pragma once

#include <optional>

#include "base/Str.h"
#include "foundation/Util/Clock.h"
#include "foundation/Util/ExpiryCache.h"
#include "services/WebGameService/Fwd.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Objects/FOComponent.h"
#include "zone/Quests/Batch.h"

namespace ZoneServerLib::Components::Basic {

class FocMasterAchievement : public FOComponent, public ILeaveWorldProcess {
 public:
  using MasterAchievementModel = WebGameService::Contracts::Models::MasterAchievementModel;

  struct AchievementInfo {
    int32_t SeasonIdx = 0, ClassId = 0;
    int32_t Count = 0;  // the service's value
    int32_t LastRewardedIdx = 0;
    int16_t IsComplete = 0;
    int32_t TotalCount = 0;  // the count that all rewards need
    Str RewardCategory;
  };

  void RewardRequest(int32_t targetClassId, int32_t rewardClassId);
  void DungeonCountCheck(std::string_view dungeonCategory, int32_t added, bool isCompleteType);
  void UpdateRequest(std::string_view className, int32_t added);
  void NpcKillCheck(std::string_view grade, std::string_view race, int32_t amount);
  // Call it when a quest is complete.
  void QuestCheck(bool isRepeat);
  void ItemGetCheck(std::string_view group, int32_t count);

  // The counters by name.
  const OrderedMap<Str, AchievementInfo>& Counters() const { return _masterAchievement; }
  // Sends the service the amounts that were counted here.
  Promise<> MasterAchievementCountUpdate();
  Promise<> SaveData() override;
  // Takes over the service's counts, also those of refused changes.
  void UpdateMasterAchievement(const Dict<int32_t, int32_t>& successCounts, const Dict<int32_t, int32_t>& failedCounts);

  void OnAdded() override;
  void OnUpdate(double elapsedTime) override;

 private:
  // Null between seasons.
  Ptr<IESClass> CurrentSeason();
  void InitSeason();
  void OnPostSeasonInit(int32_t seasonIdx, const IESClass& season, const Seq<MasterAchievementModel>& models);
  void SendMasterAchievementListToClient();
  AchievementInfo* Find(int32_t classId);

  OrderedMap<Str, AchievementInfo> _masterAchievement;
  Quest::Batch<FocMasterAchievement, Quest::Counts> batch_;
  Util::Clock _updateTimer{30};
  std::optional<Util::ExpiryCache<Ptr<IESClass>>> _seasonCache;
  std::optional<int32_t> _lastSeasonIndex;  // the season to which the counters belong
  bool isLoading_ = false, _isRunningRewardRequest = false;
  double retryDelay_ = 0;  // seconds until the season may be requested again
};

}  // namespace ZoneServerLib::Components::Basic
