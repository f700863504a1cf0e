// The quest that the player follows.
#pragma once

#include "client/Quests/AutoProgressManager.h"
#include "client/Session/Client.h"

namespace ClientLib {

// Tells who listens, unless it is the same quest.
inline void CurrQuest(Client& client, const QuestInfo& value) { client._currQuest = value; }
inline void SetCurrQuest(Client& client, int32_t classId, const Str& idspace) {}
inline void InitCurrQuest(Client& client) {}
// Takes the most important one.
inline void ResetCurrQuest(Client& client) {}
inline void RefreshProgressCheckers(Client& client) {}
// The player wants to follow an objective. Automatic play starts if it is asked for or runs already.
inline AutoProgressStatus::AutoProgressResult OnClickProgressChecker(Client& client, const Str& idspace, int32_t classId,
                                                                     bool needToChangeMode) {
  return {};
}
// The nearest enemy that one of the quests wants dead.
inline Ptr<FieldObject> NearestQuestNpc(const Client& client) { return {}; }

}  // namespace ClientLib
