/*
 * Holds the zone's quest records and the quest that the player follows. Records are found by quest
 * id and change only for ids that the table "Quest" knows. A followed quest with a negative id is
 * a client step, and the lookups here lead from it back to the quest it belongs to. A change of
 * the followed quest goes through Current, which raises the event.
 */
#include "client/Quests/QuestLog.h"

#include <algorithm>

#include "base/Numbers.h"
#include "client/Quests/ProgressChecker.h"
#include "client/Session/Client.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "services/WebGameService/QuestNames.h"
#include "wire/Packet/Message/DataObject.h"

namespace ClientLib {

using WebGameService::Contracts::Models::Quest::ProgressCheckerState;

// Records.

namespace {

// Gives null for an unknown id and logs it under the caller's name. Callers then leave the records
// as they are.
Ptr<IESClass> QuestRow(int32_t questId, const char* caller) {
  const auto quest = IES::IESTableManager::GetClass("Quest", questId);
  if (!quest) Logger::Log::Error("QuestRecord", "{0} error - invalid quest id : {1}", caller, questId);
  return quest;
}

}  // namespace

void QuestLog::UpdateRecord(int32_t questId, const Seq<Packet::Message::PKS_ZC_PROPERTY>& props) {
  const auto quest = QuestRow(questId, "UpdateQuestRecord");
  if (!quest) return;
  const auto property = std::ranges::find(props, GameCommon::EPropId::Status, &Packet::Message::PKS_ZC_PROPERTY::propId);
  // Without a Status among the properties, the status becomes 0, also for a known record.
  const int32_t status = property == props.end() ? 0 : ToInt(property->value);
  const auto known = std::ranges::find(records_, questId, &QuestRecord::questId);
  if (known != records_.end()) {
    // The status is held twice, and both must change together: IsCompleted reads the property, not
    // the field.
    known->state = status;
    known->Set("Status", status);
    return;
  }
  QuestRecord& record = records_.emplace_back(QuestRecord{.questId = questId, .questClass = quest, .state = status});
  for (const auto& [id, value] : props) record.Set(GameCommon::NameOf(id), value);
}

void QuestLog::RemoveRecord(int32_t questId) {
  if (QuestRow(questId, "RemoveQuestRecord")) std::erase_if(records_, [=](const QuestRecord& record) { return record.questId == questId; });
}

bool QuestLog::IsCompleted(std::string_view questName) const {
  return std::ranges::any_of(records_, [=](const QuestRecord& record) {
    return record.questClass->ClassName() == questName &&
           ProgressCheckerState{ToInt(record.GetOrDefault("Status"))} == ProgressCheckerState::Completed;
  });
}

// The quest that is followed.

QuestInfo QuestInfo::CreateQuestInfo(const Str& idspace, int32_t classId) {
  QuestInfo info{.classId = classId, .idspace = idspace};
  // For a step with id -1203 the row 1203 is looked up, which gives the main quest flag and the
  // parent's name. For other ids both keep their defaults.
  if (const auto root = classId < 0 ? IES::IESTableManager::GetClass("Quest", -classId) : nullptr) {
    info.isMain = root->GetBoolOrDefault("MainQuest");
    info.parentQuest = root->ClassName();
  }
  return info;
}

void QuestLog::Current(const QuestInfo& value) {
  if (value == current_) return;
  const QuestInfo next = value;
  // Handlers run before the change, so Current() still gives them the old quest; the new one is in
  // the arguments.
  OnChangeCurrQuest({current_, next});
  current_ = next;
  currentSince_ = next.HasValue() ? DateTime::UtcNow() : DateTime::MinValue;
}

Str QuestLog::CurrentIdspace() const {
  // A step finds its quest among the attached objectives by the parent's class name. If it isn't
  // there, the step's own idspace is returned.
  if (current_.classId < 0)
    for (const auto& checker : attached_)
      if (checker->ClassName() == current_.parentQuest) return checker->IdSpace();
  return current_.idspace;
}

Str QuestLog::CurrentName() const {
  const auto row = IES::IESTableManager::GetClass("Quest", CurrentId());
  return row ? row->ClassName() : Str();
}

void QuestLog::Forget(Ended what) {
  if (what == Ended::Zone) return;
  attached_.clear();
  steps_.clear();
  records_.clear();
  allowSkip_ = 0;
  currentSince_ = DateTime::MinValue;
  if (what == Ended::Stay) return;  // the player goes on with its quest elsewhere
  // Goes through the setter so that listeners learn that no quest is followed any more. By then
  // the lists are already empty.
  Current({});
  craft_ = {};
}

}  // namespace ClientLib
