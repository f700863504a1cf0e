// Rankings. A family stands where its points put it, among others that are made up. What its place in a season or on a day brings can
// be had once that is over.
#include "services/LocalServices/RankingRules.h"

#include <algorithm>
#include <optional>

#include "base/Format.h"
#include "data/IES/IESTable.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/PureFormula/SeasonUtil.h"
#include "rules/ServiceCommon/MailUtil.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using Models::RankInfo, Models::RankingEventType, Models::RankRewardInfo;

namespace {

constexpr int32_t kOthers = 40, kAround = 10;
constexpr char kMasters[] = "MasterAchievementPoint", kHarvest[] = "HarvestPoint", kHunt[] = "RankingDungeon";

// What the family has in a list.
struct Counted {
  int32_t Points = 0;
  bool IsSlow = false;  // nobody can win thousands there
};

// From the first place down. Some lists are only about heroes of one class.
std::vector<RankInfo> RanksOf(Account& account, const GameData& data, RankingEventType list, std::string_view subKey,
                              Counted counted = {}) {
  constexpr const char *kStarts[] = {"Ash", "Birch", "Elder", "Fern", "Hazel", "Linden", "Rowan", "Willow"},
                       *kEnds[] = {"brook", "field", "hill", "ford", "wood"},
                       *kHeroes[] = {"Ada", "Ben", "Cleo", "Dan", "Eve", "Finn", "Gwen"};
  constexpr int32_t kScales[] = {1, 12, 3};
  const int32_t kind = static_cast<int32_t>(list), scale = counted.IsSlow ? 10 : kScales[kind];
  const auto isListed = [&](int32_t classId) { return subKey == "Default" || subKey == Format("{0}", classId); };
  std::vector<RankInfo> ranks;
  const auto heroes = data.All("PC");
  for (int32_t i = 0; i < kOthers && !heroes.empty(); ++i) {
    const auto& hero = *heroes[static_cast<size_t>(i) % heroes.size()];
    const auto* job = data.Find("Job", hero.Text("DefaultJob"));
    if (!job || !isListed(hero.ClassId)) continue;
    const int32_t who = (i * 7 + kind * 11) % kOthers;
    ranks.push_back({.FamilyName = Format("{0}{1}", kStarts[who % 8], kEnds[(who + who / 8) % 5]),
                     .Point = (3000 - 70 * i) / scale,
                     .CharName = kHeroes[who % 7],
                     .JobId = job->ClassId});
  }
  if (const auto& hero = account.Player(); isListed(hero.ClassId))
    ranks.push_back({.FamilyIdx = account.Family.Uid,
                     .FamilyName = account.Family.FamilyName,
                     .Point = counted.Points,
                     .CharName = hero.Name,
                     .JobId = hero.JobId});
  std::ranges::stable_sort(ranks, std::greater(), &RankInfo::Point);
  for (size_t i = 0; i < ranks.size(); ++i) ranks[i].Rank = static_cast<int32_t>(i) + 1;
  return ranks;
}

template <class Ranks>
const RankInfo* OwnOf(const Ranks& ranks, const Account& account) {
  const auto own = std::ranges::find(ranks, account.Family.Uid, &RankInfo::FamilyIdx);
  return own == ranks.end() ? nullptr : &*own;
}

DateTime StartOf(const GameData::Row& season) { return DateTime::Parse(season.Text("StartDate")); }

// The one that has begun last; null before the first.
const GameData::Row* LastStarted(const GameData& data, std::string_view ranking) {
  const GameData::Row* last = nullptr;
  for (const auto* season : data.OfCategory("Ranking", ranking))
    if (StartOf(*season) <= DateTime::Now() && (!last || StartOf(*last) <= StartOf(*season))) last = season;
  return last;
}

// The family's points. Those of a season or day that is over are put aside first.
RankingPoints& PointsFor(Account& account, const GameData& data, const GameData::Row& ranking) {
  RankingPoints& points = FindOrAdd(account.Progress.Rankings, ranking.ClassId, &RankingPoints::Ranking);
  if (const DateTime today = DateTime::Now().Date(); points.Day != today) {
    if (points.Daily > 0) points.LastDaily = points.Daily;
    points.Day = today, points.Daily = 0;
  }
  const auto* season = LastStarted(data, ranking.ClassName);
  if (const DateTime start = season ? StartOf(*season) : DateTime(); points.Season != start) {
    points.LastSeason = points.Season, points.LastPeriod = points.Period, points.LastHighScore = points.HighScore;
    points.Season = start, points.Period = points.HighScore = 0;
  }
  return points;
}

// In this season or the one before.
Counted PointsIn(Account& account, const GameData& data, const GameData::Row& ranking, const GameData::Row& season, RankingEventType list) {
  const int32_t index = season.Int("SeasonIdx");
  const bool isBest = list == RankingEventType::HighScore;
  if (ranking.ClassName == kMasters) {
    const auto* points = data.Find("MasterAchievement", "RankPoint");
    for (const auto* known : {&account.Progress.MasterAchievements, &account.Progress.LastMasterAchievements})
      for (const Models::MasterAchievementModel& each : *known)
        if (points && each.ClassId == points->ClassId && each.SeasonIdx == index) return {each.Count, true};
    return {0, true};
  }
  if (ranking.ClassName == kHunt) {
    for (const HuntPoints& hunt : {HuntOf(account, data), account.Progress.LastHunt})
      if (hunt.Season == index) return {isBest ? hunt.Best : hunt.Total};
    return {};
  }
  const RankingPoints& points = PointsFor(account, data, ranking);
  const bool isSlow = ranking.ClassName == kHarvest;
  if (points.Season == StartOf(season))
    return {isBest ? points.HighScore : list == RankingEventType::Daily ? points.Daily : points.Period, isSlow};
  return {points.LastSeason != StartOf(season) ? 0 : isBest ? points.LastHighScore : points.LastPeriod, isSlow};
}

std::vector<RankInfo> RanksNow(Account& account, const GameData& data, RankingEventType list, const auto& request) {
  const auto* ranking = data.Find("RankingCategory", request.ContentsId);
  const auto* season = ranking ? LastStarted(data, ranking->ClassName) : nullptr;
  return RanksOf(account, data, list, request.SubKey, season ? PointsIn(account, data, *ranking, *season, list) : Counted());
}

void SendReward(WebGameServer& server, Account& account, const GameData& data, const GameData::Row& season, const Str& title,
                const Dict<Str, int32_t>& items) {
  StoredMail mail;
  mail.Sender = season.Text("SeasonName");
  mail.Title = title;
  mail.attach = Attachments(data, items);
  server.SendMail(account, mail);
}

// Adds the points that the zone has counted.
template <class Command, class Add>
void Count(WebGameServer& server, const GameData& data, Add add) {
  server.On<Command>([&data, add](Account& account, const Command& command) {
    const auto* ranking = data.Find("RankingCategory", command.ContentsId);
    if (!ranking) return Refused<typename Command::Response>("no such ranking");
    add(account, *ranking, PointsFor(account, data, *ranking), command.Point);
    return Granted<typename Command::Response>();
  });
}

// The first points of a season bring something at once.
void RewardFirst(WebGameServer& server, Account& account, const GameData& data, const GameData::Row& ranking) {
  const auto* season = LastStarted(data, ranking.ClassName);
  if (!season) return;
  for (const auto* reward : data.OfCategory("RankingRewards", season->Text("PeriodReward")))
    if (reward->SubCategory == "Extra")
      SendReward(server, account, data, *season, ServiceCommon::Util::MailUtil::ETitle::RankingDungeonBossKill,
                 Util::StringParserNew::ToStringIntDictionary(reward->Text("RewardItem")));
}

template <class Mine, class Page>
void AddList(WebGameServer& server, const GameData& data, RankingEventType list) {
  server.On<Mine>([&data, list](Account& account, const Mine& request) {
    Models::Response::RankInfoResponse answer;
    const auto ranks = RanksNow(account, data, list, request);
    const RankInfo* own = OwnOf(ranks, account);
    using enum Models::Response::RankInfoResponse::ErrorCode;
    answer.Error = own ? Ok : NotFound;
    if (own) answer.RankingInfo = Ref<RankInfo>::New(*own);
    return answer;
  });
  // The ranks around the requested one.
  server.On<Page>([&data, list](Account& account, const Page& request) {
    Models::Response::RankInfoListResponse answer{Models::Response::RankInfoListResponse::ErrorCode::Ok, empty};
    const int32_t middle = std::max(request.Rank, 1);
    for (const RankInfo& rank : RanksNow(account, data, list, request))
      if (std::abs(rank.Rank - middle) <= kAround) answer.RankingData.Add(rank);
    return answer;
  });
}

struct Result {
  RankRewardInfo Info;
  const GameData::Row* Season;
  Dict<Str, int32_t> Items;
  uint64_t Damage;  // to a dungeon's boss, which counts besides the place
};

// What so many points bring in that list of a season; nothing if there are no items for the place.
std::optional<Result> ResultOf(Account& account, const GameData& data, const GameData::Row& ranking, const GameData::Row& season,
                               RankingEventType list, Counted counted) {
  constexpr const char* kRewards[] = {"PeriodReward", "DailyReward", "HighScoreReward"};
  const auto ranks = RanksOf(account, data, list, "Default", counted);
  const RankInfo* own = OwnOf(ranks, account);
  if (!own) return {};
  const std::string_view forDamage = list == RankingEventType::Period ? season.Text("TotalDamageReward") : "";
  const uint64_t damage = forDamage.empty() ? 0 : static_cast<uint64_t>(counted.Points);
  const auto items = PureFormula::SeasonUtil::GetRankingRewards(
      data.Table("RankingRewards"), season.Text(kRewards[static_cast<size_t>(list)]), own->Rank, forDamage, damage);
  if (items.empty()) return {};
  return Result{{.ContentsId = ranking.ClassId,
                 .Type = list,
                 .SeasonIdx = season.Int("SeasonIdx"),
                 .Rank = own->Rank,
                 .FamilyIdx = own->FamilyIdx,
                 .FamilyName = own->FamilyName,
                 .CharName = own->CharName,
                 .JobId = own->JobId,
                 .Point = own->Point},
                &season,
                items,
                damage};
}

// What the family has won in each ranking: in the last season that is over, and on the last day.
std::vector<Result> ResultsOf(Account& account, const GameData& data) {
  std::vector<Result> results;
  const auto add = [&](const GameData::Row& ranking, const GameData::Row& season, RankingEventType list, Counted counted, bool isRewarded) {
    auto result = ResultOf(account, data, ranking, season, list, counted);
    if (!result) return;
    result->Info.IsRewarded = isRewarded;
    results.push_back(*result);
  };
  for (const auto* ranking : data.All("RankingCategory")) {
    const GameData::Row* last = nullptr;
    const auto seasons = data.OfCategory("Ranking", ranking->ClassName);
    for (const auto* season : seasons)
      if (StartOf(*season).AddDays(ranking->Int("Days")) < DateTime::Now()) last = season;
    if (const auto* season = LastStarted(data, ranking->ClassName))
      if (const int32_t daily = PointsFor(account, data, *ranking).LastDaily; daily > 0)
        add(*ranking, *season, RankingEventType::Daily, {daily}, false);
    if (!last) continue;
    const int32_t season = last->Int("SeasonIdx");
    // If another season follows, a family takes part from its first day on. Rankings that are over for good are open to all.
    const Str joined = Format("RankingJoined_{0}", ranking->ClassId);
    if (last != seasons.back() && !account.Family.Props.contains(joined)) account.Family.Props.Set(joined, season);
    if (const int32_t* before = account.Family.Props.Find(joined); before && *before >= season) continue;
    const int32_t* taken = account.Family.Props.Find(Format("RankingReward_{0}", ranking->ClassId));
    for (const auto list : {RankingEventType::Period, RankingEventType::HighScore})
      add(*ranking, *last, list, PointsIn(account, data, *ranking, *last, list), taken && *taken == season);
  }
  return results;
}

}  // namespace

