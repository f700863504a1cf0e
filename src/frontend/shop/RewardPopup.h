// What the player gets, as icons on a band over the window: one batch after the other.
#pragma once

#include "base/Str.h"

// Whether it has told of that item since it opened.
bool HasToldOfReward(const Str& item);
// The popup that tells of one thing after the other.
void CloseGains();
