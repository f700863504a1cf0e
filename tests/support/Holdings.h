// What client, zone and service know of the hero's holdings, as lists that can be compared: see Terminal::ListHoldings.
#pragma once

#include "frontend/terminal/Holdings.h"
#include "tests/support/Play.h"
#include "zone/Fwd.h"

namespace Tests {

// The zone's side of the player's connection; null if it is gone.
Ptr<ZoneServerLib::Client> ZoneClient(const Play& play);

std::string HoldingsInClient(const Play& play);
// The zone's engine runs in the field only.
std::string HoldingsInZone(const Play& play);
std::string HoldingsInService(const Play& play);

// Has the zone store all that it hasn't stored yet, and waits for it.
void SaveAll(Play& play);

}  // namespace Tests
