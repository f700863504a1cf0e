// When the seasons of rankings run, above all that of the master achievements, and what places in them bring.
#pragma once

#include "base/DateTime.h"
#include "base/Dict.h"
#include "data/IES/Fwd.h"
#include "foundation/Util/ExpiryCache.h"

namespace PureFormula::SeasonUtil {

// "05:00:00", alone or behind a date. Midnight if there is none.
TimeSpan TimeOfDay(const Str& text);

// When a season runs, in local time. Its own row has the first day, its ranking's in "RankingCategory" all else.
struct Span {
  DateTime Start, End;
};
Span SpanOf(const IES::IESClass& category, const IES::IESClass& season);

// The present season of the master achievements in the table "Ranking", or null between seasons; found anew when a season ends or the
// next one is to begin. Both must stay as long as the cache.
Util::ExpiryCache<Ptr<IES::IESClass>> GetMasterAchievementRankingClass(const IES::IESClass& categoryCls,
                                                                       Ptr<const IES::IESTable> rankingTable);

// The items that a place in a ranking brings, by the rows of the category `places`; the boss of a dungeon's ranking also rewards the
// damage that was done to him, by those of `damages`.
Dict<Str, int32_t> GetRankingRewards(const IES::IESTable& rankingRewards, std::string_view places, int32_t rank,
                                     std::string_view damages = {}, uint64_t damage = 0);

}  // namespace PureFormula::SeasonUtil
