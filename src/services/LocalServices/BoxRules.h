// Boxes of items, kupoles and fellows: which are open, what they cost, and what comes out, by the game's tables.
#pragma once

#include "services/LocalServices/Rules.h"

namespace LocalServices {

void AddBoxRules(WebGameServer& server, const GameData& data);

}  // namespace LocalServices
