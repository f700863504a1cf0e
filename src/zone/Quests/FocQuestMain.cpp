/*
 * Keeps the chain of main quests going: stored or newly started quests are queued in addQuestList,
 * and AddListProcess turns them into running steps. An update first drops ended steps, then adds
 * the queued ones, then completes finished steps and sends counts. If the chain has stopped when a
 * map is entered, or if a completion fails, RefreshMainQuest has the service send the quests
 * again, and Restore reloads both this component and the sub-quests from the answer. isRestoring_
 * keeps such requests from overlapping.
 */
#include "zone/Quests/FocQuestMain.h"

#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "services/WebGameService/QuestNames.h"
#include "services/WebGameService/StoredItem.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/FocQuestSub.h"
#include "zone/Quests/QuestOwner.h"

namespace ZoneServerLib::Components {

using namespace NonFieldObjects;
using namespace ServiceCommon::IESNames;
using enum ProgressCheckerState;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;

constexpr char kLogger[] = "FocQuestMain";

static bool IsMain(Ptr<IESClass> quest) { return quest && quest->GetBoolOrDefault(PropNames::MainQuest); }

void FocQuestMain::LoadProgressChecker(const Seq<DbIESObject>& checkers) {
  // The record takes finished and cancelled quests too, as GuaranteeMainQuest looks there for the
  // last main quest. Only the others are queued as steps.
  _record.InitRecord(checkers, *Parent());
  // Needed beside ProgressCheckers: queued quests get there only in AddListProcess, so a second
  // record in this batch would go unnoticed.
  OrderedSet<int32_t> known;
  for (const DbIESObject& record : checkers) {
    const auto quest = GetClass(TableNames::Quest, record.ClassId);
    if (!quest) {
      Error(kLogger, "{0} - LoadProgressChecker - Not found:  {1}", Quest::NamesOf(Parent()), record.ClassId);
      continue;
    }
    if (known.contains(record.ClassId) || ProgressCheckers.contains(record.ClassId)) {
      Error(kLogger, "{0} - LoadProgressChecker - Duplicate ClassId : {1} is skipped. ", Quest::NamesOf(Parent()), record.ClassId);
      continue;
    }
    known.Add(record.ClassId);
    const auto state = static_cast<ProgressCheckerState>(record.GetOrDefault("Status", 0));
    if (state != Canceled && state != Completed) addQuestList.push_back({quest, record.GetOrDefault("Value", 0), state, true});
  }
}

void FocQuestMain::OnUpdate(double elapsedTime) {
  RemoveListProcess();
  AddListProcess();
  CompleteListProcess();
  UpdateDb(elapsedTime);
  ProgressChecker_Update(elapsedTime);
  ForEachChecker([](const CheckerPtr& checker) {
    // A held step is tried again in each update, and ProgressChecker_InitRx follows only when the
    // change of state succeeds.
    if (checker->State() == LoadedWaitLeaveDungeon && checker->ChangeStateToWaitingForCompletion1()) checker->ProgressChecker_InitRx();
  });
  _record.Update();
}

void FocQuestMain::RemoveListProcess() {
  for (const int32_t classId : std::exchange(removeList, {})) {
    const CheckerPtr checker = Find(classId);
    if (!checker) continue;
    // Taken out of the map before Dispose(), so code that runs in there no longer finds the step.
    // The local pointer keeps it alive.
    ProgressCheckers.Remove(classId);
    checker->Dispose();
  }
}

void FocQuestMain::AddListProcess() {
  for (const AddQuest& quest : std::exchange(addQuestList, {})) {
    const auto script = MakeScript();
    if (!script) continue;
    const auto checker = std::make_shared<ProgressCheckerMain>(*quest.baseClass, *Parent(), script);
    const bool isHeld = quest.state == WaitLeaveDungeonForComplete || quest.state == LoadedWaitLeaveDungeon;
    // A held step goes on waiting and an unstarted one starts as new. Any other stored state
    // becomes WaitingForStart: the step starts again, but with its stored count.
    const auto state = isHeld ? LoadedWaitLeaveDungeon : quest.state == NeverStarted ? NeverStarted : WaitingForStart;
    ProgressChecker_Init(*checker, quest.value, state, quest.isLoad, state == NeverStarted);
    if (isHeld && checker->SaveDB()) _record.InsertOrUpdateRecord(checker->GetDbIESObject(), false);
    // In the map before the start, so that Find() and Holds() know the step while it starts.
    ProgressCheckers[checker->ClassId()] = checker;
    ProgressChecker_Start(checker);
  }
}

// Quests that follow another one.

void FocQuestMain::StartQuestByWeb(std::string_view questName) {
  const auto isNamed = [&](const AddQuest& quest) { return quest.baseClass->ClassName() == questName; };
  if (std::any_of(addQuestList.begin(), addQuestList.end(), isNamed))
    return Error(kLogger, "StartQuestByWeb fail:{0}, already reserved to start", questName);
  const auto quest = GetClass(TableNames::Quest, questName);
  // Sub-quests are passed over without a log entry, since SetNextQuest hands over whatever quests
  // the service started.
  if (!IsMain(quest)) return;
  if (ProgressCheckers.contains(quest->ClassId())) return Error(kLogger, "StartQuestByWeb fail:{0}, already started", questName);
  addQuestList.push_back({quest, 0, NeverStarted, false});
}

void FocQuestMain::SetNextQuest(const Seq<int32_t>& startedQuests) {
  for (const int32_t classId : startedQuests)
    if (const auto quest = GetClass(TableNames::Quest, classId)) StartQuestByWeb(quest->ClassName());
}

// GuaranteeMainQuest and its requests.

void FocQuestMain::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  FocQuestCommon::OnReceiveMsg(sender, msgId, msgBody);
  // Comes before OnReceiveMsgEx, so that steps taken from the queue here are in place when that
  // method gets the message.
  if (msgId == ServerMsg::enteredMap) GuaranteeMainQuest();
  OnReceiveMsgEx(sender, msgId, msgBody);
}

