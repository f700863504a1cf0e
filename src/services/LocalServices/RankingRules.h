#pragma once

#include "services/LocalServices/WebGameServer.h"

namespace LocalServices {

void AddRankingRules(WebGameServer& server, const GameData& data);

}  // namespace LocalServices
