/*
 * Works out when ranking seasons run, finds the present one, and adds up the reward items of a
 * place. A season's span is put together from two rows, and the search pairs its result with the
 * time until which it holds, so the cache built at the end can hand it out until then.
 */
#include "rules/PureFormula/SeasonUtil.h"

#include "data/IES/IESTable.h"
#include "data/IES/IPropertyViewExtensions.h"

namespace PureFormula::SeasonUtil {

TimeSpan TimeOfDay(const Str& text) {
  if (text.empty()) return {};
  TimeSpan time;
  // A text with a date in front fails as a bare time and is read as a full date.
  if (!TryParse(text, time)) time = DateTime::Parse(text).TimeOfDay();
  return TimeSpan(time.Hours(), time.Minutes(), time.Seconds());
}

Span SpanOf(const IES::IESClass& category, const IES::IESClass& season) {
  const DateTime date = DateTime::Parse(season.GetString("StartDate"));
  const int32_t days = category.GetIntOrDefault("Days");
  // Days counts the first day too: 7 days from 1 March end on 7 March at EndTime.
  return {date + TimeOfDay(category.GetStringOrDefault("StartTime")),
          date.AddDays(days > 0 ? days - 1 : days) + TimeOfDay(category.GetStringOrDefault("EndTime"))};
}

namespace {

using Season = Util::ExpiryCache<Ptr<IES::IESClass>>::Made;

// Relies on rows sorted by start, since the first season still to come ends the walk.
Season Find(const IES::IESClass& category, const IES::IESTable& ranking) {
  const DateTime now = DateTime::Now();
  Season season{nullptr, now.AddHours(1)};
  for (const auto row : ranking.GetByCategory("MasterAchievementPoint")) {
    const auto [start, end] = SpanOf(category, *row);
    if (start <= now && now <= end) {
      season = {row, end};
    } else if (now < start) {
      // Between seasons, null holds until the next start; with no season ahead, for an hour.
      if (!season.value) season.expiry = start;
      break;
    }
  }
  return season;
}

}  // namespace

Dict<Str, int32_t> GetRankingRewards(const IES::IESTable& rankingRewards, std::string_view places, int32_t rank, std::string_view damages,
                                     uint64_t damage) {
  Dict<Str, int32_t> items{empty};
  const auto add = [&](const IES::IESClass& row) {
    for (const auto& [name, count] : IES::GetStringIntDictionary(row, "RewardItem")) items.Edit()[name] += count;
  };
  // Each target reached pays: with targets 100, 500 and 1000, a damage of 600 earns the first two.
  if (!damages.empty())
    for (const auto row : rankingRewards.GetByCategory(damages))
      if (static_cast<uint64_t>(row->GetLongOrDefault("TargetValue")) <= damage) add(*row);
  if (!places.empty())
    for (const auto row : rankingRewards.GetByCategory(places))
      if (row->SubCategory() == "Season" && row->GetIntOrDefault("MinRanking") <= rank && rank <= row->GetIntOrDefault("MaxRanking"))
        add(*row);
  return items;
}

Util::ExpiryCache<Ptr<IES::IESClass>> GetMasterAchievementRankingClass(const IES::IESClass& categoryCls,
                                                                       Ptr<const IES::IESTable> rankingTable) {
  if (!rankingTable) throw ArgumentNullError("rankingTable");
  return Util::ExpiryCache<Ptr<IES::IESClass>>([category = &categoryCls, rankingTable] { return Find(*category, *rankingTable); });
}

}  // namespace PureFormula::SeasonUtil
