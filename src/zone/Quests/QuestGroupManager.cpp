/*
 * Runs a group's quests as a chain: the first is requested at the start, and the completion of one
 * requests the next in the list. Requests go to the player as quest messages, and the outcome
 * comes back through OnReceiveMsg as state changes. Two flags let through one start and one cancel
 * request between updates.
 */
#include "zone/Quests/QuestGroupManager.h"

#include "data/IES/IESTableManager.h"
#include "rules/GameCommon/Idspace.h"
#include "wire/Packet/Message/Quest.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::NonFieldObjects::Quest {

using Packet::Message::PKS_ZC_PLAYER_QUEST_FAILED;

void QuestGroupManager::RequestStart(const Str& quest) {
  // The flag is set before the message goes out, so a request made while that message is being
  // handled is dropped as well.
  if (std::exchange(startSent_, true)) return;
  Messages::StartQuestMessage start;
  start.questName = quest;
  start.saveDb = false;
  m_parent.OnReceiveQuestMsg(&m_parent, QuestMsg::startQuestByQuestGroupMgr, &start);
}

void QuestGroupManager::RequestCancel(bool dispose) {
  if (std::exchange(cancelSent_, true)) return;
  Messages::CancelGroupQuestMessage cancel;
  cancel.ParentQuest = ParentName;
  cancel.groupName = GroupName;
  cancel.Dispose = dispose;
  m_parent.OnReceiveQuestMsg(&m_parent, QuestMsg::cancelQuestByGroupMgr, &cancel);
}

void QuestGroupManager::OnStart() {
  if (!m_childQuests.empty()) RequestStart(m_childQuests[0]->ClassName());
}

void QuestGroupManager::OnReceiveMsg(std::string_view msgId, Ptr<MessageBase> msgBody) {
  if (msgId == QuestMsg::groupQuestRestart) return OnStart();
  const auto change = IES::As<Messages::ChangedQuestStateMessage>(msgBody);
  if (!change) return;
  if (msgId == QuestMsg::startedQuest && change->groupName == GroupName) m_currQuest = change->questName;
  if (msgId != QuestMsg::completedQuest) return;
  // The last quest has no successor: with three quests, i ends at 1, and completing the third
  // requests nothing. Writing the bound as i + 1 also keeps an empty list from wrapping around.
  for (size_t i = 0; i + 1 < m_childQuests.size(); ++i)
    if (m_childQuests[i]->ClassName() == change->questName) return RequestStart(m_childQuests[i + 1]->ClassName());
}

void QuestGroupManager::CancelGroupQuest() {
  // Taking the name out means that a repeated call doesn't report the same failure again. The
  // cancel request below doesn't depend on it.
  const Str failed = std::exchange(m_currQuest, {});
  if (m_childQuests.empty()) return;
  if (const auto quest = failed.empty() ? nullptr : IES::IESTableManager::GetClass("Quest", failed)) {
    PKS_ZC_PLAYER_QUEST_FAILED packet;
    packet.Idspace = GameCommon::EIdspace::Quest;
    packet.ClassId = quest->ClassId();
    packet.Result = PKS_ZC_PLAYER_QUEST_FAILED::REASON::ESCORT_FAIL;
    m_parent.SendPacket(packet);
  }
  RequestCancel(false);
}

void QuestGroupManager::OnDispose() {
  if (!m_childQuests.empty()) RequestCancel(true);
}

}  // namespace ZoneServerLib::NonFieldObjects::Quest
