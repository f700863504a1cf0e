/*
 * Answers scripts' questions about a player's quests and sends the messages that finish one step
 * and start the next. The quest's row decides whether the player's main or sub-quest object is
 * asked, and a missing row or object gives false or null. Nothing is completed here directly: the
 * player receives quest messages, the completing one before the starting one. The dialogue routine
 * first waits for a click and then completes the step by that same path.
 */
#include "zone/Scripting/QuestUtil.h"

#include "data/IES/IESTableManager.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "services/WebGameService/QuestNames.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocQuestMain.h"
#include "zone/Quests/FocQuestSub.h"
#include "zone/Scripting/ScriptDialog.h"

namespace ZoneServerLib::Scripting {

using namespace ServiceCommon::IESNames;
using IES::IESTableManager::GetClass;
using Quests = Ptr<FocQuestCommon>;

static Quests QuestsOf(FieldObject& pc, bool isMain) { return isMain ? Quests(pc.QuestMain()) : Quests(pc.QuestSub()); }
static bool IsMain(const IESClass& quest) { return quest.GetBoolOrDefault(PropNames::MainQuest); }
static bool IsOfJob(const IESClass& quest) { return quest.Category() == "Quest_Job"; }

// Asks the player's main or sub-quests, whichever the quest belongs to.
template <class R>
static R Ask(FieldObject& pc, Ptr<IESClass> quest, R (FocQuestCommon::*question)(int32_t)) {
  // An unknown quest gives R(), which is false for the yes-or-no questions below, just as for a
  // player without the quest object.
  if (!quest) return {};
  const Quests quests = QuestsOf(pc, IsMain(*quest));
  return quests ? (quests.get()->*question)(quest->ClassId()) : R();
}

namespace QuestExtensions {

bool HasQuestProgressChecker(FieldObject& pc, std::string_view className) {
  return Ask(pc, GetClass(TableNames::Quest, className), &FocQuestCommon::HasProgressChecker);
}

bool HasRemoveQuestItem(FieldObject& pc, std::string_view className) {
  const auto quest = GetClass(TableNames::Quest, className);
  if (!quest) return false;
  // Steps of side quests take their things themselves, once all are there.
  const bool isOfJob = IsOfJob(*quest), isMain = !isOfJob && IsMain(*quest);
  // A job quest is looked up among the sub-quests even if its row has MainQuest set, because
  // isMain is then false.
  const Quests quests = QuestsOf(pc, isMain);
  // Only main and job quests have their items checked. For other quests the answer is true as soon
  // as the sub-quest object exists.
  return quests && ((!isOfJob && !isMain) || quests->HasRemoveItem(quest->ClassId()));
}

bool IsCompletedQuest(FieldObject& pc, std::string_view className) {
  return Ask(pc, GetClass(TableNames::Quest, className), &FocQuestCommon::IsCompletedQuest);
}

void CompleteQuestProgressChecker(Ptr<FieldObject> pc, Ptr<FieldObject> npc, const Str& completeProg, const Str& nextProg) {
  if (!pc) return;
  // Without an NPC the player is the sender and the handle stays 0, so both messages still have a
  // sender.
  const Ptr<IMessageTarget> sender = npc ? npc : Ptr<FieldObject>(pc);
  CompleteProgressCheckerMessage complete;
  complete.completeProgClassName = completeProg;
  complete.npcHandle = npc ? npc->Handle() : 0;
  pc->OnReceiveQuestMsg(sender, QuestMsg::completeProgressChecker, &complete);
  if (nextProg.empty()) return;
  StartQuestMessage start;
  start.questName = nextProg;
  pc->OnReceiveQuestMsg(sender, QuestMsg::startQuestByScript, &start);
}

Ptr<IESClass> GetAutoCompleteQuest(FieldObject& pc, IMessageTarget& target, int32_t questId) {
  const auto quest = GetClass(TableNames::Quest, questId);
  if (!quest) return nullptr;
  const Quests quests = QuestsOf(pc, IsMain(*quest));
  if (!quests) return nullptr;
  return quests->GetCompletableTriggerQuest(target.ClassName(), target.GetStringOrDefault(PropNames::DialogExtend), questId);
}

}  // namespace QuestExtensions

namespace QuestUtil {

bool TryGetQuestStatus(FieldObject& pc, std::string_view questName, ProgressCheckerState& status) {
  // Set before the early returns, so that a caller who gets false for an unknown quest reads
  // NeverStarted and not an old value.
  status = ProgressCheckerState::NeverStarted;
  const auto quest = GetClass(TableNames::Quest, questName);
  if (!quest) return false;
  const Quests quests = QuestsOf(pc, !IsOfJob(*quest));
  return quests && quests->TryGetQuestStatus(questName, status);
}

Routine<Ref<ts::ITask>> QuestCompleteDialog(int32_t npcHandle, Ptr<FieldObject> pc, Str questClass, Str dialogName) {
  ScriptLib::DialogScope dialog;
  // Null, not empty, means that there is no dialogue: an empty name would still be looked up as
  // one.
  if (!dialogName.IsNull()) {
    auto click = ScriptLib::ScriptDialog::WaitForClick(dialog.DialogSelect(pc, npcHandle, dialogName, questClass));
    co_yield click;
  }
  // Asked after the click, since the step may have gone while the routine waited.
  if (!QuestExtensions::HasQuestProgressChecker(*pc, questClass)) co_return;
  // The NPC may have left during the wait, so it is found again by its handle. Without a map the
  // step is completed without an NPC.
  const auto map = pc->CurrentMap();
  QuestExtensions::CompleteQuestProgressChecker(pc, map ? map->GetFieldObject(npcHandle) : nullptr, questClass);
}

bool IsLocalNpc(std::string_view className) {
  const auto npc = GetClass(TableNames::Npc, className);
  // A row without the column counts as local, an unknown NPC doesn't.
  return npc && npc->GetBoolOrDefault("IsLocalGen", true);
}
bool ExcludeKillZone(std::string_view npcClassName) { return npcClassName == "rootcrystal"; }

}  // namespace QuestUtil
}  // namespace ZoneServerLib::Scripting
