/*
 * Keeps the zone's quest records in the client's QuestRecordList, one per quest id as far as they
 * are added here. Updates and removals first check the id against the table "Quest", and the
 * completion test then goes by the class name stored with the record.
 */
#include "client/Quests/QuestRecord.h"

#include <algorithm>

#include "base/Numbers.h"
#include "client/Session/Client.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "services/WebGameService/QuestNames.h"
#include "wire/Packet/Message/DataObject.h"

namespace ClientLib {

using WebGameService::Contracts::Models::Quest::ProgressCheckerState;

namespace {

// An unknown id is logged and gives null, on which both callers stop without touching the list.
Ptr<IESClass> QuestRow(int32_t questId, const char* caller) {
  const auto quest = IES::IESTableManager::GetClass("Quest", questId);
  if (!quest) Logger::Log::Error("QuestRecord", "{0} error - invalid quest id : {1}", caller, questId);
  return quest;
}

}  // namespace

void UpdateQuestRecord(Client& client, int32_t questId, const Seq<Packet::Message::PKS_ZC_PROPERTY>& props) {
  const auto quest = QuestRow(questId, "UpdateQuestRecord");
  if (!quest) return;
  const auto property = std::ranges::find(props, GameCommon::EPropId::Status, &Packet::Message::PKS_ZC_PROPERTY::propId);
  // If no Status is among the properties, 0 is used.
  const int32_t status = property == props.end() ? 0 : ToInt(property->value);
  const auto known = std::ranges::find(client.QuestRecordList, questId, &QuestRecord::questId);
  if (known != client.QuestRecordList.end()) {
    // Field and property have to agree, as QuestCompleted reads only the property.
    known->state = status;
    known->Set("Status", status);
    return;
  }
  QuestRecord& record = client.QuestRecordList.emplace_back(QuestRecord{.questId = questId, .questClass = quest, .state = status});
  for (const auto& [id, value] : props) record.Set(GameCommon::NameOf(id), value);
}

void RemoveQuestRecord(Client& client, int32_t questId) {
  if (QuestRow(questId, "RemoveQuestRecord"))
    std::erase_if(client.QuestRecordList, [=](const QuestRecord& record) { return record.questId == questId; });
}

bool QuestCompleted(const Client& client, std::string_view questName) {
  // A quest without a record counts as not completed.
  return std::ranges::any_of(client.QuestRecordList, [=](const QuestRecord& record) {
    return record.questClass->ClassName() == questName &&
           ProgressCheckerState{ToInt(record.GetOrDefault("Status"))} == ProgressCheckerState::Completed;
  });
}

}  // namespace ClientLib
