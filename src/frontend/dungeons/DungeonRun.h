// The dungeon that the player is in, as he sees it from the first word to the last.
#pragma once

#include "base/Event.h"

// The gates are open.
void OnDungeonStarted();

// A ranking's points of one run, with all that came before.
struct RankDungeonResult {
  int32_t Point = 0, Total = 0, HighScore = 0, Rank = 0;
};
inline base::Event<const RankDungeonResult&> OnRankDungeonResult;
