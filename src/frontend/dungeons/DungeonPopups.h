// What is asked before a dungeon, over any screen.
#pragma once

#include "frontend/dungeons/DungeonEntry.h"
#include "frontend/kit/Rewards.h"

// The extra reward that an entry of the day buys, in dungeons where anybody may go in.
Rewards ExtraRewardOf(const DungeonCategory& category, int32_t dungeonId);
// Asks whether to take that reward too.
void EntranceInfoPopup(const DungeonCategory& category, int32_t dungeonId, bool reEnter);
// What the damage to the season's boss brings, step by step.
void TotalDamageRewardPopup(int32_t season);
