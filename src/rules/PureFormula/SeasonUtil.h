// The season of the master achievements that runs now.
#pragma once

#include "base/DateTime.h"
#include "base/Dict.h"
#include "data/IES/Fwd.h"
#include "foundation/Util/ExpiryCache.h"

namespace PureFormula::SeasonUtil {

// "05:00:00", alone or behind a date. Midnight if there is none.
TimeSpan TimeOfDay(const Str& text);

// Its row in the table "Ranking", or null between seasons; found anew when a season ends or the next one is to begin.
// categoryCls gives the time of day at which seasons start and end. Both must stay as long as the cache.
Util::ExpiryCache<Ptr<IES::IESClass>> GetMasterAchievementRankingClass(const IES::IESClass& categoryCls,
                                                                       Ptr<const IES::IESTable> rankingTable);

// The items that a place in a ranking brings, by the rows of the category `places`; the boss of a dungeon's ranking also rewards the
// damage that was done to him, by those of `damages`.
Dict<Str, int32_t> GetRankingRewards(const IES::IESTable& rankingRewards, std::string_view places, int32_t rank,
                                     std::string_view damages = {}, uint64_t damage = 0);

}  // namespace PureFormula::SeasonUtil
