// A player's quests of the day.
#pragma once

#include "base/Str.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocDailyQuest : public FOComponent {
 public:
  void Load(const Seq<DailyQuestModel>& quests) {}
  // Of one quest; of all together.
  void RewardRequest(int32_t questClass) {}
  void TotalRewardRequest(int32_t targetClass) {}
  void UpdateDailyQuestCount(std::string_view type, int32_t count) {}
  void UpdateGetItemDailyQuest(std::string_view group, std::string_view subCategory, int32_t count) {}
};

}  // namespace ZoneServerLib::Components::Basic
