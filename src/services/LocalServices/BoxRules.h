// Boxes of items, kupoles and fellows: which are open, what they cost, and what comes out, by the game's tables.
#pragma once

#include "services/LocalServices/Rules.h"

namespace LocalServices {

// Gives the player one such item, and adds it to the lists.
using GiveItem = Func<void(Account&, int32_t item, Seq<DbItemObject>& created, Seq<DbItemObject>& updated)>;
void AddBoxRules(WebGameServer& server, const GameData& data, const GiveItem& give);

}  // namespace LocalServices
