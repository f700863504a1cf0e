// A player's achievements on the maps. Progress isn't stored here: it follows from the player's
// discoveries and uncovered fog.
#pragma once

#include "base/Enum.h"
#include "base/OrderedMap.h"
#include "base/Str.h"
#include "services/WebGameService/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFieldAchievement : public FOComponent {
 public:
  // The values of the column "Type".
  ENUM(TypeName, int32_t, FindWarpStatue, FindNpc, FindMonster, FindCollectingResource, FindDistrictObj, MapFog, MainQuest, SubQuest,
       RepeatableQuest);

  // Both lists may be absent. The second one has the zones without fog.
  void Load(const Seq<FieldAchievementRewardInfo>& achievements, const Seq<int32_t>& mapfogCompleteList);
  void Reward(int32_t fieldAchieveId);
  void RewardAll();

  // Counts a discovery on the current map; without a name the achievement is only counted anew.
  void ProcessFieldAchieve(TypeName typeName, std::string_view value);
  void ProcessFieldAchieveQuest(std::string_view questClassName);
  // `curCount` groups of the zone's fog are uncovered, or all.
  void ProcessFieldAchieveMapFog(int32_t zoneId, int32_t curCount, bool isComplete);

 private:
  int32_t GetFieldAchieveCount(const IESClass& row, std::string_view wikiCategory);
  // For achievements about discoveries: tells the player, and the service once all are found.
  void Progress(const IESClass& row, TypeName typeName);
  void CompleteCommon(int32_t id);
  void Report(int32_t id, int32_t count);
  // `log` is called with an error code of the answer.
  template <class Log>
  void Complete(int32_t id, std::string_view kind, Log log);
  void Claim(bool all, int32_t id, std::string_view logText);

  OrderedSet<int32_t> _rewardedList;
};

}  // namespace ZoneServerLib::Components::Basic
