// When the seasons of a ranking begin and end.
#pragma once

#include <optional>

#include "base/DateTime.h"

struct RankSeasonData {
  int32_t contentsId = 0;               // of "RankingCategory"
  int32_t seasonIdx = 0;                // 0: there is none
  int32_t Day = 0;                      // that have passed since it began
  DateTime expireTime;                  // UTC: until then, its rewards can be had
  DateTime StartDateTime, EndDateTime;  // local time
  bool IsCurrentSeason = false;
};
// The one that is on. Without one, only contentsId is set. None at all if the tables don't know the ranking.
std::optional<RankSeasonData> CalcLastStartedSeason(int32_t contentsId);
// The last one that is over.
std::optional<RankSeasonData> CalcLastEndedSeason(int32_t contentsId);