int32_t HuntSeason(const GameData& data) {
  const auto* season = LastStarted(data, kHunt);
  return season ? season->Int("SeasonIdx") : 0;
}
HuntPoints& HuntOf(Account& account, const GameData& data) {
  Progress& progress = account.Progress;
  if (const int32_t season = HuntSeason(data); progress.Hunt.Season != season) {
    progress.LastHunt = progress.Hunt;
    progress.Hunt = {.Season = season};
  }
  return progress.Hunt;
}

// The ranking's present season, if it has such a list.
static const GameData::Row* SeasonWith(const GameData& data, const GameData::Row* ranking, RankingEventType list) {
  const auto lists = ranking ? Util::StringParserNew::ToStringArray(ranking->Text("Events")) : Seq<Str>(empty);
  return lists.Contains(EnumName(list)) ? LastStarted(data, ranking->ClassName) : nullptr;
}

bool SetRankingPoints(Account& account, const GameData& data, std::string_view name, RankingEventType list, int32_t points) {
  const auto *ranking = data.Find("RankingCategory", name), *season = SeasonWith(data, ranking, list);
  if (!season) return false;
  const bool isBest = list == RankingEventType::HighScore;
  if (name == kMasters) {
    const auto* kind = data.Find("MasterAchievement", "RankPoint");
    if (!kind) return false;
    auto& known = FindOrAdd(account.Progress.MasterAchievements, kind->ClassId, &Models::MasterAchievementModel::ClassId);
    known.SeasonIdx = season->Int("SeasonIdx"), known.Count = points;
  } else if (name == kHunt) {
    HuntPoints& hunt = HuntOf(account, data);
    (isBest ? hunt.Best : hunt.Total) = points;
  } else {
    RankingPoints& known = PointsFor(account, data, *ranking);
    (isBest ? known.HighScore : list == RankingEventType::Daily ? known.Daily : known.Period) = points;
  }
  return true;
}

