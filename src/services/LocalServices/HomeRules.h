// What two files of the house's rules share.
#pragma once

#include "services/LocalServices/GameData.h"

namespace WebGameService::Contracts {
struct BarrackFurniture;
}

namespace LocalServices {

class WebGameServer;

// Tasks, products, rooms and guest books. The data must outlive the server's rules.
void AddHomeRules(WebGameServer& server, const GameData& data);
// Null for furniture without levels.
const GameData::Row* FurnitureLevelOf(const GameData& data, const WebGameService::Contracts::BarrackFurniture& piece);
// As a stored piece says since when it has been producing.
int32_t SecondsNow();

}  // namespace LocalServices
