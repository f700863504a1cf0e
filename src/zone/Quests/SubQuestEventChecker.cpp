#include "zone/Quests/SubQuestEventChecker.h"

#include "data/IES/IESClass.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Components::Quest::SubQuestEventCheckerHelper {

bool EventCheck_Collecting(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool EventCheck_ItemUse(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool EventCheck_NpcKill(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool EventCheck_TriggerNpc(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool EventCheck_QuestComplete(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool EventCheck_EnterRegion(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool TempStateCheck_Collecting(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool TempStateCheck_CollectingGroup(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool TempStateCheck_ItemGet(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool TempStateCheck_ItemUse(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool TempStateCheck_NpcKill(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool TempStateCheck_NpcKillGroup(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool TempStateCheck_TriggerNpc(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool StateCheck_ItemHave(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool StateCheck_Level(SubQuestEventChecker& checker, std::string_view, Ptr<MessageBase>, IESClass& quest) {
  return checker.Player().Level() >= quest.GetInt("State_Level");
}
bool StateCheck_JobLevel(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool StateCheck_QuestComplete(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool StateCheck_QuestProgress(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool StateCheck_Unlock(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool StateCheck_Zone(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool StateAtLeastCheck_QuestComplete(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }
bool StateCheckAtLeast_JobLevel(SubQuestEventChecker&, std::string_view, Ptr<MessageBase>, IESClass&) { return {}; }

bool JobCheck_AtLeastOne(SubQuestEventChecker& checker, IESClass& quest) {
  const Seq<Str> jobs = GetStringArray(quest, "Job");
  for (const Str& job : jobs)
    if (job == checker.Player().ClassName()) return true;
  return jobs.empty();
}

}  // namespace ZoneServerLib::Components::Quest::SubQuestEventCheckerHelper
