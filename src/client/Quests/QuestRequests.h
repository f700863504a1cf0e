// Requests to the zone about quests.
#pragma once

#include "client/Fwd.h"
#include "wire/Packet/Message/Quest.h"

namespace ClientLib {

// The client has seen that an objective is met: a dialogue was read, a screen opened, a place reached.
void ReqQuestDialog(Client& client, int32_t questId);
inline void ReqQuestClear_OpenUI(Client& client, int32_t questId) { ReqQuestDialog(client, questId); }
// Also for a local step.
void SendQuestPks_EnterRegion(Client& client, const Str& idspace, int32_t classId);

void ReqStartSubQuest(Client& client, int32_t questId);
// Asks for a quest for each material to gather.
void ReqCreateProgressChecker(Client& client, int32_t craftClassId,
                              const Seq<Packet::Message::PKS_CZ_CREATE_CRAFT_QUEST::QUEST>& questList);
void ReqZoneCancelQuestProgress(Client& client, int32_t questId);
void ReqZoneCancelCraftQuest(Client& client, int32_t questId);

}  // namespace ClientLib
