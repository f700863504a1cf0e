#pragma once

#include "services/LocalServices/WebGameServer.h"

namespace LocalServices {

// The season of the great hunt that has begun last; 0 before the first.
int32_t HuntSeason(const GameData& data);
// The family's points in it.
HuntPoints& HuntOf(Account& account, const GameData& data);

void AddRankingRules(WebGameServer& server, const GameData& data);

}  // namespace LocalServices
