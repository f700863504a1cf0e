// Helpers that two files of the house's rules share.
#pragma once

#include "services/LocalServices/WebGameServer.h"

namespace LocalServices {

// Tasks, products, rooms and guest books. The data and the books must outlive the server's rules.
void AddHomeRules(WebGameServer& server, const GameData& data, GuestBooks& books);
// Null for furniture without levels.
const GameData::Row* FurnitureLevelOf(const GameData& data, const WebGameService::Contracts::BarrackFurniture& piece);
// The clock in which ProductFlowTimeSec of stored pieces counts.
int32_t SecondsNow();

}  // namespace LocalServices
