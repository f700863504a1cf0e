// The quest that the player follows.
#pragma once

#include "client/Session/Client.h"

namespace ClientLib {

// Tells who listens, unless it is the same quest.
inline void CurrQuest(Client& client, const QuestInfo& value) { client._currQuest = value; }
inline void SetCurrQuest(Client& client, int32_t classId, const Str& idspace) {}
inline void InitCurrQuest(Client& client) {}
// Takes the most important one.
inline void ResetCurrQuest(Client& client) {}
inline void RefreshProgressCheckers(Client& client) {}

}  // namespace ClientLib
