#include "zone/Quests/ProgressCheckerExtender.h"

#include "data/IES/IESTable.h"
#include "data/IES/IESTableManager.h"
#include "rules/ServiceCommon/PropNames.h"
#include "rules/ServiceCommon/TableNames.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Quests/QuestGroupManager.h"
#include "zone/Quests/QuestNpcManager.h"
#include "zone/Quests/QuestWaveManager.h"

namespace ZoneServerLib::NonFieldObjects::Quest {

struct ProgressCheckerExtender::Managers {
  Managers(FieldObject& pc, const Str& quest, const Str& group, const IES::RowList& rows)
      : m_groupMgr(pc, quest, group, rows), m_npcMgr(pc, quest, group, rows), m_waveMgr(pc, group, rows) {}

  QuestGroupManager m_groupMgr;
  QuestNpcManager m_npcMgr;
  QuestWaveManager m_waveMgr;
};

ProgressCheckerExtender::ProgressCheckerExtender(FieldObject& owner, const IESClass& quest) {
  const Str group = quest.GetStringOrDefault(ServiceCommon::IESNames::PropNames::QuestExtend);
  const auto table = IES::IESTableManager::GetTable(ServiceCommon::IESNames::TableNames::Quest);
  if (!group.empty() && table->ContainsByGroup(group))
    managers_ = std::make_unique<Managers>(owner, quest.ClassName(), group, table->GetByGroup(group));
}
ProgressCheckerExtender::~ProgressCheckerExtender() = default;

void ProgressCheckerExtender::OnStart() {
  if (managers_) managers_->m_groupMgr.OnStart();
}

void ProgressCheckerExtender::OnUpdate(double elapsedTime) {
  if (!managers_) return;
  managers_->m_groupMgr.OnUpdate(elapsedTime);
  managers_->m_waveMgr.OnUpdate(elapsedTime);
}

void ProgressCheckerExtender::OnRecvMessage(std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (!managers_) return;
  auto& [group, npcs, waves] = *managers_;
  if (msgId == ServerMsg::enteredMap || msgId == QuestMsg::initedFocQuestSub) {
    group.OnStart();
  } else if (msgId == ServerMsg::leavedMap) {
    Dispose();
  } else if (msgId == QuestMsg::NotifyNpcDead) {
    const auto death = As<NotifyProgressMessage>(msgBody);
    if (death && npcs.HasEscortNpc(death->ClassNameOfTarget)) {
      group.CancelGroupQuest();
      npcs.OnDispose();
      waves.OnDispose();
    }
  }
  group.OnReceiveMsg(msgId, msgBody);
  npcs.OnReceiveMsg(msgId, msgBody);
  waves.OnReceiveMsg(msgId, msgBody);
}

void ProgressCheckerExtender::Dispose() {
  if (!managers_) return;
  managers_->m_groupMgr.OnDispose();
  managers_->m_npcMgr.OnDispose();
  managers_->m_waveMgr.OnDispose();
}

std::optional<Vec3> ProgressCheckerExtender::GetQuestPosition(std::string_view questName, int32_t index) {
  return managers_ ? managers_->m_npcMgr.GetEventPosition(questName, index) : std::nullopt;
}
double ProgressCheckerExtender::GetEscortRange(std::string_view questName, int32_t index) {
  const auto place = GetQuestPosition(questName, index);
  return place ? place->Z : -1;
}

}  // namespace ZoneServerLib::NonFieldObjects::Quest
