// The quests that the HUD lists (session().PlayerQuestList), as the zone tells of them.
#pragma once

#include "base/Str.h"

// By the class id of the quest's row. The client's progress checker knows the quest by then.
void UpdateQuestByIESPks(int32_t questId, const Str& idspace = "Quest");
void UpdateCraftQuestByIESPks(int32_t questId, bool isNewQuest);
// One that has just begun may run against the clock.
void CheckQuestTypeWhenAddQuestByIESPks(int32_t questId, const Str& idspace = "Quest");
