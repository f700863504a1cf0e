#include "zone/Quests/ProgressCheckerCraft.h"

#include "data/IES/IESObject.h"
#include "foundation/Logger/Log.h"
#include "rules/GameCommon/Idspace.h"
#include "rules/ServiceCommon/PropNames.h"
#include "services/WebGameService/QuestNames.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Quest.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::NonFieldObjects {

using namespace ServiceCommon::IESNames;
using enum ProgressCheckerState;
using Ending = Packet::Message::PKS_ZC_PLAYER_QUEST_END::RESULT;

ProgressCheckerCraft::ProgressCheckerCraft(const Ref<IESClass>& row, FieldObject& owner, const Script& script, bool isNew)
    : ProgressCheckerCommon(row, owner, script, GameCommon::EIdspace::CraftQuest) {
  Set(StepProps::IsNew, isNew ? 1 : 0);
}

int32_t ProgressCheckerCraft::CraftId() const { return GetIntOrDefault(PropNames::CraftId); }

DbIESObject ProgressCheckerCraft::GetDbIESObject() const {
  DbIESObject record;
  record.ClassId = ClassId();
  record.Idspace = IES()->IdSpace();
  for (const Sym name : {StepProps::Status, StepProps::Value, PropNames::CraftId, PropNames::trigger_id, PropNames::trigger_count,
                         PropNames::QuestTypeId, PropNames::TargetId, PropNames::ZoneId, PropNames::DungeonId})
    record.Props.Set(name.Text(), GetIntOrDefault(name));
  return record;
}

void ProgressCheckerCraft::UpdateProgressValue(const Dict<Str, int32_t>& props) {
  if (State() == Canceled || State() == WaitingForCompletion_1) return;
  for (const auto& [name, value] : props) Set(name, value);
}

bool ProgressCheckerCraft::Start() {
  if (!m_script || State() == Started) return false;
  State(Started);
  if (m_script->OnStart(&m_ownerPC, this)) return true;
  Logger::Log::Debug("ProgressCheckerCraft", "Failed to start : {0}", ToString());
  return false;
}

// Doesn't complete inside a dungeon.
void ProgressCheckerCraft::Update() {
  const auto map = m_ownerPC.CurrentMap();
  if (State() == Started && Value() >= CompleteValue && map && !map->IsInstanceZone()) State(WaitingForCompletion_1);
}

void ProgressCheckerCraft::OnRecvMessage(std::string_view triggerType, Ptr<MessageBase> msgBody) {
  if (!m_script || IsRefusedHere() || State() != Started) return;
  if (m_script->OnNext(&m_ownerPC, Row(), triggerType, msgBody)) Value(CountTriggerItem());
}

void ProgressCheckerCraft::Complete() {
  State(Completed);
  SendDbIESObjectRemovePacket(Ending::COMPLETE);
}
void ProgressCheckerCraft::Cancel() {
  State(Canceled);
  SendDbIESObjectRemovePacket(Ending::INCOMPLETE);
}

}  // namespace ZoneServerLib::NonFieldObjects
