// What is asked before a dungeon, over any screen.
#pragma once

#include "frontend/dungeons/DungeonEntry.h"
#include "frontend/kit/Rewards.h"

// What an entry of the day buys where anybody may go in.
Rewards ExtraRewardOf(const DungeonCategory& category, int32_t dungeonId);
// Whether to take that too.
void EntranceInfoPopup(const DungeonCategory& category, int32_t dungeonId, bool reEnter);
// What the damage to the season's boss brings, step by step.
void TotalDamageRewardPopup(int32_t season);
