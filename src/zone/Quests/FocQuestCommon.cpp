#include "zone/Quests/FocQuestCommon.h"

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "rules/Kv7Quest/Quests.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "services/WebGameService/QuestNames.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/DataObject.h"
#include "wire/Packet/Message/Quest.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Objects/LookupModule.h"
#include "zone/Quests/FocDialogManager.h"
#include "zone/Quests/FocMasterAchievement.h"
#include "zone/Quests/QuestOwner.h"
#include "zone/Scripting/ProgressCheckerBase.h"

namespace ZoneServerLib::Components {

using namespace NonFieldObjects;
using namespace ServiceCommon::IESNames;
using enum ProgressCheckerState;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;

constexpr double kRetryDelay = 10;

FocQuestCommon::FocQuestCommon() = default;
FocQuestCommon::~FocQuestCommon() = default;

void FocQuestCommon::OnDispose() { ProgressCheckers.clear(); }

// Look-ups.

FocQuestCommon::CheckerPtr FocQuestCommon::Find(int32_t classId) const {
  const CheckerPtr* checker = ProgressCheckers.Find(classId);
  return checker ? *checker : nullptr;
}
Ptr<ProgressChecker> FocQuestCommon::GetProgressChecker(int32_t classId) const { return Find(classId).get(); }
Ptr<ProgressCheckerCommon> FocQuestCommon::GetProgressChecker(std::string_view className) const {
  const auto quest = GetClass(TableNames::Quest, className);
  return quest ? GetProgressChecker(quest->ClassId()) : nullptr;
}

bool FocQuestCommon::HasProgressChecker(int32_t classId) { return ProgressCheckers.contains(classId); }
bool FocQuestCommon::HasRemoveItem(int32_t classId) {
  const CheckerPtr checker = Find(classId);
  return checker && checker->HasRemoveItem();
}
bool FocQuestCommon::IsCompletedQuest(int32_t classId) { return _record.IsCompletedCheckFromRecord(classId); }
bool FocQuestCommon::TryGetQuestStatus(std::string_view className, ProgressCheckerState& status) {
  const auto quest = GetClass(TableNames::Quest, className);
  status = NeverStarted;
  return quest && TryGetStateFromRecord(quest->ClassId(), status);
}

Seq<std::pair<Str, bool>> FocQuestCommon::GetNpcVisibleData(std::string_view zoneName) {
  Seq<std::pair<Str, bool>> npcs{empty};
  for (const auto& [id, checker] : ProgressCheckers) {
    if (!checker->ContainsKey(PropNames::NpcVisibleState) || checker->State() == Completed) continue;
    for (const auto& [zone, npc, isVisible] : GetStringBoolTupleArray(*checker, PropNames::NpcVisibleState))
      if (zone == zoneName) npcs.Add({npc, isVisible});
  }
  return npcs;
}

Ptr<IESClass> FocQuestCommon::GetCompletableTriggerQuest(std::string_view npcName, std::string_view dialogEx, int32_t questId) {
  const CheckerPtr checker = Find(questId);
  if (!checker || checker->QuestType() != "Trigger") return nullptr;
  const Str trigger = checker->GetStringOrDefault(PropNames::trigger);
  if (trigger == npcName) return checker->Row();
  auto npc = dialogEx.empty() ? nullptr : GetClass(TableNames::Npc, trigger);
  if (!npc && !dialogEx.empty()) npc = GetClass(TableNames::StaticNpc, trigger);
  return npc && npc->GetStringOrDefault(PropNames::DialogExtend) == dialogEx ? checker->Row() : nullptr;
}

// Messages.

void FocQuestCommon::OnReceiveMsg(Ptr<IMessageTarget>, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (const auto complete = As<CompleteProgressCheckerMessage>(msgBody); complete && msgId == QuestMsg::completeProgressChecker) {
    const auto quest = GetClass(TableNames::Quest, complete->completeProgClassName);
    const CheckerPtr checker = quest ? Find(quest->ClassId()) : nullptr;
    if (!checker || checker->State() != Started) return;
    checker->TriggerSenderHandle = complete->npcHandle;
    checker->ChangeStateToWaitingForCompletion1();
  }
  if (msgId != ServerMsg::enteredMap) return;
  const auto map = Parent()->CurrentMap();
  if (map && !map->IsInstanceZone()) ForEachChecker([](const CheckerPtr& checker) { checker->CheckWaitLeaveDungeonForCompleteQuest(); });
}

void FocQuestCommon::OnReceiveMsgEx(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (ProgressCheckers.empty()) return;
  const Str triggerType = GetEngine()->LookupModule().GetTriggerType(msgId);
  ForEachChecker([&](const CheckerPtr& checker) {
    if (!triggerType.IsNull() && msgBody) checker->OnRecvMessage(sender, triggerType, msgBody);
    checker->OnRecvMessageEx(msgId, msgBody);
  });
}

void FocQuestCommon::RegionQuestCheck(int32_t questId) {
  if (const CheckerPtr checker = Find(questId)) checker->RegionQuestCheck();
}

// Steps.

ProgressChecker::Script FocQuestCommon::MakeScript() const {
  const auto engine = GetEngine();
  return engine && engine->ScriptProvider() ? std::make_shared<Scripting::ProgressCheckerBase>() : nullptr;
}

void FocQuestCommon::ProgressChecker_Init(ProgressChecker& checker, int32_t value, ProgressCheckerState state, bool isLoad, bool isNew) {
  checker.Set(StepProps::IsNew, isNew ? 1 : 0);
  checker.UpdateProgressValue(StepProps::Value, value);
  checker.UpdateProgressValue(StepProps::Status, static_cast<int32_t>(state));
  checker.UpdateProgressValue(StepProps::IsLoad, isLoad ? 1 : 0);
  if (checker.SaveDB() && !ProgressPropSyncedInfos.contains(checker.ClassId())) ProgressPropSyncedInfos[checker.ClassId()].value = value;
}

// The text in the row's column, else the one for the player's class.
static Str TextFor(const IPropertyView& quest, std::string_view column, const Str& className) {
  const Str text = quest.GetStringOrDefault(column);
  if (!text.empty()) return text;
  const std::string ofJob = std::string(column) + "_Job";
  const auto texts = quest.ContainsKey(ofJob) ? GetStringDictionary(quest, ofJob) : IES::StringDictionary();
  const Str* own = texts.Find(className);
  return own ? *own : "";
}

void FocQuestCommon::AddDialog(int32_t npcHandle, const Str& dialog, const Str& movie, const Str& video, const Str& questName,
                               const Seq<int32_t>& skipQuests) {
  if (const auto dialogs = Parent()->DialogManager())
    dialogs->AddDialogMovie(npcHandle, dialog, movie, video, false, questName, false, skipQuests);
}

void FocQuestCommon::ProgressChecker_Start(const CheckerPtr& checker) {
  if (checker->State() == NeverStarted && checker->QuestType() != "Trigger") {
    const Str dialog = TextFor(*checker, "StartDialog", Parent()->ClassName()), movie = checker->GetStringOrDefault("StartMovie");
    if (!dialog.empty() || !movie.empty()) AddDialog(0, dialog, movie, {}, checker->ClassName());
  }
  if (!checker->Start(false)) return;
  checker->ProgressChecker_InitRx();
  Parent()->StartQuest(checker->ClassName(), checker->Group());
  if (checker->SaveDB()) _record.InsertOrUpdateRecord(checker->GetDbIESObject(), false);
}

void FocQuestCommon::UpdateDb(double elapsedTime) {
  if (!m_dbUpdateClock.Update(elapsedTime)) return;
  SaveCounts().Catch([] {}).Done();  // failed counts are sent with the next ones
  m_dbUpdateClock.Reset();
}
void FocQuestCommon::ProgressChecker_Update(double elapsedTime) {
  ForEachChecker([&](const CheckerPtr& checker) { checker->Update(elapsedTime); });
}

// Counts are sent as changes. Each waits for the answer to the last one, because a refused change is sent again.
Promise<> FocQuestCommon::UpdateDb_Value(const CheckerPtr& checker) {
  const auto state = checker->State();
  const auto persistency = Quest::PersistencyOf(Parent());
  if (!checker->SaveDB() || !persistency || checker->IsCancel() || state == Completed) return Promise<>::Resolved();
  const int32_t classId = checker->ClassId();
  Synced* synced = ProgressPropSyncedInfos.Find(classId);
  if (!synced) {
    if (!ProgressPropSyncedInfos.empty())
      Error("ProgressCheckerUpdateDb", "Not find dbiesObject on progressCheckerCmp. Update QuestID:{0} / State: {1}{2}", classId, state,
            Quest::OwnerOf(Parent()));
    return Promise<>::Resolved();
  }
  const auto self = Quest::Later(*this);
  if (synced->sending.IsPending()) {
    return synced->sending.Catch([] {}).Then([self, checker]() -> Promise<> {
      const auto quests = self.lock();
      return quests && quests->Parent() && quests->Holds(*checker) ? quests->UpdateDb_Value(checker) : Promise<>::Resolved();
    });
  }
  const int32_t change = checker->Value() - synced->value;
  if (change == 0) return Promise<>::Resolved();
  synced->value += change;
  const Promise<> sending = persistency->Send(Web::QueryUpdateProgressCount{classId, change}).Catch([=](const std::exception_ptr& error) {
    const auto quests = self.lock();
    if (Synced* last = quests && quests->Parent() && quests->Holds(*checker) ? quests->ProgressPropSyncedInfos.Find(classId) : nullptr)
      last->value -= change;
    std::rethrow_exception(error);
  });
  // The answer may have come at once, and changed the table.
  if (Synced* last = ProgressPropSyncedInfos.Find(classId)) last->sending = sending;
  return sending;
}

Promise<> FocQuestCommon::SaveCounts() {
  Seq<Promise<>> changes{empty};
  ForEachChecker([&](const CheckerPtr& checker) { changes.Add(UpdateDb_Value(checker)); });
  return Promise<>::All(changes);
}

// Completion.

void FocQuestCommon::CompleteListProcess() {
  const double now = GetEngine()->Timestamp();
  ForEachChecker([&](const CheckerPtr& checker) {
    if (checker->State() != WaitingForCompletion_1) return;
    const double* retryTime = retryTimes_.Find(checker->ClassId());
    if (!retryTime || now >= *retryTime) CompleteProgressChecker(checker);
  });
}

void FocQuestCommon::CompleteProgressChecker(const CheckerPtr& checker) {
  const int32_t classId = checker->ClassId();
  checker->BeginCompleteProgress();
  const auto self = Quest::Later(*this);
  UpdateDb_Value(checker)
      .Then([checker, self] {
        const auto quests = self.lock();
        if (!quests || !quests->Parent()) throw base::Error("no pc");
        return checker->OnComplete();
      })
      .Done(
          [=](const Ref<ProgressChecker::CompleteResult>& result) {
            const auto quests = self.lock();
            if (!quests || !quests->Parent()) return;
            quests->ProgressPropSyncedInfos.Remove(classId);
            quests->retryTimes_.Remove(classId);
            const IESClass& row = *checker->Row();
            if (auto achievements = quests->Parent()->MasterAchievement())
              achievements->QuestCheck(row.GetBoolOrDefault(PropNames::RepeatableCountLimit));
            quests->SendEndDialogMsg(row, checker->TriggerSenderHandle, result ? result->skippedQuests : Seq<int32_t>());
            quests->SetNextQuest(result ? result->startedQuests : Seq<int32_t>());
          },
          [=](const std::exception& error) {
            const std::string_view text = error.what();
            Error("CompleteProgressChecker", "{0}", text.empty() ? Format("Fail complete quest {0}", classId) : std::string(text));
            const auto quests = self.lock();
            if (!quests || !quests->Parent()) return;
            quests->retryTimes_[classId] = quests->GetEngine()->Timestamp() + kRetryDelay;
            if (checker->State() == WaitingForCompletion_2) checker->RollbackStateToStart();
            quests->OnCompletionFailed();
          });
}

bool FocQuestCommon::OnUpdateProgressComplete(int32_t classId) {
  const CheckerPtr checker = Find(classId);
  if (!checker) return false;
  _record.CompleteRecord(classId);
  OnRemoveProgressChecker(classId);
  Parent()->CompleteQuest(checker->ClassName(), checker->Group());
  return true;
}

void FocQuestCommon::TruncateCommon() {
  _record.Clear();
  ForEachChecker([this](const CheckerPtr& checker) { checker->Cancel(this); });
  ProgressCheckers.clear();
  ProgressPropSyncedInfos.clear();
}

void FocQuestCommon::Cheat_SyncValue(const DbIESObject& dbObj) {
  if (const CheckerPtr checker = Find(dbObj.ClassId)) checker->Value(dbObj.GetOrDefault("Value", 0));
}

// Dialogues.

void FocQuestCommon::QuestDialogShow(int32_t questId, const Str& dialogName) {
  const CheckerPtr checker = Find(questId);
  if (dialogName.empty() || !checker || checker->QuestType() != "DialogShow") return;
  if (Kv7Quest::PropertyLoader::GetTrigger(*checker->Row(), Parent()->ClassName()) != dialogName) return;
  AddDialog(0, dialogName, {}, {}, checker->ClassName());
}

void FocQuestCommon::SendEndDialogMsg(const IESClass& quest, int32_t npcHandle, const Seq<int32_t>& skipQuests) {
  const Str dialog = TextFor(quest, "EndDialog", Parent()->ClassName()), movie = quest.GetStringOrDefault("EndMovie");
  if (!dialog.empty() || !movie.empty()) {
    AddDialog(npcHandle, dialog, movie, quest.GetStringOrDefault("EndVideo"), quest.ClassName(), skipQuests);
  } else if (!skipQuests.IsNull()) {
    Packet::Message::PKS_ZC_PLAYER_QUEST_SKIPPED packet;
    packet.SkipQuests = skipQuests;
    Parent()->SendPacket(packet);
  }
}

}  // namespace ZoneServerLib::Components
