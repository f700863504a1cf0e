// The quest that the player follows, and how automatic play takes it up.
#pragma once

#include "client/Quests/AutoProgressManager.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/Client.h"

namespace ClientLib {

void SetCurrQuest(Client& client, int32_t classId, const Str& idspace);
void InitCurrQuest(Client& client);
// What the player chose, else the story; null if there is none.
Ptr<ProgressChecker> MostImportant(const Client& client, const std::vector<Ref<ProgressChecker>>& checkers);
// Takes the most important one. Automatic play keeps the one that it follows.
void ResetCurrQuest(Client& client);
// The objectives have changed.
void RefreshProgressCheckers(Client& client);
// The player wants to follow an objective. Automatic play starts if it is asked for or runs already.
AutoProgressStatus::AutoProgressResult OnClickProgressChecker(Client& client, const Str& idspace, int32_t classId, bool needToChangeMode);
// Its gates let the player in, as far as the story has come.
bool IsZoneOpen(const Client& client, const IESClass& zone);
// The nearest enemy that one of the objectives wants dead.
Ptr<FieldObject> NearestQuestNpc(const Client& client);

}  // namespace ClientLib
