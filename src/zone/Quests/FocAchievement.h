// A player's achievements: their counts, and the amounts that the service hasn't been told yet.
#pragma once

#include <vector>

#include "base/Sym.h"
#include "foundation/Util/Clock.h"
#include "zone/Contracts/ILeaveWorldProcess.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"
#include "zone/Quests/Batch.h"

namespace ZoneServerLib::Components::Basic {

struct AchievementInstance {
  int32_t ClassId = 0, CurrentLevel = 0, RewardLevel = 0;
  int32_t Value = 0;  // the service's value

  bool Completed() const { return CurrentLevel == RewardLevel; }
};

class FocAchievement : public FOComponent, public ILeaveWorldProcess {
 public:
  void Load(const Seq<AchievementModel>& achievements);
  const OrderedMap<int32_t, AchievementInstance>& Achievements() const { return _achievements; }
  // Claims the rewards of the given achievements, or of all that are complete.
  void Reward(const Seq<int32_t>& achievements, bool all);
  // Sends the service the amounts that were counted here.
  Promise<> UpdateChangedAchievement();
  Promise<> ForcedSyncCachedAchievements() { return UpdateChangedAchievement(); }
  Promise<> SaveData() override { return UpdateChangedAchievement(); }

  // Events. Each counts for the rows of the table "Achievement" that name it.
  void UpdateAchievement(std::string_view sourceType, std::string_view sourceValue, int32_t amount);
  // Updates the achievements that watch this property of the character.
  void UpdateCharPropertyAchievement(std::string_view propName);
  // Updates the achievements that watch this property of the current job.
  void UpdateJobPropertyAchievement(std::string_view propName);
  void UpdateAbilityAchievement();
  // `source` is the NPC's grade or race.
  void UpdateKillOfNpcAchievement(std::string_view source, int32_t amount);
  void UpdateDungeonAchievement(std::string_view category, int32_t type);
  void UpdateGetItemAchievement(std::string_view itemType, std::string_view group, int32_t count);
  // The name is the "Extend" of the crafted item's row.
  void UpdateCraftAchievement(std::string_view itemExtendName);
  void UpdateFurnitureAchievement(int32_t count);
  // `value` is the number of the family's fellows.
  void SyncFellowTotalCountAchievement(int32_t value);
  void SyncFellowRankUpAchievement();

  void OnAdded() override;
  void OnRemoved() override;
  void OnUpdate(double elapsedTime) override;

 private:
  // A row, and the parts of its "SourceValue" around the first ':'.
  struct Source {
    int32_t classId;
    Str value, kind, word;
    bool hasWord, isMax, isSum;
  };
  struct Amounts {
    Quest::Counts sums, maxima;

    bool empty() const { return sums.empty() && maxima.empty(); }
    void PutBack(const Amounts& sent);
  };

  const std::vector<Source>& SourcesOf(std::string_view sourceType);
  const Source* Find(std::string_view sourceType, std::string_view sourceValue);
  void AddCachedMaxValue(int32_t id, int32_t value);
  void AddCachedSumValue(int32_t id, int32_t amount);
  // The value for the client: the service's, with the amounts that it hasn't been told yet.
  int32_t Shown(int32_t id) const;
  void SendValues(const std::vector<int32_t>& ids);
  void AddStored(int32_t id, int32_t amount);
  void Set(const AchievementModel& achievement);

  OrderedMap<int32_t, AchievementInstance> _achievements;
  OrderedMap<Str, std::vector<Source>> sources_;  // by "SourceType", in the table's order
  Quest::Batch<FocAchievement, Amounts> batch_;
  Util::Clock _updateTimer{30};
  bool _runningReward = false;
  std::vector<Sym> watched_;  // the character's properties that achievements watch
  Subscription propertyChanges_;
};

}  // namespace ZoneServerLib::Components::Basic
