// FocQuestSub: unlocks, starts and cancels sub-quests.
#include "data/IES/IESTable.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "services/WebGameService/Logging.h"
#include "services/WebGameService/QuestNames.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Quest.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/LookupModule.h"
#include "zone/Quests/FocDialogManager.h"
#include "zone/Quests/FocQuestSub.h"
#include "zone/Quests/QuestOwner.h"

namespace ZoneServerLib::Components {

using namespace ServiceCommon::IESNames;
using enum ProgressCheckerState;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;
using ProcessState = FocQuestSub::QuestProcess::State;

constexpr char kLogger[] = "FocQuestSub";
// After a failed unlock request, UnlockProcess waits this long in engine time: a failure at 500
// blocks the next request until 510.
constexpr double kRetryDelay = 10;

// A row without the SaveDB property counts as stored. Only a quest that turns it off bypasses the
// unlock request and goes without a record.
static bool IsStored(const IESClass& quest) { return quest.GetBoolOrDefault(PropNames::SaveDB, true); }
static bool IsMain(const IESClass& quest) { return quest.GetBoolOrDefault(PropNames::MainQuest); }
static Str StartTypeOf(const IESClass& quest) { return quest.GetStringOrDefault("StartType"); }
static Str UnlockDialogOf(const IESClass& quest) { return quest.GetStringOrDefault("UnlockDialog"); }

// The base class sees the message first. A quest message has to match by type and by id, because
// one type serves several ids: a StartQuestMessage can lead to StartQuest, StartByDialog or
// AcceptByDialog.
void FocQuestSub::OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  FocQuestCommon::OnReceiveMsg(sender, msgId, msgBody);
  if (msgId == ServerMsg::leavedMap) RemoveTempQuests();
  if (const auto start = As<StartQuestMessage>(msgBody)) {
    if (msgId == QuestMsg::startQuestByQuestGroupMgr) StartQuest(start->questName, start->saveDb);
    if (msgId == QuestMsg::startQuestByScript || msgId == QuestMsg::startQuestByDialog) StartByDialog(start->questName);
    if (msgId == QuestMsg::acceptQuestByDialog) AcceptByDialog(start->questName);
  }
  if (const auto cancel = As<CancelGroupQuestMessage>(msgBody); cancel && msgId == QuestMsg::cancelQuestByGroupMgr)
    CancelGroupQuest(cancel->ParentQuest, cancel->groupName, cancel->Dispose);
  OnReceiveMsgEx(sender, msgId, msgBody);

  // Without an event checker no event can unlock a quest, but the direct requests above still
  // work. The checker takes in the message before the lookup, which then works with both of them.
  if (!_eventChecker) return;
  _eventChecker->OnReceiveMsg(msgId, msgBody);
  Seq<int32_t> startable;
  GetEngine()->LookupModule().TryGetStartableSubQuests(*_eventChecker, msgId, msgBody, startable);
  for (const int32_t classId : startable) UnlockQuest(classId);
}

// Unlocking.

void FocQuestSub::UnlockQuest(int32_t classId) {
  const auto quest = GetClass(TableNames::Quest, classId);
  // Events can repeat, so a quest is passed over if it is already recorded, waiting for the next
  // request or part of the one under way.
  if (!quest || _record.Contains(classId) || _unlockQuests.Contains(classId) || unlocking_.Contains(classId)) return;
  if (IsStored(*quest)) {
    _unlockQuests.Add(classId);
  } else if (!HasProgressChecker(classId)) {
    // The quest has no record, so each such event offers it again.
    ProcessByStartType(*quest, StartTypeOf(*quest), false);
  }
}

// Sends all waiting quests in one request. Only one request runs at a time, and a non-empty
// unlocking_ marks it; events that arrive meanwhile fill _unlockQuests for the next one. A call
// with nothing to send, or before unlockTime_, changes nothing, so it can be repeated freely.
void FocQuestSub::UnlockProcess() {
  const auto persistency = Quest::PersistencyOf(Parent());
  if (_unlockQuests.empty() || !unlocking_.empty() || !persistency || GetEngine()->Timestamp() < unlockTime_) return;
  unlocking_ = std::exchange(_unlockQuests, Seq<int32_t>(empty));
  // The answer may arrive when this component is gone or has lost its parent. Both callbacks
  // therefore lock this handle and check the parent before they touch any member.
  const auto self = Quest::Later(*this);
  persistency->Send(Web::QuerySubQuestAdd{unlocking_})
      .Done(
          [self](const WebGameService::Contracts::QuerySubQuestAdd::Response& answer) {
            const auto quests = self.lock();
            if (!quests || !quests->Parent()) return;
            Seq<int32_t> unlocked{empty};
            // Emptying unlocking_ makes way for the next request. Quests that the service refused
            // are dropped, though a later event can add them again. If 11, 12 and 13 were
            // requested and FailQuests holds 12, then 11 and 13 are unlocked.
            for (const int32_t classId : std::exchange(quests->unlocking_, Seq<int32_t>(empty)))
              if (!answer.FailQuests.Contains(classId)) unlocked.Add(classId);
            quests->OnUnlocked(unlocked);
          },
          [self](const std::exception& error) {
            const auto quests = self.lock();
            if (!quests || !quests->Parent()) return;
            // Some events never happen again, so a failed request is repeated until the service answers.
            for (const int32_t classId : std::exchange(quests->unlocking_, Seq<int32_t>(empty))) quests->_unlockQuests.Add(classId);
            // The delay applies to the whole batch: quests that events add in the meantime wait
            // too, and go out together with the repeated ones.
            quests->unlockTime_ = quests->GetEngine()->Timestamp() + kRetryDelay;
            if (!quests->ClientDisposed()) Error(kLogger, "sub quest add fail : {0}{1}", error.what(), Quest::OwnerOf(quests->Parent()));
          });
}

