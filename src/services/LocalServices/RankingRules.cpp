// Rankings. A family stands where its points put it, or its fame where nothing is counted, among others that are made up.
#include "services/LocalServices/RankingRules.h"

#include <algorithm>
#include <optional>

#include "base/Format.h"
#include "foundation/Util/StringParserNew.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using Models::RankInfo, Models::RankingEventType, Models::RankRewardInfo;

namespace {

constexpr int32_t kOthers = 40, kAround = 10;
constexpr char kMasters[] = "MasterAchievementPoint";

// What the family has in a list. Without it, its fame decides.
struct Counted {
  int32_t Points = 0;
  bool IsOfMasters = false;  // who can't win thousands
};

// From the first place down. Some lists are only about heroes of one class.
std::vector<RankInfo> RanksOf(Account& account, const GameData& data, RankingEventType list, std::string_view subKey,
                              std::optional<Counted> counted = {}) {
  constexpr const char *kStarts[] = {"Ash", "Birch", "Elder", "Fern", "Hazel", "Linden", "Rowan", "Willow"},
                       *kEnds[] = {"brook", "field", "hill", "ford", "wood"},
                       *kHeroes[] = {"Ada", "Ben", "Cleo", "Dan", "Eve", "Finn", "Gwen"};
  constexpr int32_t kScales[] = {1, 12, 3};
  const int32_t kind = static_cast<int32_t>(list), scale = counted && counted->IsOfMasters ? 10 : kScales[kind];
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
                     .Point = counted ? counted->Points : (1000 + static_cast<int32_t>(account.Family.Exp)) / scale,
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
// The ranking's season that began last. Null before the first one.
const GameData::Row* SeasonOf(const GameData& data, const GameData::Row& ranking) {
  const GameData::Row* last = nullptr;
  for (const auto* season : data.OfCategory("Ranking", ranking.ClassName))
    if (StartOf(*season) <= DateTime::Now() && (!last || StartOf(*last) < StartOf(*season))) last = season;
  return last;
}

// The family's points; those of a season or day that is over are cleared first.
RankingPoints& PointsFor(Account& account, const GameData& data, const GameData::Row& ranking) {
  RankingPoints& points = FindOrAdd(account.Progress.Rankings, ranking.ClassId, &RankingPoints::Ranking);
  const auto* current = SeasonOf(data, ranking);
  if (const DateTime season = current ? StartOf(*current) : DateTime(); points.Season != season)
    points = {.Ranking = ranking.ClassId, .Season = season};
  if (const DateTime today = DateTime::Now().Date(); points.Day != today) points.Day = today, points.Daily = 0;
  return points;
}

std::optional<Counted> PointsOf(Account& account, const GameData& data, RankingEventType list, int32_t ranking) {
  const auto* row = data.Find("RankingCategory", ranking);
  if (!row) return {};
  if (row->ClassName == kMasters) {
    const auto *points = data.Find("MasterAchievement", "RankPoint"), *season = SeasonOf(data, *row);
    const auto* known =
        points ? Find(account.Progress.MasterAchievements, points->ClassId, &Models::MasterAchievementModel::ClassId) : nullptr;
    return Counted{known && season && known->SeasonIdx == season->Int("SeasonIdx") ? known->Count : 0, true};
  }
  const bool isBest = list == RankingEventType::HighScore;
  if (row->ClassName == "RankingDungeon") return Counted{isBest ? account.Progress.Hunt.Best : account.Progress.Hunt.Total};
  const RankingPoints& points = PointsFor(account, data, *row);
  return Counted{isBest ? points.HighScore : list == RankingEventType::Daily ? points.Daily : points.Period};
}

// Adds the points that the zone has counted.
template <class Command, class Add>
void Count(WebGameServer& server, const GameData& data, Add add) {
  server.On<Command>([&data, add](Account& account, const Command& command) {
    const auto* ranking = data.Find("RankingCategory", command.ContentsId);
    if (!ranking) return Refused<typename Command::Response>("no such ranking");
    add(PointsFor(account, data, *ranking), command.Point);
    return Granted<typename Command::Response>();
  });
}

template <class Mine, class Page>
void AddList(WebGameServer& server, const GameData& data, RankingEventType list) {
  server.On<Mine>([&data, list](Account& account, const Mine& request) {
    Models::Response::RankInfoResponse answer;
    const auto ranks = RanksOf(account, data, list, request.SubKey, PointsOf(account, data, list, request.ContentsId));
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
    for (const RankInfo& rank : RanksOf(account, data, list, request.SubKey, PointsOf(account, data, list, request.ContentsId)))
      if (std::abs(rank.Rank - middle) <= kAround) answer.RankingData.Add(rank);
    return answer;
  });
}

// In the last season of each ranking that is over.
std::vector<std::pair<RankRewardInfo, const GameData::Row*>> ResultsOf(Account& account, const GameData& data) {
  std::vector<std::pair<RankRewardInfo, const GameData::Row*>> results;
  const auto ranks = RanksOf(account, data, RankingEventType::Period, "Default");
  const RankInfo* own = OwnOf(ranks, account);
  for (const auto* ranking : data.All("RankingCategory")) {
    const GameData::Row* last = nullptr;
    const auto seasons = data.OfCategory("Ranking", ranking->ClassName);
    for (const auto* season : seasons)
      if (DateTime::Parse(season->Text("StartDate")).AddDays(ranking->Int("Days")) < DateTime::Now()) last = season;
    if (!last || !own) continue;
    const int32_t season = last->Int("SeasonIdx");
    // If another season follows, a family takes part from its first day on. Rankings that are over for good are open to all.
    const Str joined = Format("RankingJoined_{0}", ranking->ClassId);
    if (last != seasons.back() && !account.Family.Props.contains(joined)) account.Family.Props.Set(joined, season);
    if (const int32_t* before = account.Family.Props.Find(joined); before && *before >= season) continue;
    const int32_t* taken = account.Family.Props.Find(Format("RankingReward_{0}", ranking->ClassId));
    results.push_back({{.ContentsId = ranking->ClassId,
                        .Type = RankingEventType::Period,
                        .SeasonIdx = season,
                        .Rank = own->Rank,
                        .FamilyIdx = own->FamilyIdx,
                        .FamilyName = own->FamilyName,
                        .CharName = own->CharName,
                        .JobId = own->JobId,
                        .Point = own->Point,
                        .IsRewarded = taken && *taken == season},
                       last});
  }
  return results;
}

}  // namespace

void AddRankingRules(WebGameServer& server, const GameData& data) {
  AddList<GetMyPeriodRankData, GetPeriodRankDataList>(server, data, RankingEventType::Period);
  AddList<GetMyDailyRankData, GetDailyRankDataList>(server, data, RankingEventType::Daily);
  AddList<GetMyHighScoreRankData, GetHighScoreRankDataList>(server, data, RankingEventType::HighScore);

  Count<QueryUpdatePeriodRankingPoint>(server, data, [](RankingPoints& points, int32_t point) { points.Period += point; });
  Count<QueryUpdateDailyRankingPoint>(server, data, [](RankingPoints& points, int32_t point) { points.Daily += point; });
  Count<QueryUpdateHighScoreRankingPoint>(
      server, data, [](RankingPoints& points, int32_t point) { points.HighScore = std::max(points.HighScore, point); });

  server.On<GetMyRankingRewardInfos>([&data](Account& account, const GetMyRankingRewardInfos&) {
    Models::Response::RankRewardInfoListResponse answer{Models::Response::RankRewardInfoListResponse::ErrorCode::Ok, empty};
    if (!account.Characters.empty())
      for (const auto& [result, season] : ResultsOf(account, data)) answer.RankingRewardList.Add(result);
    return answer;
  });
  // Rewards come by mail, once.
  server.On<ReqRankReward>([&server, &data](Account& account, const ReqRankReward& request) {
    using Code = Models::Response::RankingRewardListResponse::ErrorCode;
    Models::Response::RankingRewardListResponse answer{Code::NotFound, empty};
    for (const auto& [result, season] : ResultsOf(account, data)) {
      if (result.ContentsId != request.ContentsId) continue;
      answer.Error = result.IsRewarded ? Code::Duplicate : Code::Ok;
      if (result.IsRewarded) break;
      answer.RewardedList.Set(result.Type, 0);
      account.Family.Props.Set(Format("RankingReward_{0}", result.ContentsId), result.SeasonIdx);
      StoredMail mail;
      mail.Sender = season->Text("SeasonName");
      mail.Title = Format("Place {0}", result.Rank);
      for (const auto* reward : data.OfCategory("RankingRewards", season->Text("PeriodReward"))) {
        if (reward->SubCategory != "Season" || result.Rank < reward->Int("MinRanking") || result.Rank > reward->Int("MaxRanking")) continue;
        for (const auto& [name, count] : Util::StringParserNew::ToStringIntDictionary(reward->Text("RewardItem")))
          if (const auto* item = data.Find("Item", name))
            mail.attach = Format("{0}{1}1:{2}:{3}", mail.attach, mail.attach.empty() ? "" : ",", item->ClassId, count);
      }
      server.SendMail(account, mail);
    }
    return answer;
  });
}

}  // namespace LocalServices
