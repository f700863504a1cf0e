#pragma once

#include "services/LocalServices/WebGameServer.h"

namespace LocalServices {

// The families that are listed in all rankings besides the player's own.
Seq<OtherFamily> RankedFamilies(const GameData& data);

// The present season of the great hunt; 0 if there is none.
int32_t HuntSeason(const GameData& data);
// The family's points in it.
HuntPoints& HuntOf(Account& account, const GameData& data);

// What a ranking's first points bring at once: those of a season, or of a day.
void RewardFirst(WebGameServer& server, Account& account, const GameData& data, std::string_view ranking,
                 WebGameService::Contracts::Models::RankingEventType list);
// Takes down the points of masters and hunts before others, of the next season, take their place.
void KeepRankingPoints(Account& account, const GameData& data);

// For operators: the family's points in a list of the present season, and what its place there would bring if it ended now, by mail.
// False if the ranking has no such list, or nothing for that place.
bool SetRankingPoints(Account& account, const GameData& data, std::string_view ranking,
                      WebGameService::Contracts::Models::RankingEventType list, int32_t points);
bool RewardRank(WebGameServer& server, Account& account, const GameData& data, std::string_view ranking,
                WebGameService::Contracts::Models::RankingEventType list);

void AddRankingRules(WebGameServer& server, const GameData& data);

}  // namespace LocalServices
