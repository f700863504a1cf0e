#include "frontend/rules/Seasons.h"

#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/SeasonUtil.h"

namespace {

constexpr char kLogger[] = "RankingUtil";

struct Season {
  int32_t Index, Span;        // in days
  DateTime Date, Start, End;  // UTC
};

// In their order; those whose dates can't be read are left out.
std::optional<std::vector<Season>> SeasonsOf(int32_t contentsId) {
  using PureFormula::SeasonUtil::TimeOfDay;
  const auto category = IES::IESTableManager::GetClass("RankingCategory", contentsId);
  if (!category) return Logger::Log::Error(kLogger, "Not Found RankingCategory : {0}", contentsId), std::nullopt;
  const IES::RowList rows = IES::IESTableManager::GetByCategory("Ranking", category->ClassName());
  if (rows.empty()) return Logger::Log::Error(kLogger, "Not Found RankingClasses Category: {0}", category->ClassName()), std::nullopt;
  const int32_t days = category->GetInt("Days"), span = days > 0 ? days - 1 : days;
  std::vector<Season> seasons;
  for (const auto& row : rows) {
    try {
      const DateTime date = DateTime::Parse(row->GetStringOrDefault("StartDate")).ToUniversalTime();
      seasons.push_back({row->GetInt("SeasonIdx"), span, date, date + TimeOfDay(category->GetStringOrDefault("StartTime")),
                         date.AddDays(span) + TimeOfDay(category->GetStringOrDefault("EndTime"))});
    } catch (const FormatError&) {
      Logger::Log::Warn(kLogger, "Invalid DateTime. '{0}' of {1}", row->GetStringOrDefault("SeasonName"), category->ClassName());
    }
  }
  return seasons;
}

RankSeasonData DataOf(int32_t contentsId, const Season& season, DateTime now) {
  return {.contentsId = contentsId,
          .seasonIdx = season.Index,
          .Day = std::clamp((now - season.Date).Days(), 0, std::max(season.Span, 0)),
          .expireTime = season.End.AddDays(season.Span),
          .StartDateTime = season.Start.ToLocalTime(),
          .EndDateTime = season.End.ToLocalTime()};
}

}  // namespace

std::optional<RankSeasonData> CalcLastStartedSeason(int32_t contentsId) {
  const auto seasons = SeasonsOf(contentsId);
  if (!seasons) return {};
  const DateTime now = DateTime::UtcNow();
  RankSeasonData data{.contentsId = contentsId};
  for (const Season& season : *seasons) {
    if (season.Start > now) break;
    if (season.End < now) continue;
    data = DataOf(contentsId, season, now);
    data.IsCurrentSeason = true;
    break;
  }
  return data;
}

std::optional<RankSeasonData> CalcLastEndedSeason(int32_t contentsId) {
  const auto seasons = SeasonsOf(contentsId);
  if (!seasons) return {};
  const DateTime now = DateTime::UtcNow();
  RankSeasonData data{.contentsId = contentsId};
  for (const Season& season : *seasons) {
    if (season.End > now) break;
    data = DataOf(contentsId, season, now);
  }
  return data;
}
