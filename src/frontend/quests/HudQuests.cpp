#include "frontend/quests/HudQuests.h"

// The HUD doesn't list quests yet.
void UpdateQuestByIESPks(int32_t, const Str&) {}
void UpdateCraftQuestByIESPks(int32_t, bool) {}
void CheckQuestTypeWhenAddQuestByIESPks(int32_t, const Str&) {}
