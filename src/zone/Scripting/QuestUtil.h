// Questions of scripts about a player's quests, and the completion of their steps. Unknown
// quests are never there, done or complete.
#pragma once

#include "base/Routine.h"
#include "foundation/TaskSchedulerLib/ITask.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting {

namespace QuestExtensions {

bool HasQuestProgressChecker(FieldObject& pc, std::string_view className);
// Whether the player has all items that the completion takes. Sub-quests other than those of jobs take none.
bool HasRemoveQuestItem(FieldObject& pc, std::string_view className);
bool IsCompletedQuest(FieldObject& pc, std::string_view className);
// The NPC may be null. Afterwards starts the next quest, if one is named.
void CompleteQuestProgressChecker(Ptr<FieldObject> pc, Ptr<FieldObject> npc, const Str& completeProg, const Str& nextProg = {});
// The quest if a click on that NPC would complete it now, or null.
Ptr<IESClass> GetAutoCompleteQuest(FieldObject& pc, IMessageTarget& target, int32_t questId);

}  // namespace QuestExtensions

namespace QuestUtil {

bool TryGetQuestStatus(FieldObject& pc, std::string_view questName, ProgressCheckerState& status);
inline bool HasQuestItem(FieldObject& pc, std::string_view questName) { return QuestExtensions::HasRemoveQuestItem(pc, questName); }
inline void AutoQuestComplete(Ptr<FieldObject> npc, Ptr<FieldObject> pc, const Str& endCheckerName, const Str& nextCheckerName) {
  QuestExtensions::CompleteQuestProgressChecker(pc, npc, endCheckerName, nextCheckerName);
}
// Completes the player's step of the quest after a click on the dialogue, or at once if its name is null.
Routine<Ref<ts::ITask>> QuestCompleteDialog(int32_t npcHandle, Ptr<FieldObject> pc, Str questClass, Str dialogName);

// Whether the zone in the player's client spawns the NPC.
bool IsLocalNpc(std::string_view className);
// NPCs that don't count for quests that ask for anything killed in a zone.
bool ExcludeKillZone(std::string_view npcClassName);

}  // namespace QuestUtil
}  // namespace ZoneServerLib::Scripting
