// A player's achievements on the maps.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFieldAchievement : public FOComponent {
 public:
  // Both lists may be absent. The second one has the zones without fog.
  void Load(const Seq<FieldAchievementRewardInfo>& achievements, const Seq<int32_t>& mapfogCompleteList) {}
  void Reward(int32_t fieldAchieveId) {}
  void RewardAll() {}
};

}  // namespace ZoneServerLib::Components::Basic
