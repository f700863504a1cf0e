/*
 * Turns quest events of the client into single packets for the zone, each sent through
 * SendRequest; only the region step can go to the local progress checkers instead.
 */
#include "client/Quests/QuestRequests.h"

#include "client/Quests/ProgressCheckers.h"
#include "client/Session/Request.h"
#include "rules/GameCommon/Idspace.h"

namespace ClientLib {

using namespace Packet::Message;

void ReqQuestDialog(Client& client, int32_t questId) {
  SendRequest<PKS_CZ_QUEST_EVENT_CHECK>(client, GameCommon::EIdspace::Quest, questId);
}
void SendQuestPks_EnterRegion(Client& client, const Str& idspace, int32_t classId) {
  // The sign of the id chooses the way. A negative one, such as -5, is a local step and needs
  // idspace to find its checker; 0 and above, such as 1200, is asked of the zone, and idspace is
  // ignored.
  classId < 0 ? ClearLocalProgressChecker(client, idspace, classId, true) : ReqQuestDialog(client, classId);
}
void ReqStartSubQuest(Client& client, int32_t questId) { SendRequest<PKS_CZ_START_SUB_QUEST>(client, questId); }
void ReqCreateProgressChecker(Client& client, int32_t craftClassId, const Seq<PKS_CZ_CREATE_CRAFT_QUEST::QUEST>& questList) {
  SendRequest<PKS_CZ_CREATE_CRAFT_QUEST>(client, craftClassId, questList);
}
void ReqZoneCancelQuestProgress(Client& client, int32_t questId) { SendRequest<PKS_CZ_QUEST_CANCEL>(client, questId); }
void ReqZoneCancelCraftQuest(Client& client, int32_t questId) { SendRequest<PKS_CZ_CRAFT_QUEST_CANCEL>(client, questId); }

}  // namespace ClientLib
