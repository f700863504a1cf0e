// The quest that the player follows, and how automatic play takes it up.
#pragma once

#include "client/Quests/AutoProgressManager.h"
#include "client/Session/Client.h"

namespace ClientLib {

// May be a step that the client made for a quest: see CurrQuestId.
inline const QuestInfo& CurrQuest(const Client& client) { return client._currQuest; }
// Tells who listens, unless it is the same quest.
void CurrQuest(Client& client, const QuestInfo& value);
// The quest itself, also where one of the client's own steps for it is followed.
int32_t CurrQuestId(const Client& client);
Str CurrQuestIdspace(const Client& client);
// The quest's class name; absent if it isn't in the table "Quest".
Str CurrQuestName(const Client& client);
void SetCurrQuest(Client& client, int32_t classId, const Str& idspace);
void InitCurrQuest(Client& client);
// Takes the most important one, of this map if there is one. Automatic play keeps the one that it follows.
void ResetCurrQuest(Client& client);
// The objectives have changed.
void RefreshProgressCheckers(Client& client);
// Whose dialogues may be skipped.
inline int32_t AllowSkipQuestId(const Client& client) { return client._allowSkipQuestId; }
inline void AllowSkipQuestId(Client& client, int32_t value) { client._allowSkipQuestId = value < 0 ? -value : value; }

// The player wants to follow an objective. Automatic play starts if it is asked for or runs already.
AutoProgressStatus::AutoProgressResult OnClickProgressChecker(Client& client, const Str& idspace, int32_t classId, bool needToChangeMode);
// The nearest enemy that one of the objectives wants dead.
Ptr<FieldObject> NearestQuestNpc(const Client& client);

}  // namespace ClientLib
