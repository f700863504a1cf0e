// The search for others to enter a dungeon with, as the player sees it.
#pragma once

#include "base/Str.h"

// A setting: what developers begin a dungeon with is there without a keyword, too.
inline constexpr char kTestEntrances[] = "Dungeon_MultiUI";

// Ends it, for a reason that the log tells.
void MatchingCancel(const Str& reason);
