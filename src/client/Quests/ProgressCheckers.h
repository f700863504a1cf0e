// The objectives of the player's quests: those that the zone reports, and steps that the client makes itself.
#pragma once

#include "client/Session/Client.h"

namespace ClientLib {

// Exactly that one, or null.
inline Ptr<ProgressChecker> FindProgressChecker(const Client& client, const Str& idspace, int32_t classId) { return {}; }
// Null if there is none. A class id below 0 is a step of the client's own.
inline Ptr<ProgressChecker> GetProgressChecker(const Client& client, const Str& idspace, int32_t classId) { return {}; }
// The one that goes on with that quest.
inline Ptr<ProgressChecker> GetChildProgressChecker(const Client& client, const Str& idspace, int32_t classId) { return {}; }

// After the zone's change is applied.
inline void OnAddProgressChecker(Client& client, const Str& idspace, int32_t classId) {}
inline void OnUpdateProgressChecker(Client& client, const Str& idspace, int32_t classId) {}
inline void OnRemoveQuest(Client& client, const Str& idspace, int32_t classId) {}
inline void CheckCraftQuestStart_LocalProgressChecker(Client& client, ProgressChecker& craftQuest) {}
inline void CheckRemoveCraftQuest_LocalProgressChecker(Client& client, ProgressChecker& craftQuest) {}
inline void UpdateQuestRecord(Client& client, int32_t questId, const Seq<Packet::Message::PKS_ZC_PROPERTY>& props) {}
inline void RemoveQuestRecord(Client& client, int32_t questId) {}

// In each frame.
inline void UpdateProgressChecker(Client& client, double elapsedTime) {}

}  // namespace ClientLib
