// Statues that the family has found: one can travel to them, for game money.
#pragma once

#include <string_view>

#include "base/Str.h"
#include "client/Fwd.h"

namespace ClientLib {

// The statue to which one can travel in that zone; null until the family has found it.
Ptr<IES::IESClass> FindFoundStatue(const Client& client, std::string_view zoneClassName);
// The game money for the way there. 0 if there is none.
int32_t GetWarpCost(const Client& client, const Str& currentMap, const Str& nextZone);

}  // namespace ClientLib
