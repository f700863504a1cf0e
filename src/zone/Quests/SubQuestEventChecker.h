// The conditions under which sub-quests can start: the player's counts since it
// entered the map, and a check for each kind of condition in a quest's row.
#pragma once

#include <string_view>

#include "base/OrderedMap.h"
#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Components::Quest {

class SubQuestEventChecker {
 public:
  // By class name.
  using Counts = OrderedMap<Str, int32_t>;

  explicit SubQuestEventChecker(FieldObject& player) : player_(player) {}

  FieldObject& Player() const { return player_; }
  // Whether the player has, or had, the quest.
  bool IsKnown(int32_t questId) const;

  void OnReceiveMsg(std::string_view msgId, Ptr<MessageBase> msgBody);
  void Clear();

  const Counts& CollectCount() const { return _collectCount; }
  const Counts& ItemUseCount() const { return _itemUseCount; }
  const Counts& ItemGetCount() const { return _itemGetCount; }
  const Counts& MonKillCount() const { return _monKillCount; }
  const Counts& NpcTriggerCount() const { return _npcTriggerCount; }

 private:
  FieldObject& player_;
  Counts _collectCount, _itemUseCount, _itemGetCount, _monKillCount, _npcTriggerCount;
};

// Whether the row's condition of that name is met now. `msgBody` is the message that caused the check.
namespace SubQuestEventCheckerHelper {

using Check = bool(SubQuestEventChecker& checker, std::string_view msgId, Ptr<MessageBase> msgBody, IESClass& quest);

Check EventCheck_Collecting, EventCheck_ItemUse, EventCheck_NpcKill, EventCheck_TriggerNpc, EventCheck_QuestComplete,
    EventCheck_EnterRegion;
Check TempStateCheck_Collecting, TempStateCheck_CollectingGroup, TempStateCheck_ItemGet, TempStateCheck_ItemUse, TempStateCheck_NpcKill,
    TempStateCheck_NpcKillGroup, TempStateCheck_TriggerNpc;
Check StateCheck_ItemHave, StateCheck_Level, StateCheck_JobLevel, StateCheck_QuestComplete, StateCheck_QuestProgress, StateCheck_Unlock,
    StateCheck_Zone, StateAtLeastCheck_QuestComplete, StateCheckAtLeast_JobLevel;

// Whether the quest is for the player's job.
bool JobCheck_AtLeastOne(SubQuestEventChecker& checker, IESClass& quest);

}  // namespace SubQuestEventCheckerHelper
}  // namespace ZoneServerLib::Components::Quest
