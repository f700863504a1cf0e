// The search for others to enter a dungeon with, as the player sees it.
#pragma once

#include "base/Str.h"

// Ends it, for a reason that the log tells.
void MatchingCancel(const Str& reason);