void FocQuestSub::OnUnlocked(const Seq<int32_t>& quests) {
  for (const int32_t classId : quests) {
    // UnlockQuest queues a class only after finding it in the table, so the result is used here
    // without a null check.
    const IESClass& quest = *GetClass(TableNames::Quest, classId);
    DbIESObject record;
    record.ClassId = classId;
    record.Idspace = "Quest";
    record.Props = {{"Value", 0}, {"Status", 0}, {"IsNew", 1}};
    // A record can appear while the request is under way, for example through
    // SetQuestClearedBySkip. It has to stay, as the fresh one would set its progress back to zero.
    if (!_record.Contains(classId)) _record.InsertOrUpdateRecord(record, false);
    const Str startType = StartTypeOf(quest), dialog = UnlockDialogOf(quest);
    // Both start types show the unlock dialog, but only "Forced" also starts the quest in the next
    // step. With "Ask" the quest stays unlocked until a later request starts it.
    if ((startType == "Ask" || startType == "Forced") && !dialog.empty()) AddDialog(0, dialog, {}, {}, quest.ClassName());
    ProcessByStartType(quest, startType, true);
  }
  NotifyUnlockQuestMessage message;
  message.quests = quests;
  HandleMsg(Parent(), QuestMsg::NotifyQuestUnlocked, &message);
  Packet::Message::PKS_ZC_PLAYER_QUEST_UNLOCK packet;
  packet.quests = quests;
  Parent()->SendPacket(packet);
}

// A cancelled quest counts as not started, like one that never ran. The state says something only
// about a recorded quest, so Contains is tested before it is read.
bool FocQuestSub::IsUnlockedButNotStartQuest(int32_t classId) {
  ProgressCheckerState state;
  _record.TryGetStateFromRecord(classId, state);
  return _record.Contains(classId) && (state == Canceled || state == NeverStarted);
}

// Starting.

void FocQuestSub::ProcessByStartType(const IESClass& quest, std::string_view startType, bool saveDb) {
  // "None" and "Ask" leave the quest as it is. Every other value starts it, including the empty
  // string of a row without a StartType.
  if (startType != "None" && startType != "Ask") StartQuest(quest.ClassName(), saveDb);
}

void FocQuestSub::StartQuest(std::string_view questName, bool saveDb) {
  const auto quest = GetClass(TableNames::Quest, questName);
  if (!quest) return Error(kLogger, "StartQuestFail - there is no quest:{0}{1}", questName, Quest::OwnerOf(Parent()));
  // A main quest is turned away without a log entry, unlike an unknown quest or one that is
  // already reserved.
  if (IsMain(*quest)) return;
  if (IsAddedToProcessList(quest->ClassId()))
    return Error(kLogger, "StartQuest fail:{0}, already reserved to start{1}", questName, Quest::OwnerOf(Parent()));
  Enqueue(quest->ClassId(), ProcessState::PreStart, saveDb);
}

// The record decides what happens. A recorded quest is started, unless it is running, or completed
// without a RepeatableCountLimit. A quest without a record is offered through its unlock dialog if
// it isn't stored; otherwise the service has to unlock it first.
void FocQuestSub::StartByDialog(std::string_view questName) {
  const auto quest = GetClass(TableNames::Quest, questName);
  if (!quest) return Error(kLogger, "StartQuestFail - there is no quest:{0}{1}", questName, Quest::OwnerOf(Parent()));
  const int32_t classId = quest->ClassId();
  if (_record.Contains(classId)) {
    const CheckerPtr checker = Find(classId);
    if (checker && checker->State() == Started) {
      Logger::Log::Warn(kLogger, "Already started quest({0})", questName);
    } else if (!IsCompletedQuest(classId) || quest->GetBoolOrDefault(PropNames::RepeatableCountLimit)) {
      // "Forced" takes the place of the row's own start type, so that a quest marked "None" or
      // "Ask" starts as well.
      ProcessByStartType(*quest, "Forced", IsStored(*quest));
    }
  } else if (!IsStored(*quest)) {
    if (const Str dialog = UnlockDialogOf(*quest); !dialog.empty()) AddDialog(0, dialog, {}, {}, quest->ClassName());
  } else if (!IsMain(*quest)) {
    UnlockQuest(classId);
  }
}

void FocQuestSub::AcceptByDialog(std::string_view questName) {
  // The record isn't consulted, since a quest that isn't stored has none. StartQuest still turns
  // away main quests and those already reserved.
  if (const auto quest = GetClass(TableNames::Quest, questName)) ProcessByStartType(*quest, "Forced", IsStored(*quest));
}

