/*
 * Counts what a player does on its map and tells, condition by condition, whether a quest's row is
 * met. OnReceiveMsg raises counters by name until the message of leaving the map empties them. The
 * checks take the checker, the message and the row: those for events start from the message, those
 * for temporary state read the counters, and the rest ask the player. None changes a counter, so a
 * message must reach OnReceiveMsg first if it is to count in a check that it causes.
 */
#include "zone/Quests/SubQuestEventChecker.h"

#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "services/WebGameService/QuestNames.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Items/FamilyProperty.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocQuestCommon.h"
#include "zone/Quests/FocQuestMain.h"
#include "zone/Quests/FocQuestSub.h"

namespace ZoneServerLib::Components::Quest {

using namespace ServiceCommon::IESNames;
using IES::IESTableManager::GetClass;
using Counts = SubQuestEventChecker::Counts;

bool SubQuestEventChecker::IsKnown(int32_t questId) const {
  auto quests = player_.QuestSub();
  return quests && quests->IsUnlockedQuest(questId);
}

// Both the id and the body's type must fit before a counter moves, so a body of another type is
// ignored.
void SubQuestEventChecker::OnReceiveMsg(std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (msgId == ServerMsg::leavedMap) return Clear();
  if (const auto kill = As<NotifyNpcKillMessage>(msgBody); kill && msgId == QuestMsg::NotifyNpcKill)
    ++_monKillCount[kill->ClassNameOfTarget];
  if (const auto click = As<NotifyClickMessage>(msgBody); click && msgId == QuestMsg::NotifyClick) ++_npcTriggerCount[click->TargetName];
  if (const auto progress = As<NotifyProgressMessage>(msgBody)) {
    if (msgId == QuestMsg::NotifyCollecting) ++_collectCount[progress->ClassNameOfTarget];
    if (msgId == QuestMsg::NotifyItemUsed) ++_itemUseCount[progress->ClassNameOfTarget];
  }
  // This adds the amount, not one per message: gains of 3 and then 2 make 5.
  if (const auto change = As<ItemCountUpdateMessage>(msgBody); change && msgId == QuestMsg::NotifyItemAdded)
    _itemGetCount[change->ClassNameOfTarget] += change->AddCount;
}

// The list holds pointers because a list of the maps themselves would clear copies. A counter left
// out of it would keep its numbers on the next map.
void SubQuestEventChecker::Clear() {
  for (Counts* counts : {&_collectCount, &_itemUseCount, &_itemGetCount, &_monKillCount, &_npcTriggerCount}) counts->clear();
}

namespace SubQuestEventCheckerHelper {

#define CHECK(name)                                                                                  \
  bool name([[maybe_unused]] SubQuestEventChecker& checker, [[maybe_unused]] std::string_view msgId, \
            [[maybe_unused]] Ptr<MessageBase> msgBody, IESClass& quest)

// Events: the message has the name that the row asks for.

static Str TargetOf(Ptr<MessageBase> msgBody) {
  if (const auto progress = As<NotifyProgressMessage>(msgBody)) return progress->ClassNameOfTarget;
  if (const auto kill = As<NotifyNpcKillMessage>(msgBody)) return kill->ClassNameOfTarget;
  if (const auto click = As<NotifyClickMessage>(msgBody)) return click->TargetName;
  if (const auto completed = As<ChangedQuestStateMessage>(msgBody)) return completed->questName;
  return {};
}
// Without the test of the body, a message that has none could pass with an empty name against an
// empty column.
static bool IsTarget(MsgId wanted, std::string_view msgId, Ptr<MessageBase> msgBody, const IESClass& quest, Sym column) {
  return msgId == wanted && msgBody && TargetOf(msgBody) == quest.GetStringOrDefault(column);
}
CHECK(EventCheck_Collecting) { return IsTarget(QuestMsg::NotifyCollecting, msgId, msgBody, quest, PropNames::Event_Collecting); }
CHECK(EventCheck_ItemUse) { return IsTarget(QuestMsg::NotifyItemUsed, msgId, msgBody, quest, PropNames::Event_ItemUse); }
CHECK(EventCheck_NpcKill) { return IsTarget(QuestMsg::NotifyNpcKill, msgId, msgBody, quest, PropNames::Event_NpcKill); }
CHECK(EventCheck_TriggerNpc) { return IsTarget(QuestMsg::NotifyClick, msgId, msgBody, quest, PropNames::Event_NpcTrigger); }
CHECK(EventCheck_QuestComplete) { return IsTarget(QuestMsg::completedQuest, msgId, msgBody, quest, PropNames::Event_QuestComplete); }

// The message only says that some region was entered; the player's place decides which. The column
// names a row of StaticNpc, and the object of that class on the map is the region's middle.
CHECK(EventCheck_EnterRegion) {
  const auto npc = GetClass(TableNames::StaticNpc, quest.GetStringOrDefault(PropNames::Event_EnterRegion));
  const auto map = checker.Player().CurrentMap();
  if (msgId != QuestMsg::enterRegion || !npc || !map) return false;
  for (const auto object : map->GetFieldObjects()) {
    // The first object of the class settles the answer, so a second one of the same class isn't
    // tried.
    if (object->ClassName() != npc->ClassName()) continue;
    if (!object->ContainsKey("CheckRange")) {
      Logger::Log::Error("SubQuestEventChecker", "EventChecker_EnterRegion {0} doesn't have column 'CheckRange'", object->ClassName());
      return false;
    }
    const double range = object->Get("CheckRange");
    // Squares spare the root. With a range of 5, a distance of 3 gives 9 < 25 and passes, while
    // exactly 5 gives 25 < 25 and fails.
    return checker.Player().Position().SqrDistanceTo(object->Position()) < range * range;
  }
  return false;
}

// Checks of the player's counts on this map.

static bool HasAll(const Counts& counts, const IESClass& quest, Sym column) {
  // A name that was never counted fails, even if the row wants 0 of it. If the row wants A 2 and B
  // 1, a count of A 5 alone fails. An empty column passes.
  const auto wanted = GetStringIntDictionary(quest, column);
  return std::all_of(wanted.begin(), wanted.end(), [&](const auto& entry) {
    const int32_t* count = counts.Find(entry.first);
    return count && *count >= entry.second;
  });
}
// All names add up, whichever they are: 2 of A and 3 of B meet a column of 5. The sum has 64 bits
// so that adding counts of 32 bits doesn't overflow it.
static bool HasSum(const Counts& counts, const IESClass& quest, Sym column) {
  int64_t sum = 0;
  for (const auto& [name, count] : counts) sum += count;
  return sum >= quest.GetIntOrDefault(column);
}
CHECK(TempStateCheck_Collecting) { return HasAll(checker.CollectCount(), quest, PropNames::TempState_Collecting); }
CHECK(TempStateCheck_CollectingGroup) { return HasSum(checker.CollectCount(), quest, PropNames::TempState_CollectingGroup); }
CHECK(TempStateCheck_NpcKill) { return HasAll(checker.MonKillCount(), quest, PropNames::TempState_NpcKill); }
CHECK(TempStateCheck_NpcKillGroup) { return HasSum(checker.MonKillCount(), quest, PropNames::TempState_NpcKillGroup); }
CHECK(TempStateCheck_TriggerNpc) { return HasAll(checker.NpcTriggerCount(), quest, PropNames::TempState_NpcTrigger); }
CHECK(TempStateCheck_ItemUse) { return HasAll(checker.ItemUseCount(), quest, PropNames::TempState_ItemUse); }
CHECK(TempStateCheck_ItemGet) { return HasAll(checker.ItemGetCount(), quest, PropNames::TempState_ItemGet); }

// Checks of the player's possessions and state.

CHECK(StateCheck_ItemHave) {
  const auto wanted = GetStringIntDictionary(quest, PropNames::State_ItemHave);
  return std::all_of(wanted.begin(), wanted.end(),
                     [&](const auto& entry) { return checker.Player().ItemCount(entry.first) >= entry.second; });
}
CHECK(StateCheck_Level) { return checker.Player().Level() >= quest.GetIntOrDefault(PropNames::State_Level); }
CHECK(StateCheck_Zone) {
  const auto map = checker.Player().CurrentMap();
  return map && map->ClassName() == quest.GetStringOrDefault(PropNames::State_Zone);
}
CHECK(StateCheck_Unlock) {
  // A player without family properties passes.
  auto family = checker.Player().FamilyProps();
  const auto unlocks = GetStringArray(quest, PropNames::State_Unlock);
  return !family || std::all_of(unlocks.begin(), unlocks.end(), [&](const Str& name) { return family->CheckUnlock(name); });
}

static bool HasJobLevel(FieldObject& player, const std::pair<const Str, int32_t>& wanted) {
  // Level 0 fails even where the row asks for 0, so an entry of 0 means at least level 1.
  const int32_t level = player.JobLevel(wanted.first);
  return level > 0 && level >= wanted.second;
}
CHECK(StateCheck_JobLevel) {
  const auto wanted = GetStringIntDictionary(quest, PropNames::State_JobLevel);
  return std::all_of(wanted.begin(), wanted.end(), [&](const auto& entry) { return HasJobLevel(checker.Player(), entry); });
}
// An empty column fails here, though it passes in StateCheck_JobLevel, because any_of finds
// nothing in an empty list.
CHECK(StateCheckAtLeast_JobLevel) {
  const auto wanted = GetStringIntDictionary(quest, PropNames::State_AtLeast_JobLevel);
  return std::any_of(wanted.begin(), wanted.end(), [&](const auto& entry) { return HasJobLevel(checker.Player(), entry); });
}

// Other quests: how many of those that the column lists pass, and how many there are. Quests of a kind that the player
// can't have don't count; unknown ones are never done.
struct Passed {
  size_t passed = 0, all = 0;
};
template <class F>
static Passed CountQuests(FieldObject& player, const IESClass& quest, Sym column, const F& passes) {
  Passed result;
  for (const Str& name : GetStringArray(quest, column)) {
    const auto other = GetClass(TableNames::Quest, name);
    // A name without a row is taken for a sub-quest and gets id 0. If the player has sub-quests,
    // it still counts in `all` and keeps StateCheck_QuestComplete from passing: two done and one
    // unknown give 2 of 3.
    Ptr<FocQuestCommon> quests = player.QuestSub();
    if (other && other->GetBoolOrDefault(PropNames::MainQuest)) quests = player.QuestMain();
    if (!quests) continue;
    ++result.all;
    result.passed += passes(*quests, other ? other->ClassId() : 0);
  }
  return result;
}
static bool IsCompleted(FocQuestCommon& quests, int32_t classId) { return classId != 0 && quests.IsCompletedQuest(classId); }
CHECK(StateCheck_QuestComplete) {
  // With nothing to count, 0 == 0 passes; StateAtLeastCheck_QuestComplete fails then.
  const auto [passed, all] = CountQuests(checker.Player(), quest, PropNames::State_QuestComplete, IsCompleted);
  return passed == all;
}
CHECK(StateAtLeastCheck_QuestComplete) {
  return CountQuests(checker.Player(), quest, PropNames::State_AtLeast_QuestComplete, IsCompleted).passed > 0;
}
CHECK(StateCheck_QuestProgress) {
  // A quest without a record passes as well, so only a recorded state other than Started fails.
  // `state` is read only if the call returned true.
  const auto isInProgress = [](FocQuestCommon& quests, int32_t classId) {
    ProgressCheckerState state;
    return !quests.TryGetStateFromRecord(classId, state) || state == ProgressCheckerState::Started;
  };
  const auto [passed, all] = CountQuests(checker.Player(), quest, PropNames::State_QuestProgress, isInProgress);
  return passed == all;
}
#undef CHECK

// No jobs in the row means every job. The player's class name is compared, not its job levels.
bool JobCheck_AtLeastOne(SubQuestEventChecker& checker, IESClass& quest) {
  const Seq<Str> jobs = GetStringArray(quest, PropNames::State_Job);
  return jobs.empty() || jobs.Contains(checker.Player().ClassName());
}

}  // namespace SubQuestEventCheckerHelper
}  // namespace ZoneServerLib::Components::Quest
