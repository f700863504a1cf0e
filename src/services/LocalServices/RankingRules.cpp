// Rankings. A family stands where its points put it, among others that are made up. What its place in a season or on a day brings can
// be had once that is over.
#include "services/LocalServices/RankingRules.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "base/Format.h"
#include "base/Numbers.h"
#include "data/IES/IESTable.h"
#include "foundation/Util/StringParserNew.h"
#include "rules/PureFormula/SeasonUtil.h"
#include "rules/ServiceCommon/MailUtil.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using Models::RankInfo, Models::RankingEventType, Models::RankRewardInfo;

namespace {

// Places to each side of the requested one, so a page holds at most 21.
constexpr int32_t kAround = 10;
constexpr char kMasters[] = "MasterAchievementPoint", kMight[] = "OverAllPoint", kHunt[] = "RankingDungeon";

// What the family has in a list.
struct Counted {
  int32_t Points = 0;
  int32_t Scale = 0;  // so much less than thousands is usual there, if not as much as in other such lists
  bool IsHunt = false;
};

// What the n-th of the other families has dealt out to the great beast. In one hunt a hero of the highest level strikes for some
// twenty thousand, a beginner for two: whatever one's level, somebody is just ahead.
int32_t HuntPointsOf(int32_t n, RankingEventType list) {
  // The first has 26000 as a high score and the next 0.934 of that, 24284. Other lists have 20
  // times as much, 520000 for the first. The steps shrink with the points, so beginners too find
  // others close by.
  constexpr double kBest = 26000, kNext = 0.934, kHunts = 20;  // in a season
  return ToInt(kBest * std::pow(kNext, n) * (list == RankingEventType::HighScore ? 1 : kHunts));
}

// From the first place down. Some lists are only about heroes of one class.
std::vector<RankInfo> RanksOf(Account& account, const GameData& data, RankingEventType list, std::string_view subKey,
                              Counted counted = {}) {
  constexpr int32_t kScales[] = {1, 12, 3};
  // The value of the list is the index here, so the order of the scales is tied to that of
  // RankingEventType. A Scale that is set replaces the list's own: the first family has 3000
  // points at scale 1, 1000 at 3 and 250 at 12.
  const int32_t kind = static_cast<int32_t>(list), scale = counted.Scale ? counted.Scale : kScales[kind];
  const auto isListed = [&](int32_t classId) { return subKey == "Default" || subKey == Format("{0}", classId); };
  std::vector<RankInfo> ranks;
  const Seq<OtherFamily> others = RankedFamilies(data);
  const int32_t count = static_cast<int32_t>(others.size());
  for (int32_t i = 0; i < count; ++i) {
    // Stepping by 7 through 40 families meets each of them once, as 7 and 40 have no common
    // factor. The list's value shifts the start: value 0 gives 0, 7, 14, value 1 gives 11, 18, 25.
    // So the lists don't all have the same family in front.
    const OtherFamily& other = others[static_cast<size_t>((i * 7 + kind * 11) % count)];
    // Passing over a family still uses up its i, so in a list for one class the families keep the
    // points they have in the full list, with gaps between them.
    if (!isListed(other.Chars[0].ClassId)) continue;
    ranks.push_back({.FamilyName = other.Name,
                     .Point = counted.IsHunt ? HuntPointsOf(i, list) : (3000 - 70 * i) / scale,
                     .CharName = other.RepresentChar->Name,
                     .JobId = other.RepresentChar->JobId});
  }
  // Begins with the current hero and moves on only while the one at hand isn't of the class asked
  // for. If none fits, the last one looked at fails the test below and the family isn't in the
  // list at all.
  const Account::PcLoadInfo* hero = &account.Player();
  for (const auto& other : account.Characters)
    if (!isListed(hero->ClassId)) hero = &other;
  if (isListed(hero->ClassId))
    ranks.push_back({.FamilyIdx = account.Family.Uid,
                     .FamilyName = account.Family.FamilyName,
                     .Point = counted.Points,
                     .CharName = hero->Name,
                     .JobId = hero->JobId});
  // The player's family was added last and the sort is stable, so on equal points it stands behind
  // the others: with 2930 points against a family that has 2930, it needs one more to pass. Ranks
  // are then counted from 1, and equal points don't share one.
  std::ranges::stable_sort(ranks, std::greater(), &RankInfo::Point);
  for (size_t i = 0; i < ranks.size(); ++i) ranks[i].Rank = static_cast<int32_t>(i) + 1;
  return ranks;
}

// The made-up families are built without a FamilyIdx, so the account's Uid finds its own entry.
// Null when the family has no hero of the class asked for. The pointer leads into the list and is
// good only as long as that is.
template <class Ranks>
const RankInfo* OwnOf(const Ranks& ranks, const Account& account) {
  const auto own = std::ranges::find(ranks, account.Family.Uid, &RankInfo::FamilyIdx);
  return own == ranks.end() ? nullptr : &*own;
}

// The day that stands for the season, as its row has it.
DateTime DayOf(const GameData::Row& season) { return DateTime::Parse(season.Text("StartDate")); }

// Throws on dates or hours that can't be read. Seasons that come from SeasonsOf or LastStarted
// have already passed this once.
PureFormula::SeasonUtil::Span SpanOf(const GameData& data, const GameData::Row& ranking, const GameData::Row& season) {
  return PureFormula::SeasonUtil::SpanOf(*data.Table("RankingCategory").Get(ranking.ClassId), *data.Table("Ranking").Get(season.ClassId));
}

// Those whose dates and hours can be read. The tables' check tells of others.
std::vector<const GameData::Row*> SeasonsOf(const GameData& data, const GameData::Row& ranking) {
  auto seasons = data.OfCategory("Ranking", ranking.ClassName);
  // The span is worked out just to see whether it throws. Dropping such a season here keeps one
  // bad row from breaking the whole ranking for whoever asks.
  std::erase_if(seasons, [&](const GameData::Row* season) {
    try {
      SpanOf(data, ranking, *season);
      return false;
    } catch (const std::exception&) {
      return true;
    }
  });
  return seasons;
}

// The one that has begun last, which may be over; null before the first.
const GameData::Row* LastStarted(const GameData& data, const GameData::Row& ranking) {
  // Of the seasons that have begun, the one with the latest StartDate wins; on equal dates, the
  // later in the list. Whether it still runs is for the caller to ask with IsOver.
  const GameData::Row* last = nullptr;
  for (const auto* season : SeasonsOf(data, ranking))
    if (SpanOf(data, ranking, *season).Start <= DateTime::Now() && (!last || DayOf(*last) <= DayOf(*season))) last = season;
  return last;
}
bool IsOver(const GameData& data, const GameData::Row& ranking, const GameData::Row& season) {
  return SpanOf(data, ranking, season).End < DateTime::Now();
}

// What was won today is told from what was won before.
void EndDay(RankingPoints& points) {
  const DateTime today = DateTime::Now().Date();
  if (points.Day == today) return;
  // With 30 points on Monday and the next call on Wednesday, LastDaily becomes 30 and LastDay
  // Monday, and Daily starts again at 0. LastDay must be set before Day is overwritten. A day
  // without points leaves the earlier LastDaily waiting. Further calls on the same day do nothing.
  if (points.Daily > 0) points.LastDaily = points.Daily, points.LastDay = points.Day;
  points.Day = today, points.Daily = 0;
}

// What heroes of one class have won in a season.
RankingPoints& RecordOf(Account& account, int32_t ranking, DateTime season, int32_t hero) {
  auto& all = account.Progress.Rankings;
  const auto isIt = [&](const RankingPoints& each) { return each.Ranking == ranking && each.Season == season && each.Hero == hero; };
  // Kept as an index, since an iterator might not outlast the Add below. If nothing matches, the
  // index equals the old size, which is where the new record then stands.
  const auto known = std::ranges::find_if(all, isIt) - all.begin();
  if (static_cast<size_t>(known) == all.size()) all.Add({.Ranking = ranking, .Hero = hero, .Season = season});
  RankingPoints& points = all.Edit().begin()[known];
  // Done on each access, so that whoever adds to Daily adds to today's points and not to those of
  // an earlier day.
  EndDay(points);
  return points;
}

// The masters' points and those of the hunts are counted elsewhere, for the season under way.
void TakeOver(Account& account, const GameData& data, const GameData::Row& ranking) {
  const auto set = [&](int32_t index, int32_t period, int32_t best) {
    for (const auto* season : SeasonsOf(data, ranking)) {
      // Without points nothing is written. That keeps a finished season's record from being
      // overwritten with zeros, and no empty records come about.
      if (season->Int("SeasonIdx") != index || (period <= 0 && best <= 0)) continue;
      RankingPoints& points = RecordOf(account, ranking.ClassId, DayOf(*season), 0);
      // The totals replace what was there, so this can run as often as needed without counting
      // twice. They stand under hero 0, which belongs to no single class.
      points.Period = period, points.HighScore = best;
    }
  };
  if (const auto* kind = ranking.ClassName == kMasters ? data.Find("MasterAchievement", "RankPoint") : nullptr)
    if (const auto* known = Find(account.Progress.MasterAchievements, kind->ClassId, &Models::MasterAchievementModel::ClassId))
      set(known->SeasonIdx, known->Count, 0);
  // The hunt's total goes to the season's list and its best single result to the high scores. The
  // masters above have a count alone, so their high score is 0.
  if (ranking.ClassName == kHunt) set(account.Progress.Hunt.Season, account.Progress.Hunt.Total, account.Progress.Hunt.Best);
}

// What the family has won in a season, or what its heroes of one class have.
Counted PointsIn(Account& account, const GameData& data, const GameData::Row& ranking, const GameData::Row& season, RankingEventType list,
                 std::string_view subKey = "Default") {
  // Brings the records up to date first, as the sum below is made from them alone.
  TakeOver(account, data, ranking);
  int64_t sum = 0;
  for (const RankingPoints& each : account.Progress.Rankings) {
    // Records of hero 0 belong to the whole family, so they count in the list of whichever class
    // is asked for.
    const bool isAsked = subKey == "Default" || each.Hero == 0 || subKey == Format("{0}", each.Hero);
    if (each.Ranking != ranking.ClassId || each.Season != DayOf(season) || !isAsked) continue;
    // Heroes with 40 and 25 make 65 in the season's or the day's list, but 40 among the high
    // scores. For the day, a record whose Day isn't today counts as 0.
    if (list == RankingEventType::HighScore)
      sum = std::max<int64_t>(sum, each.HighScore);
    else
      sum += list == RankingEventType::Period ? each.Period : each.Day == DateTime::Now().Date() ? each.Daily : 0;
  }
  // Summed in 64 bits and cut to INT32_MAX, so several heroes with large totals don't overflow.
  // The scale of 10 puts the first of the other masters at 300 points; 0 leaves the scale to the
  // list.
  return {static_cast<int32_t>(std::min<int64_t>(sum, INT32_MAX)),
          ranking.ClassName == kMasters ? 10
          : ranking.ClassName == kMight ? 1
                                        : 0,
          ranking.ClassName == kHunt};
}

std::vector<RankInfo> RanksNow(Account& account, const GameData& data, RankingEventType list, const auto& request) {
  const auto* ranking = data.Find("RankingCategory", request.ContentsId);
  const auto* season = ranking ? LastStarted(data, *ranking) : nullptr;
  // LastStarted may return a season that is over, so its list can still be seen until the next
  // begins. Without a ranking or a season that has begun, the family stands there with 0 points.
  return RanksOf(account, data, list, request.SubKey,
                 season ? PointsIn(account, data, *ranking, *season, list, request.SubKey) : Counted());
}

void SendReward(WebGameServer& server, Account& account, const GameData& data, const GameData::Row& season, const Str& title,
                const Dict<Str, int32_t>& items) {
  StoredMail mail;
  mail.Sender = season.Text("SeasonName");
  mail.Title = title;
  mail.attach = Attachments(data, items);
  server.SendMail(account, mail);
}

std::string_view RewardsFor(const GameData::Row& season, RankingEventType list) {
  // Indexed by the list's value, so the columns must keep the order of RankingEventType.
  constexpr const char* kColumns[] = {"PeriodReward", "DailyReward", "HighScoreReward"};
  return season.Text(kColumns[static_cast<size_t>(list)]);
}

// Adds the points that the zone has counted. Between seasons none count.
template <class Command>
void Count(WebGameServer& server, const GameData& data, RankingEventType list) {
  // The handler keeps references to the server and the data, so both must live as long as it can
  // be called.
  server.On<Command>([&server, &data, list](Account& account, const Command& command) {
    const auto* ranking = data.Find("RankingCategory", command.ContentsId);
    const auto* season = ranking ? LastStarted(data, *ranking) : nullptr;
    if (!season || IsOver(data, *ranking, *season)) return Refused<typename Command::Response>("no such ranking now");
    // Must be asked before the points are added, or it would never be true. For the daily list it
    // means the first points of today, as PointsIn leaves other days out.
    const bool isFirst = PointsIn(account, data, *ranking, *season, list).Points == 0;
    const auto* hero = Find(account.Characters, command.CharName, &Account::PcLoadInfo::Name);
    // A name that none of the account's characters has falls back to the current hero, and the
    // points go to that hero's class.
    RankingPoints& points = RecordOf(account, ranking->ClassId, DayOf(*season), (hero ? *hero : account.Player()).ClassId);
    const auto sum = [&](int32_t before) { return static_cast<int32_t>(Grow(before, command.Point, INT32_MAX)); };
    if (list == RankingEventType::Period) points.Period = sum(points.Period);
    if (list == RankingEventType::Daily) points.Daily = sum(points.Daily);
    // A best result, not a sum: 40 followed by 25 stays 40.
    if (list == RankingEventType::HighScore) points.HighScore = std::max(points.HighScore, command.Point);
    if (isFirst && command.Point > 0) RewardFirst(server, account, data, ranking->ClassName, list);
    return Granted<typename Command::Response>();
  });
}

template <class Mine, class Page>
void AddList(WebGameServer& server, const GameData& data, RankingEventType list) {
  server.On<Mine>([&data, list](Account& account, const Mine& request) {
    Models::Response::RankInfoResponse answer;
    const auto ranks = RanksNow(account, data, list, request);
    const RankInfo* own = OwnOf(ranks, account);
    using enum Models::Response::RankInfoResponse::ErrorCode;
    // NotFound means that the family has no hero of the class asked for. With a fitting hero but
    // no points it is still found, with its place.
    answer.Error = own ? Ok : NotFound;
    if (own) answer.RankingInfo = Ref<RankInfo>::New(*own);
    return answer;
  });
  // The ranks around the requested one.
  server.On<Page>([&data, list](Account& account, const Page& request) {
    Models::Response::RankInfoListResponse answer{Models::Response::RankInfoListResponse::ErrorCode::Ok, empty};
    // A rank of 0 or less is read as 1, which gives places 1 to 11. Rank 15 gives 5 to 25.
    const int32_t middle = std::max(request.Rank, 1);
    for (const RankInfo& rank : RanksNow(account, data, list, request))
      if (std::abs(rank.Rank - middle) <= kAround) answer.RankingData.Add(rank);
    return answer;
  });
}

struct Result {
  RankRewardInfo Info;
  // Points to the row in the game data. It tells MarkTaken which season to mark and SendReward
  // whose name the mail bears.
  const GameData::Row* Season;
  Dict<Str, int32_t> Items;
  uint64_t Damage;  // to a dungeon's boss, which counts besides the place
};

// What so many points bring in that list of a season; nothing if there are no items for the place.
std::optional<Result> ResultOf(Account& account, const GameData& data, const GameData::Row& ranking, const GameData::Row& season,
                               RankingEventType list, Counted counted) {
  // The place is worked out anew from the points each time and not stored. The other families'
  // points are fixed by the same rule, so the same points lead to the same place.
  const auto ranks = RanksOf(account, data, list, "Default", counted);
  const RankInfo* own = OwnOf(ranks, account);
  if (!own) return {};
  // Damage counts for the season's list alone, and only where the season has a TotalDamageReward.
  // Otherwise it stays 0 and the place decides by itself.
  const std::string_view forDamage = list == RankingEventType::Period ? season.Text("TotalDamageReward") : "";
  const uint64_t damage = forDamage.empty() ? 0 : static_cast<uint64_t>(counted.Points);
  const auto items =
      PureFormula::SeasonUtil::GetRankingRewards(data.Table("RankingRewards"), RewardsFor(season, list), own->Rank, forDamage, damage);
  // A place that brings nothing yields no result, so it neither shows up among the rewards nor can
  // be asked for.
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

// What the family has won in each ranking: on the last day that brought any points, and in the seasons that are over, the first one first.
std::vector<Result> ResultsOf(Account& account, const GameData& data) {
  std::vector<Result> results;
  const auto add = [&](const GameData::Row& ranking, const GameData::Row& season, RankingEventType list, Counted counted, bool isRewarded) {
    // Without points there is no reward, even though RanksOf would still give the family a place.
    auto result = counted.Points > 0 ? ResultOf(account, data, ranking, season, list, counted) : std::nullopt;
    if (!result) return;
    result->Info.IsRewarded = isRewarded;
    results.push_back(*result);
  };
  for (const auto* ranking : data.All("RankingCategory")) {
    DateTime day;
    int32_t daily = 0;
    for (RankingPoints& points : account.Progress.Rankings.Edit()) {
      if (points.Ranking != ranking->ClassId) continue;
      EndDay(points);
      if (points.LastDaily == 0 || points.LastDay < day) continue;
      // A later day drops what was summed for earlier ones. Records with 10 for Monday and 5 and 7
      // for Tuesday make 12, not 22. EndDay comes first, so points of a day that has just passed
      // are already among them.
      if (points.LastDay > day) day = points.LastDay, daily = 0;
      daily += points.LastDaily;
    }
    // Passed as not rewarded, because a daily reward that was taken leaves LastDaily at 0 and so
    // yields no result any more.
    if (const auto* season = LastStarted(data, *ranking)) add(*ranking, *season, RankingEventType::Daily, {daily}, false);
    for (const auto* season : SeasonsOf(data, *ranking)) {
      if (!IsOver(data, *ranking, *season)) continue;
      for (const auto list : {RankingEventType::Period, RankingEventType::HighScore}) {
        const Counted counted = PointsIn(account, data, *ranking, *season, list);
        // One marked record is enough, as the records of all heroes in a season are rewarded
        // together.
        const bool isTaken = std::ranges::any_of(account.Progress.Rankings, [&](const RankingPoints& points) {
          return points.Ranking == ranking->ClassId && points.Season == DayOf(*season) && points.Taken.Contains(list);
        });
        add(*ranking, *season, list, counted, isTaken);
      }
    }
  }
  return results;
}

// Its rewards can't be had again.
void MarkTaken(Account& account, const Result& result) {
  // The day's points are wiped in the records of all heroes, as ResultsOf had summed them into one
  // place. For the other lists the points stay, so that the reward can still be shown as taken;
  // each record of that season gets the mark.
  for (RankingPoints& points : account.Progress.Rankings.Edit()) {
    if (points.Ranking != result.Info.ContentsId) continue;
    if (result.Info.Type == RankingEventType::Daily)
      points.LastDaily = 0;
    else if (points.Season == DayOf(*result.Season))
      points.Taken.Add(result.Info.Type);
  }
}

}  // namespace

// Built from the index alone, without chance or stored state, so the same data gives the same
// families on each call. That keeps places steady between a list and the reward for it.
Seq<OtherFamily> RankedFamilies(const GameData& data) {
  constexpr int32_t kFamilies = 40;  // no multiple of 7, by which the lists step through them
  constexpr const char *kStarts[] = {"Ash", "Birch", "Elder", "Fern", "Hazel", "Linden", "Rowan", "Willow"},
                       *kEnds[] = {"brook", "field", "hill", "ford", "wood"},
                       *kHeroes[] = {"Ada", "Ben", "Cleo", "Dan", "Eve", "Finn", "Gwen"};
  Seq<OtherFamily> families{empty};
  std::vector<std::pair<const GameData::Row*, const GameData::Row*>> classes;  // and their jobs
  // A class whose default job isn't in the data is left out, since a family needs both. With no
  // classes left the list is empty, and the loop below doesn't run into a division by zero.
  for (const auto* hero : data.All("PC"))
    if (const auto* job = data.Find("Job", hero->Text("DefaultJob"))) classes.emplace_back(hero, job);
  for (int32_t i = 0; i < kFamilies && !classes.empty(); ++i) {
    const auto [hero, job] = classes[static_cast<size_t>(i) % classes.size()];
    // Levels run from 4 to 12 and begin again with every tenth family.
    const int32_t level = 4 + i % 9;
    const auto* before = data.Find("Exp", level - 1);
    OtherFamily& family = families.Add({});
    // Eight beginnings and five ends make 40 names, and the indices meet each pair once: family 0
    // is Ashbrook, family 8 Ashwood.
    family.Name = Format("{0}{1}", kStarts[i % 8], kEnds[(i + i / 8) % 5]);
    family.LastSessionTimeMin = 30 + 47 * i;
    family.FamilyPoint = static_cast<uint64_t>(100 * level);
    family.RepresentChar = Ref<Models::FamilyRepresentChar>::New(Models::FamilyRepresentChar{kHeroes[i % 7], level, job->ClassId});
    auto& character = family.Chars.Add({.ClassId = hero->ClassId, .Name = kHeroes[i % 7], .Gender = 1 + i % 2, .IsRepresent = true});
    // The experience is read from the row of the level before, so level 4 takes that of row 3.
    // Without such a row it is 0.
    character.Exp = before ? before->Int("CharExp") : 0;
    character.JobInfo = Ref<Models::Persistency::OtherCharacterJobInfo>::New();
    character.JobInfo->JobId = job->ClassId;
  }
  return families;
}

void RewardFirst(WebGameServer& server, Account& account, const GameData& data, std::string_view name, RankingEventType list) {
  const auto* ranking = data.Find("RankingCategory", name);
  const auto* season = ranking ? LastStarted(data, *ranking) : nullptr;
  if (!season) return;
  // The season's column names a category of rewards. Its rows marked Extra go out here, one mail
  // for each, whatever the place.
  for (const auto* reward : data.OfCategory("RankingRewards", RewardsFor(*season, list)))
    if (reward->SubCategory == "Extra")
      SendReward(server, account, data, *season, ServiceCommon::Util::MailUtil::ETitle::RankingDungeonBossKill,
                 Util::StringParserNew::ToStringIntDictionary(reward->Text("RewardItem")));
}

void KeepRankingPoints(Account& account, const GameData& data) {
  for (const char* name : {kMasters, kHunt})
    if (const auto* ranking = data.Find("RankingCategory", name)) TakeOver(account, data, *ranking);
}

int32_t HuntSeason(const GameData& data) {
  const auto* ranking = data.Find("RankingCategory", kHunt);
  const auto* season = ranking ? LastStarted(data, *ranking) : nullptr;
  // 0 stands for no season under way, so HuntOf also changes over when a season ends and no other
  // has begun.
  return season && !IsOver(data, *ranking, *season) ? season->Int("SeasonIdx") : 0;
}
HuntPoints& HuntOf(Account& account, const GameData& data) {
  HuntPoints& hunt = account.Progress.Hunt;
  if (const int32_t season = HuntSeason(data); hunt.Season != season) {
    // Must come before the reset. The old season's number is still in the hunt, so its total and
    // best are written to that season's record, where ResultsOf finds them later. After the reset
    // they would be gone.
    KeepRankingPoints(account, data);
    hunt = {.Season = season};
  }
  return hunt;
}

// The ranking's present season, if it has such a list.
static const GameData::Row* SeasonWith(const GameData& data, const GameData::Row* ranking, RankingEventType list) {
  // Events names the lists a ranking has. An unknown ranking gets an empty list, so the next line
  // returns null without touching it.
  const auto lists = ranking ? Util::StringParserNew::ToStringArray(ranking->Text("Events")) : Seq<Str>(empty);
  return lists.Contains(EnumName(list)) ? LastStarted(data, *ranking) : nullptr;
}

bool SetRankingPoints(Account& account, const GameData& data, std::string_view name, RankingEventType list, int32_t points) {
  const auto *ranking = data.Find("RankingCategory", name), *season = SeasonWith(data, ranking, list);
  if (!season) return false;
  const bool isBest = list == RankingEventType::HighScore;
  // The masters' and the hunt's points are set where they are counted. Set in the record alone,
  // they would be replaced the next time TakeOver runs.
  if (name == kMasters) {
    const auto* kind = data.Find("MasterAchievement", "RankPoint");
    if (!kind) return false;
    auto& known = FindOrAdd(account.Progress.MasterAchievements, kind->ClassId, &Models::MasterAchievementModel::ClassId);
    known.SeasonIdx = season->Int("SeasonIdx"), known.Count = points;
  } else if (name == kHunt) {
    // Goes through HuntOf, so that the points of an earlier season are put away before the new
    // ones are set.
    HuntPoints& hunt = HuntOf(account, data);
    (isBest ? hunt.Best : hunt.Total) = points;
  } else {
    // Sets the record of the current hero's class alone. Records of other classes stay and still
    // count in the family's sum.
    RankingPoints& known = RecordOf(account, ranking->ClassId, DayOf(*season), account.Player().ClassId);
    (isBest ? known.HighScore : list == RankingEventType::Daily ? known.Daily : known.Period) = points;
  }
  return true;
}

bool RewardRank(WebGameServer& server, Account& account, const GameData& data, std::string_view name, RankingEventType list) {
  const auto *ranking = data.Find("RankingCategory", name), *season = SeasonWith(data, ranking, list);
  const auto result =
      season ? ResultOf(account, data, *ranking, *season, list, PointsIn(account, data, *ranking, *season, list)) : std::nullopt;
  // Rewards the place held at this moment, also while the season still runs. Nothing is marked as
  // taken. False if there is no such list or the place brings nothing.
  if (result) SendReward(server, account, data, *season, Format("Place {0}", result->Info.Rank), result->Items);
  return result.has_value();
}

void AddRankingRules(WebGameServer& server, const GameData& data) {
  // The request types carry no list themselves; each pair is bound to its list here.
  AddList<GetMyPeriodRankData, GetPeriodRankDataList>(server, data, RankingEventType::Period);
  AddList<GetMyDailyRankData, GetDailyRankDataList>(server, data, RankingEventType::Daily);
  AddList<GetMyHighScoreRankData, GetHighScoreRankDataList>(server, data, RankingEventType::HighScore);

  Count<QueryUpdatePeriodRankingPoint>(server, data, RankingEventType::Period);
  Count<QueryUpdateDailyRankingPoint>(server, data, RankingEventType::Daily);
  Count<QueryUpdateHighScoreRankingPoint>(server, data, RankingEventType::HighScore);

  server.On<GetMyRankingRewardInfos>([&data](Account& account, const GetMyRankingRewardInfos&) {
    Models::Response::RankRewardInfoListResponse answer{Models::Response::RankRewardInfoListResponse::ErrorCode::Ok, empty};
    // An account without characters gets an empty list, as RanksOf starts from the current hero.
    if (!account.Characters.empty())
      for (const Result& result : ResultsOf(account, data)) answer.RankingRewardList.Add(result.Info);
    return answer;
  });
  // Rewards come by mail, once: of each list those that have waited longest.
  server.On<ReqRankReward>([&server, &data](Account& account, const ReqRankReward& request) {
    using Code = Models::Response::RankingRewardListResponse::ErrorCode;
    // Begins as NotFound. Results that are all taken turn it into Duplicate, and one that is paid
    // out into Ok, which a taken one further on doesn't undo.
    Models::Response::RankingRewardListResponse answer{Code::NotFound, empty};
    for (const Result& result : ResultsOf(account, data)) {
      // At most one result of each list is paid per request. With season 1 taken and 2 and 3
      // waiting, the first request brings season 2 and the next one season 3.
      if (result.Info.ContentsId != request.ContentsId || answer.RewardedList.contains(result.Info.Type)) continue;
      if (result.Info.IsRewarded) {
        if (answer.Error == Code::NotFound) answer.Error = Code::Duplicate;
        continue;
      }
      answer.Error = Code::Ok;
      answer.RewardedList.Set(result.Info.Type, result.Damage);
      // ResultsOf has gathered its results before the loop begins, so marking one here doesn't
      // change those still to come.
      MarkTaken(account, result);
      SendReward(server, account, data, *result.Season, Format("Place {0}", result.Info.Rank), result.Items);
    }
    return answer;
  });
}

}  // namespace LocalServices
