// The objectives of the player's quests: those that the zone reports, and local steps, which the client makes for objectives
// that the zone doesn't follow in detail. The quest that a local step belongs to is its root.
#pragma once

#include "client/Session/Client.h"

namespace ClientLib {

// Null if there is none.

// Exactly that one.
Ptr<ProgressChecker> FindProgressChecker(const Client& client, const Str& idspace, int32_t classId);
// A class id below 0 is that of a local step, of whatever idspace.
Ptr<ProgressChecker> GetProgressChecker(const Client& client, const Str& idspace, int32_t classId);
// The one that goes on with that quest, and the one that it goes on with.
Ptr<ProgressChecker> GetChildProgressChecker(const Client& client, const Str& idspace, int32_t classId);
Ptr<ProgressChecker> GetRootProgressChecker(const Client& client, const Str& idspace, int32_t classId);
// The current step of the quest: its local step, else the one that continues it.
Ptr<ProgressChecker> GetSubjectProgressChecker(const Client& client, const Str& idspace, int32_t classId);

// After the zone's change is applied.
void OnAddProgressChecker(Client& client, const Str& idspace, int32_t classId);
void OnUpdateProgressChecker(Client& client, const Str& idspace, int32_t classId);
void OnRemoveQuest(Client& client, const Str& idspace, int32_t classId);

// Local steps.

// The root's, which is made if it can have one now.
Ptr<ProgressChecker> TryGetLocalProgressChecker(Client& client, const IES::IESClass& rootQuest);
// Makes the root's step anew: it depends on what the player has, and where the player is.
void RefreshLocalProgressCheckerByRootQuest(Client& client, const Str& rootIdspace, int32_t rootClassId);
void RefreshLocalProgressChecker(Client& client, const Str& localIdspace, int32_t localClassId);
// The player has done the step. The handler of the packet that this raises refreshes it, and may start the next one.
void ClearLocalProgressChecker(Client& client, const Str& idspace, int32_t classId, bool autoStartNextQuest);

// In each frame: leads players who are elsewhere to the entrance of a dungeon that a quest wants cleared.
void UpdateProgressChecker(Client& client, double elapsedTime);

}  // namespace ClientLib
