// For those who balance the game: how each hero that is played in the editor gets on, in a file beside the game's data.
#pragma once

#include "base/Str.h"

namespace RecordPlayData {

// Adds how the player stands, and what has just happened. Elsewhere than in the editor it does nothing.
void SaveCharInfo(const Str& questName, const Str& questExp = "0", const Str& questMoney = "0", const Str& questTP = "0");

}  // namespace RecordPlayData