bool RewardRank(WebGameServer& server, Account& account, const GameData& data, std::string_view name, RankingEventType list) {
  const auto *ranking = data.Find("RankingCategory", name), *season = SeasonWith(data, ranking, list);
  const auto result =
      season ? ResultOf(account, data, *ranking, *season, list, PointsIn(account, data, *ranking, *season, list)) : std::nullopt;
  if (result) SendReward(server, account, data, *season, Format("Place {0}", result->Info.Rank), result->Items);
  return result.has_value();
}

void AddRankingRules(WebGameServer& server, const GameData& data) {
  AddList<GetMyPeriodRankData, GetPeriodRankDataList>(server, data, RankingEventType::Period);
  AddList<GetMyDailyRankData, GetDailyRankDataList>(server, data, RankingEventType::Daily);
  AddList<GetMyHighScoreRankData, GetHighScoreRankDataList>(server, data, RankingEventType::HighScore);

  Count<QueryUpdatePeriodRankingPoint>(
      server, data, [&server, &data](Account& account, const GameData::Row& ranking, RankingPoints& points, int32_t point) {
        if (points.Period == 0 && point > 0) RewardFirst(server, account, data, ranking);
        points.Period += point;
      });
  Count<QueryUpdateDailyRankingPoint>(server, data, [](auto&, auto&, RankingPoints& points, int32_t point) { points.Daily += point; });
  Count<QueryUpdateHighScoreRankingPoint>(
      server, data, [](auto&, auto&, RankingPoints& points, int32_t point) { points.HighScore = std::max(points.HighScore, point); });

  server.On<GetMyRankingRewardInfos>([&data](Account& account, const GetMyRankingRewardInfos&) {
    Models::Response::RankRewardInfoListResponse answer{Models::Response::RankRewardInfoListResponse::ErrorCode::Ok, empty};
    if (!account.Characters.empty())
      for (const Result& result : ResultsOf(account, data)) answer.RankingRewardList.Add(result.Info);
    return answer;
  });
  // Rewards come by mail, once.
  server.On<ReqRankReward>([&server, &data](Account& account, const ReqRankReward& request) {
    using Code = Models::Response::RankingRewardListResponse::ErrorCode;
    Models::Response::RankingRewardListResponse answer{Code::NotFound, empty};
    for (const auto& [result, season, items, damage] : ResultsOf(account, data)) {
      if (result.ContentsId != request.ContentsId) continue;
      if (result.IsRewarded) {
        if (answer.Error == Code::NotFound) answer.Error = Code::Duplicate;
        continue;
      }
      answer.Error = Code::Ok;
      answer.RewardedList.Set(result.Type, damage);
      if (result.Type == RankingEventType::Daily)
        Find(account.Progress.Rankings, result.ContentsId, &RankingPoints::Ranking)->LastDaily = 0;
      else
        account.Family.Props.Set(Format("RankingReward_{0}", result.ContentsId), result.SeasonIdx);
      SendReward(server, account, data, *season, Format("Place {0}", result.Rank), items);
    }
    return answer;
  });
}

}  // namespace LocalServices
