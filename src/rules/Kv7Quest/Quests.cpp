/*
 * Reads the columns of a quest's row that say what triggers it, what it targets and whether
 * anything restricts it. Both trigger readers look at the common column first and then at the one
 * by job category; they differ in the type of the value and in what they return for none. Nothing
 * is kept between calls but a constant list of column names.
 */
#include "rules/Kv7Quest/Quests.h"

#include <algorithm>

#include "data/IES/IESClass.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "rules/ServiceCommon/PropNames.h"

namespace Kv7Quest {

using namespace ServiceCommon::IESNames::PropNames;

namespace PropertyLoader {

Str GetTrigger(const IES::IESClass& quest, const Str& jobCategory) {
  // The mere presence of the common column decides: even an empty text there keeps the job column
  // from being read.
  if (quest.ContainsKey(trigger)) return quest.GetStringOrDefault(trigger);
  if (jobCategory.IsNull()) return "";
  const auto byJob = GetStringDictionary(quest, trigger_job);
  const Str* value = byJob.Find(jobCategory);
  return value ? *value : "";
}

int32_t GetTriggerInt(const IES::IESClass& quest, const Str& jobCategory, int32_t defaultValue) {
  if (quest.ContainsKey(trigger)) return quest.GetIntOrDefault(trigger);
  if (jobCategory.IsNull()) return defaultValue;
  const auto byJob = GetStringIntDictionary(quest, trigger_job);
  const int32_t* value = byJob.Find(jobCategory);
  return value ? *value : defaultValue;
}

Seq<Str> GetTargetNames(const IES::IESClass& quest) {
  Seq<Str> names(base::empty);
  // Each target is parsed as a pair of texts, of which the name comes first; the second part is
  // dropped.
  for (const Str& target : GetStringArray(quest, Target)) names.Add(Util::StringParserNew::ToStringString(target).first);
  return names;
}

}  // namespace PropertyLoader

bool ConditionChecker::HasNoCondition(const IES::IESClass& baseClass) {
  // A column counts by being in the row, whatever its value. A new kind of condition has to be
  // added here, or quests that have just that one pass as free of conditions.
  static const Sym conditions[] = {Event_Collecting,
                                   Event_ItemUse,
                                   Event_NpcKill,
                                   Event_NpcTrigger,
                                   Event_QuestComplete,
                                   Event_EnterRegion,
                                   TempState_Collecting,
                                   TempState_CollectingGroup,
                                   TempState_ItemGet,
                                   TempState_ItemUse,
                                   TempState_NpcKill,
                                   TempState_NpcKillGroup,
                                   TempState_NpcTrigger,
                                   State_ItemHave,
                                   State_Level,
                                   State_JobLevel,
                                   State_QuestComplete,
                                   State_QuestProgress,
                                   State_Unlock,
                                   State_Zone,
                                   State_AtLeast_QuestComplete,
                                   State_AtLeast_JobLevel};
  return std::none_of(std::begin(conditions), std::end(conditions), [&](Sym name) { return baseClass.ContainsKey(name); });
}

}  // namespace Kv7Quest
