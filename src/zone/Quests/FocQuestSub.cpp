/*
 * Runs a player's sub-quests through a queue: loading, starting, cancelling or removing a step is
 * an entry in processList with a state of its own. OnUpdate discards entries that are over and
 * works only on the front one; while that waits for the service the rest wait too, which keeps the
 * requests for a quest in order. SaveData instead goes through the whole queue at once. Answers
 * can arrive after a reload, so their handlers check the component and the step before they change
 * the steps.
 */
#include "zone/Quests/FocQuestSub.h"

#include <algorithm>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "services/WebGameService/Cheat.h"
#include "services/WebGameService/QuestNames.h"
#include "services/WebGameService/StoredItem.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/QuestOwner.h"

namespace ZoneServerLib::Components {

using namespace NonFieldObjects;
using namespace ServiceCommon::IESNames;
using enum ProgressCheckerState;
using IES::IESTableManager::GetClass;
using ProcessState = FocQuestSub::QuestProcess::State;

constexpr char kLogger[] = "FocQuestSub";

FocQuestSub::FocQuestSub() = default;
FocQuestSub::~FocQuestSub() = default;

void FocQuestSub::OnAdded() { _eventChecker = std::make_unique<Quest::SubQuestEventChecker>(*Parent()); }

void FocQuestSub::LoadProgressChecker(const Seq<DbIESObject>& checkers) {
  Seq<DbIESObject> records = checkers;
  // Stored quests aren't new to the player, so the copies are marked before they become the
  // record.
  for (DbIESObject& record : records.Edit()) record.Props.Set("IsNew", 0);
  _initQuestList.clear();
  _record.InitRecord(records, *Parent());
  if (_eventChecker) _eventChecker->Clear();
  for (const DbIESObject& record : records) {
    const auto quest = GetClass(TableNames::Quest, record.ClassId);
    if (!quest) {
      Logger::Log::Warn("LoadProgressChecker", "{0} - class not found - idspace: {1}, clssid: {2}", Quest::NamesOf(Parent()), "Quest",
                        record.ClassId);
      continue;
    }
    // Also finds an earlier record of the same batch, which sits in the queue as Loaded.
    if (HasProgressChecker(record.ClassId)) {
      Logger::Log::Error(kLogger, "{0} - Duplicate ClassId : {1} is skipped. ", Quest::NamesOf(Parent()), record.ClassId);
      continue;
    }
    const auto state = static_cast<ProgressCheckerState>(record.GetOrDefault("Status", 0));
    if (state == NeverStarted || state == Canceled || state == Completed) continue;
    const CheckerPtr checker = CreateProgressChecker(quest, {{"IsNew", 0}});
    if (!checker) continue;
    const bool isHeld = state == WaitLeaveDungeonForComplete || state == LoadedWaitLeaveDungeon;
    // Both kinds of held step go on as WaitLeaveDungeonForComplete, and the remaining states start
    // again. The stored count is kept in either case.
    ProgressChecker_Init(*checker, record.GetOrDefault("Value", 0), isHeld ? WaitLeaveDungeonForComplete : WaitingForStart, true, false);
    // Noted before the step is queued; OnCheckerInPlace strikes the name off once the step is in
    // the map.
    _initQuestList.push_back(checker->ClassName());
    Enqueue(record.ClassId, ProcessState::Loaded, true, checker);
  }
}

void FocQuestSub::OnUpdate(double elapsedTime) {
  std::erase_if(processList, [](const Process& process) { return process->IsOver(); });
  // If a start and a cancel of quest 10 are queued, the first update sends the start, and later
  // ones find it in Starting and do nothing. After the answer the entry is discarded, and only
  // then does the cancel run, on a step that now exists. The pointer is copied because the call
  // may change the queue.
  if (!processList.empty()) ProcessList(Process(processList.front()));
  CompleteListProcess();
  UnlockProcess();
  UpdateDb(elapsedTime);
  ProgressChecker_Update(elapsedTime);
  ForEachChecker([](const CheckerPtr& checker) {
    // Asked again in each update for as long as the step stays in this state.
    if (checker->State() == WaitLeaveDungeonForComplete) checker->ChangeStateToWaitingForCompletion1();
  });
  _record.Update();
}

// Steps.

FocQuestSub::CheckerPtr FocQuestSub::CreateProgressChecker(Ptr<IESClass> quest, Dict<Str, int32_t> props) {
  const auto script = quest ? MakeScript() : nullptr;
  if (!script) return nullptr;
  // Only LoadProgressChecker passes IsNew itself, as 0; the steps of both kinds of start get 1.
  if (!props.contains("IsNew")) props.Set("IsNew", 1);
  return std::make_shared<ProgressCheckerSub>(*quest, *Parent(), script, props);
}

// Replaces a step with the same id without asking, which is how CheatStartProcess restarts a
// quest. The other callers check for a running step first.
void FocQuestSub::AddSubProgressChecker(const CheckerPtr& checker) {
  ProgressChecker_Init(*checker, 0, NeverStarted, false, true);
  ProgressCheckers[checker->ClassId()] = checker;
  ProgressChecker_Start(checker);
  OnCheckerInPlace(checker->ClassName());
}

void FocQuestSub::OnCheckerInPlace(const Str& className) {
  // The message goes out once, when the last loaded step is in place. The result of std::erase
  // matters: later starts find the list empty already and must not send it again.
  if (std::erase(_initQuestList, className) && _initQuestList.empty())
    Parent()->OnReceiveQuestMsg(Parent(), QuestMsg::initedFocQuestSub, nullptr);
}

bool FocQuestSub::ContainsCheckerByGroupName(const Str& groupName) const {
  // Looks only at steps in the map, not at queued ones. Callers must not pass an empty name, since
  // steps without a group would all match each other.
  return std::any_of(ProgressCheckers.begin(), ProgressCheckers.end(),
                     [&](const auto& entry) { return entry.second->Group() == groupName; });
}

void FocQuestSub::OnRemoveProgressChecker(int32_t classId) {
  const CheckerPtr checker = Find(classId);
  if (!checker) return;
  // A cancelled step leaves the map at once, so its quest can be started again; a step that ended
  // otherwise waits for its turn in the queue.
  if (checker->State() == Canceled) {
    ProgressCheckers.Remove(classId);
  } else {
    Enqueue(classId, ProcessState::Remove);
  }
}

// The queue.

void FocQuestSub::Enqueue(int32_t classId, QuestProcess::State state, bool saveDb, const CheckerPtr& checker) {
  processList.push_back(std::make_shared<QuestProcess>(QuestProcess{classId, state, checker, saveDb}));
}

bool FocQuestSub::IsInProcessList(int32_t classId) const {
  return std::any_of(processList.begin(), processList.end(),
                     [&](const Process& process) { return process->classId == classId && !process->IsOver(); });
}
// Counts only the states that lead to a running step. With a PreCancel for quest 10 in the queue
// this is false, while IsInProcessList is true.
bool FocQuestSub::IsAddedToProcessList(int32_t classId) const {
  return std::any_of(processList.begin(), processList.end(), [&](const Process& process) {
    const auto state = process->state;
    return process->classId == classId && (state == ProcessState::Loaded || state == ProcessState::PreStart ||
                                           state == ProcessState::CheatStart || state == ProcessState::Starting);
  });
}
bool FocQuestSub::HasProgressChecker(int32_t classId) {
  return IsAddedToProcessList(classId) || FocQuestCommon::HasProgressChecker(classId);
}

Promise<> FocQuestSub::ProcessList(const Process& process) {
  switch (process->state) {
    case ProcessState::Loaded:
      LoadedProcess(*process);
      break;
    case ProcessState::PreCancel:
      return CancelProgressChecker(process, false);
    // Differs from PreCancel only in the interaction flag that is sent to the service.
    case ProcessState::PreCancel_2:
      return CancelProgressChecker(process, true);
    case ProcessState::PreStart:
      return PreStartProcess(process);
    case ProcessState::CheatStart:
      return CheatStartProcess(process);
    case ProcessState::Remove:
      if (const CheckerPtr checker = Find(process->classId)) {
        ProgressCheckers.Remove(process->classId);
        checker->Dispose();
      }
      process->state = ProcessState::Finished;
      break;
    // Starting and Canceling end up here: the request isn't sent again, and the caller gets the
    // answer that is already awaited. SaveData relies on this.
    default:
      break;
  }
  return process->answer;
}

void FocQuestSub::LoadedProcess(QuestProcess& process) {
  const CheckerPtr checker = process.checker;
  process.state = ProcessState::Finished;
  ProgressCheckers[process.classId] = checker;
  // A held step isn't started again; it only gets ProgressChecker_InitRx, and its state goes into
  // the record.
  if (checker->State() == WaitLeaveDungeonForComplete) {
    checker->ProgressChecker_InitRx();
    if (checker->SaveDB()) _record.InsertOrUpdateRecord(checker->GetDbIESObject(), false);
  } else {
    ProgressChecker_Start(checker);
  }
  OnCheckerInPlace(checker->ClassName());
}

Promise<> FocQuestSub::StartWhen(const Promise<>& answer, const Process& process, const CheckerPtr& checker, std::string_view failure) {
  // Set before the answer comes, so that the next updates don't send the request again.
  process->state = ProcessState::Starting;
  const auto self = Quest::Later(*this);
  // The handlers share ownership of the process, so they can still set its state after the queue
  // has dropped it. A refusal is logged and handled here, so it doesn't fail the promise that
  // SaveData waits for.
  process->answer = answer.Then(
      [=] {
        process->state = ProcessState::Finished;
        const auto quests = self.lock();
        // The quests may have been reloaded meanwhile, and include this one.
        if (quests && quests->Parent() && !quests->ProgressCheckers.contains(process->classId)) quests->AddSubProgressChecker(checker);
      },
      [process, text = Str(failure)](const std::exception& error) {
        process->state = ProcessState::Error;
        Logger::Log::Error(kLogger, "{0}", text.empty() ? Str(error.what()) : text);
      });
  return process->answer;
}

Promise<> FocQuestSub::PreStartProcess(const Process& process) {
  const int32_t classId = process->classId;
  if (const CheckerPtr checker = Find(classId)) {
    process->state = ProcessState::Error;
    Logger::Log::Error(kLogger, "StartQuest fail:{0}, already started{1}", checker->ClassName(), Quest::OwnerOf(Parent()));
    return process->answer;
  }
  const CheckerPtr checker = CreateProgressChecker(GetClass(TableNames::Quest, classId), {{"SaveDB", process->saveDb}});
  const Str group = checker ? checker->Group() : Str();
  // Only one step of a group may run at a time. Steps without a group aren't limited.
  if (!group.empty() && ContainsCheckerByGroupName(group)) {
    process->state = ProcessState::Error;
    Logger::Log::Warn("StartQuest", "duplicate quest group({0}){1}", group, Quest::OwnerOf(Parent()));
    return process->answer;
  }
  const auto persistency = Quest::PersistencyOf(Parent());
  // A step that isn't saved needs no persistency client: it is added below in the same call,
  // without a request.
  if (!checker || (checker->SaveDB() && !persistency)) {
    process->state = ProcessState::Error;
  } else if (checker->SaveDB()) {
    return StartWhen(persistency->Send(Web::QuerySubQuestStart{classId}), process, checker, "");
  } else {
    process->state = ProcessState::Finished;
    AddSubProgressChecker(checker);
  }
  return process->answer;
}

Promise<> FocQuestSub::CheatStartProcess(const Process& process) {
  const auto quest = GetClass(TableNames::Quest, process->classId);
  const CheckerPtr checker = CreateProgressChecker(quest, {});
  const auto persistency = Quest::PersistencyOf(Parent());
  const bool isRunning = ProgressCheckers.contains(process->classId);
  // The order of the tests matters: an unknown quest gives no checker, so quest is not
  // dereferenced when it is null.
  if (!checker || quest->GetBoolOrDefault(PropNames::MainQuest) || (!isRunning && checker->SaveDB() && !persistency)) {
    process->state = ProcessState::Error;
  } else if (!isRunning && checker->SaveDB()) {
    return StartWhen(persistency->Send(Web::CheatCommand{"startsubquest", {"FocQuestSub", checker->ClassName()}}), process, checker,
                     Format("Cheat_QuestStart fail:{0}", checker->ClassName()));
  } else {
    process->state = ProcessState::Finished;
    // The restarted step begins at 0, so what was noted about the old step's count no longer
    // applies.
    if (isRunning) ProgressPropSyncedInfos.Remove(process->classId);
    AddSubProgressChecker(checker);
  }
  return process->answer;
}

Promise<> FocQuestSub::CancelProgressChecker(const Process& process, bool interaction) {
  const CheckerPtr checker = Find(process->classId);
  const auto persistency = Quest::PersistencyOf(Parent());
  if (!checker || (checker->SaveDB() && !persistency)) {
    process->state = ProcessState::Error;
    return process->answer;
  }
  // The service doesn't know such a step, so it is cancelled at once.
  if (!checker->SaveDB()) {
    process->state = ProcessState::Finished;
    checker->Cancel(this);
    return process->answer;
  }
  // The step itself goes on until the service agrees; if it refuses, only this process ends in
  // Error.
  process->state = ProcessState::Canceling;
  const auto self = Quest::Later(*this);
  process->answer = persistency->Send(Web::QueryCancelProgress{process->classId, interaction, false})
                        .Then(
                            [=] {
                              process->state = ProcessState::Finished;
                              const auto quests = self.lock();
                              // A reload or a restart may have put another step in its place,
                              // which this answer must not cancel.
                              if (!quests || !quests->Parent() || !quests->Holds(*checker)) return;
                              quests->ProgressPropSyncedInfos.Remove(process->classId);
                              checker->Cancel(quests.get());
                              quests->_record.CancelRecord(process->classId);
                            },
                            [process](const std::exception& error) {
                              // Logged before the state is overwritten, so the entry shows the
                              // state in which the request failed.
                              Logger::Log::Error(kLogger, "CancelProgressChecker info:classId:{0}, state:{1} - {2}", process->classId,
                                                 process->state, error.what());
                              process->state = ProcessState::Error;
                            });
  return process->answer;
}

Promise<> FocQuestSub::SaveData() {
  Seq<Promise<>> saves{empty};
  // The entries don't wait for each other here. Loaded steps get into the map in this loop, before
  // SaveCounts() is called.
  for (const Process& process : std::exchange(processList, {})) saves.Add(ProcessList(process));
  saves.Add(SaveCounts());
  return Promise<>::All(saves);
}

void FocQuestSub::QuestTruncate() {
  // Drops entries that haven't run yet. Requests already sent are still answered, and their
  // handlers then look at what is in the map.
  processList.clear();
  TruncateCommon();
}

void FocQuestSub::Cheat_QuestStart(std::string_view questName) {
  const auto quest = GetClass(TableNames::Quest, questName);
  if (!quest) return;
  if (quest->GetBoolOrDefault(PropNames::MainQuest)) {
    Logger::Log::Debug(kLogger, "main quest can't start by cheat{0}", Quest::OwnerOf(Parent()));
  } else if (!IsAddedToProcessList(quest->ClassId())) {
    Enqueue(quest->ClassId(), ProcessState::CheatStart);
  }
}

}  // namespace ZoneServerLib::Components