bool FocQuestMain::GetOnGoingQuest() {
  return std::any_of(ProgressCheckers.begin(), ProgressCheckers.end(),
                     [](const auto& entry) { return entry.second->State() != Completed && IsMain(entry.second->Row()); });
}

void FocQuestMain::GuaranteeMainQuest() {
  // Queued quests become steps first; otherwise quests that were just loaded would look like a
  // stopped chain and cause a needless request.
  AddListProcess();
  if (GetOnGoingQuest()) return;
  const auto last = _record.LastMainQuestOrDefault();
  const auto quest = last ? GetClass(TableNames::Quest, last->ClassId) : nullptr;
  // Only a known last quest without a next one ends the chain. If there is no record, or its quest
  // isn't in the table, the service is asked.
  if (quest && GetStringArray(*quest, PropNames::NextProgressChecker).empty()) return;
  RefreshMainQuest();
}

void FocQuestMain::RefreshMainQuest() {
  if (isRestoring_ || !Quest::PersistencyOf(Parent())) return;
  isRestoring_ = true;
  // Counts go first: the answer replaces the local steps, and progress that the service doesn't
  // know yet would be lost.
  Seq<Promise<>> counts{SaveCounts()};
  if (auto sub = Parent()->QuestSub()) counts.Add(sub->SaveCounts());
  const auto self = Quest::Later(*this);
  // Goes on even if the service refuses a count.
  Promise<>::All(counts)
      .Catch([] {})
      .Then([self] {
        const auto quests = self.lock();
        const auto persistency = quests ? Quest::PersistencyOf(quests->Parent()) : nullptr;
        // Leads to the failure handler below, which clears isRestoring_ so that a later call can
        // try again.
        if (!persistency) throw base::Error("no pc");
        return persistency->Send(Web::QueryRestoreMainQuest{});
      })
      .Done(
          [self](const WebGameService::Contracts::QueryRestoreMainQuest::Response& answer) {
            const auto quests = self.lock();
            if (!quests) return;
            quests->isRestoring_ = false;
            if (quests->Parent() && answer.Success) quests->Restore(answer.Quests);
          },
          [self] {
            if (const auto quests = self.lock()) quests->isRestoring_ = false;
          });
}

void FocQuestMain::Restore(const Seq<DbIESObject>& quests) {
  Seq<DbIESObject> main{empty}, others{empty};
  // A quest that isn't in the table counts as not main and lands in the others.
  for (const DbIESObject& record : quests) (IsMain(GetClass(TableNames::Quest, record.ClassId)) ? main : others).Add(record);
  auto sub = Parent()->QuestSub();
  // Both components are emptied before either loads, since LoadProgressChecker skips ids that are
  // still under way.
  QuestTruncate();
  if (sub) sub->QuestTruncate();
  LoadProgressChecker(main);
  if (sub) sub->LoadProgressChecker(others);
}

void FocQuestMain::QuestTruncate() {
  addQuestList.clear();
  TruncateCommon();
  // Cleared last, as ending the steps can queue their ids here, and a leftover id could remove a
  // reloaded step of the same quest.
  removeList.clear();
}

void FocQuestMain::Cheat_ResetQuest(const Seq<DbIESObject>& dbObjs) {
  QuestTruncate();
  LoadProgressChecker(dbObjs);
}

}  // namespace ZoneServerLib::Components
