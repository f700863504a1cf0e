// A player's master achievements.
#pragma once

#include "base/Str.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocMasterAchievement : public FOComponent {
 public:
  void RewardRequest(int32_t targetClassId, int32_t rewardClassId) {}
  void DungeonCountCheck(std::string_view dungeonCategory, int32_t added, bool isCompleteType) {}
  void UpdateRequest(std::string_view className, int32_t added) {}
  void NpcKillCheck(std::string_view grade, std::string_view race, int32_t amount) {}
  // A quest is complete.
  void QuestCheck(bool isRepeat) {}
  void ItemGetCheck(std::string_view group, int32_t count) {}
};

}  // namespace ZoneServerLib::Components::Basic
