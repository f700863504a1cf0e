// A player's achievements.
#pragma once

#include "base/Promise.h"
#include "zone/Contracts/IAchievement.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocAchievement : public FOComponent, public IAchievement {
 public:
  void Load(const Seq<AchievementModel>& achievements) {}
  // Those that are asked for, or all that are complete.
  void Reward(const Seq<int32_t>& achievements, bool all) {}
  // Sends the service what has been counted here.
  Promise<> ForcedSyncCachedAchievements() { return Promise<>::Resolved(); }
  // How many fellows the family has.
  void SyncFellowTotalCountAchievement(int32_t value) {}
  void SyncFellowRankUpAchievement() {}
  void UpdateDungeonAchievement(std::string_view category, int32_t type) {}
  void UpdateAbilityAchievement() {}
  // Of the current job.
  void UpdateJobPropertyAchievement(std::string_view propName) {}
  void UpdateAchievement(std::string_view sourceType, std::string_view sourceValue, int32_t amount) {}
  // An NPC's class, grade or race.
  void UpdateKillOfNpcAchievement(std::string_view source, int32_t amount) {}
  // What the crafted item extends.
  void UpdateCraftAchievement(std::string_view itemExtendName) {}
  void UpdateGetItemAchievement(std::string_view itemType, std::string_view group, int32_t count) {}
};

}  // namespace ZoneServerLib::Components::Basic