bool FocQuestSub::IsUnlockedAndStartable(const IESClass& quest) const {
  ProgressCheckerState state;
  _record.TryGetStateFromRecord(quest.ClassId(), state);
  return _record.Contains(quest.ClassId()) && state != Started &&
         (state == Completed || quest.GetBoolOrDefault(PropNames::RepeatableCountLimit));
}

void FocQuestSub::OnStartQuestReceive(int32_t classId) {
  const auto quest = GetClass(TableNames::Quest, classId);
  if (!quest) return;
  // This covers cancelled quests too, so they are offered again through the dialog and not
  // restarted directly.
  if (IsUnlockedButNotStartQuest(classId)) {
    if (auto dialogs = Parent()->DialogManager())
      dialogs->AddAskStartQuestDialog(UnlockDialogOf(*quest), "start_quest_dialog_common", quest->ClassName());
  } else if (IsUnlockedAndStartable(*quest)) {
    StartQuest(quest->ClassName(), IsStored(*quest));
  }
}

void FocQuestSub::StartTempQuest(IESClass& quest) {
  if (ProgressCheckers.contains(quest.ClassId()))
    return Error(kLogger, "StartTempQuest fail:{0}, already started{1}", quest.ClassName(), Quest::OwnerOf(Parent()));
  Enqueue(quest.ClassId(), ProcessState::CheatStart);
}

// Cancelling.

void FocQuestSub::CancelQuest(int32_t classId) { Enqueue(classId, ProcessState::PreCancel_2); }

// Cancels the quests of a group that have a progress checker. An empty or unknown group name does
// nothing.
void FocQuestSub::CancelGroupQuest(const Str& parentName, const Str& groupName, bool dispose) {
  const auto table = IES::IESTableManager::GetTable(TableNames::Quest);
  if (groupName.empty() || !table->ContainsByGroup(groupName)) return;
  bool isCancelled = false;
  for (const auto quest : table->GetByGroup(groupName)) {
    // A quest that is already in the queue is left to its pending entry, so that it doesn't get a
    // second one.
    if (!ProgressCheckers.contains(quest->ClassId()) || IsInProcessList(quest->ClassId())) continue;
    Enqueue(quest->ClassId(), ProcessState::PreCancel);
    isCancelled = true;
  }
  const auto persistency = Quest::PersistencyOf(Parent());
  // The failure is logged once for the parent quest, however many quests of the group were
  // cancelled, and not at all if none was or if the group is being disposed of. The cancellation
  // doesn't depend on the log, so an error there is ignored.
  if (isCancelled && !dispose && !parentName.empty() && persistency)
    persistency->Send(Web::QuestFailLogging{parentName}).Catch([] {}).Done();
}

// Goes by the checker's SaveDB and not by the quest's row. Quests in the queue are passed over, so
// a repeated call adds no second entry for them.
void FocQuestSub::RemoveTempQuests() {
  for (const auto& [classId, checker] : ProgressCheckers)
    if (!checker->SaveDB() && !IsInProcessList(classId)) Enqueue(classId, ProcessState::PreCancel);
}

// Quests that a reward completes.

void FocQuestSub::SetQuestClearedBySkip(std::string_view questName, const Seq<DbIESObject>& dbObjs) {
  constexpr char kMainQuest[] = "{0} - 메인 퀘스트를 보상으로 완료시켜주지 않음({1}). No reward completes a main quest.";
  // The work takes two passes. All accepted records are stored before the first completion is
  // announced, so whatever reacts to one completed quest already finds the others in the record.
  Seq<DbIESObject> cleared{empty};
  for (const DbIESObject& record : dbObjs) {
    const auto quest = GetClass(TableNames::Quest, record.ClassId);
    if (quest && IsMain(*quest)) {
      Error(kLogger, "SetQuestClearedBySkip, {0} - 메인 퀘스트를 보상으로 완료시켜주지 않음({1}). No reward completes a main quest.",
            questName, quest->ClassName());
      Error("SetQuestClearedBySkip", kMainQuest, questName, quest->ClassName());
      continue;
    }
    _record.InsertOrUpdateRecord(record, true);
    // A record whose class isn't in the table is stored but not announced, because the
    // announcement needs the quest's name and group. This is also why the second pass can use
    // GetClass without a null check.
    if (quest) cleared.Add(record);
  }
  for (const DbIESObject& record : cleared) {
    ProgressPropSyncedInfos.Remove(record.ClassId);
    // A quest in progress takes over the recorded value before it completes, and its removal is
    // queued last. A quest without a checker needs only the announcement below.
    if (const CheckerPtr checker = Find(record.ClassId)) {
      checker->Value(record.GetOrDefault("Value", 0));
      checker->Complete(true, true);
      Enqueue(record.ClassId, ProcessState::Remove);
    }
    const auto quest = GetClass(TableNames::Quest, record.ClassId);
    Parent()->CompleteQuest(quest->ClassName(), quest->Group());
  }
}

}  // namespace ZoneServerLib::Components
