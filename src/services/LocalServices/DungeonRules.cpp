// Dungeons, as the stand-in keeps them: who may enter, how often a day, and what a clear brings.
#include <algorithm>

#include "foundation/Util/StringParserNew.h"
#include "rules/ServiceCommon/Channel.h"
#include "services/LocalServices/RankingRules.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;

namespace {

DbFamilyDungeonFee& FeeOf(Account& account, int32_t categoryId) {
  return FindOrAdd(account.Progress.DungeonFees, categoryId, &DbFamilyDungeonFee::CategoryId);
}

// A category without a limit is always open.
bool IsOpen(Account& account, const GameData::Row& category) {
  const int32_t most = category.Int("MaxFee");
  return most == 0 || FeeOf(account, category.ClassId).UsedFee < most;
}

void Add(Dict<Str, int32_t>& items, std::string_view name, int32_t count) { items.Edit()[name] += count; }
void Add(Dict<Str, int32_t>& items, std::string_view list) {
  for (const auto& [name, count] : Util::StringParserNew::ToStringIntDictionary(list)) Add(items, name, count);
}

// Keeps the fastest clear. Whether it is the first one.
bool Record(Account& account, const RegularlyDungeonEnd& clear) {
  const DungeonHistoryInfo run{.DungeonClass = clear.DungeonClassId,
                               .Achieve = static_cast<int8_t>(clear.RewardRank),
                               .DStartTime = clear.StartTime.Ticks(),
                               .DEndTime = DateTime::Now().Ticks(),
                               .PlayTime = static_cast<int32_t>(clear.PlayTime)};
  auto* best = Find(account.Progress.DungeonRecords, clear.DungeonClassId, &DungeonHistoryInfo::DungeonClass);
  if (!best) {
    account.Progress.DungeonRecords.Add(run);
  } else if (run.PlayTime < best->PlayTime) {
    *best = run;
  }
  return !best;
}

template <class Answer>
void SetItems(const GameData& data, const GameData::Row& rewards, int32_t rank, bool isHost, Answer& answer) {
  answer.RewardItemNameCount = answer.HostItemNameCount = empty;
  for (const auto* row : data.OfCategory("DungeonRewardsCategory", rewards.Text("RewardItemCategory")))
    if (row->Text("RewardType") == "Item" && row->Int("Rank") == rank)
      for (const Str& name : Util::StringParserNew::ToStringArray(row->Text("RewardClassName")))
        Add(answer.RewardItemNameCount, name, row->Int("RewardCount"));
  if (answer.FirstClear) Add(answer.RewardItemNameCount, rewards.Text("FirstClearRewardItem"));
  if (isHost) Add(answer.HostItemNameCount, rewards.Text("HostItem"));
}

}  // namespace

void WebGameServer::AddDungeonRules() {
  const auto categoryOf = [this](int32_t dungeonId) {
    const auto* dungeon = options_.Data.Find("Dungeon", dungeonId);
    return dungeon ? options_.Data.Find("DungeonCategory", dungeon->Category) : nullptr;
  };
  const auto check = [this, categoryOf]<class Answer>(Account& account, int32_t dungeonId, Answer answer) {
    using Code = typename Answer::ErrorCode;
    const auto* category = categoryOf(dungeonId);
    answer.Error = !category ? Code::Fail : IsOpen(account, *category) ? Code::Ok : Code::NotEnoughFee;
    // Only one hero of the family may hunt in a season.
    if (answer.Error != Code::Ok || category->ClassName != "RankingDungeon") return answer;
    const uint64_t hunter = HuntOf(account, options_.Data).Hunter;
    answer.Error = !hunter ? Code::NotYetCharacter : hunter != account.Player().Guid ? Code::NotMatchCharacter : Code::Ok;
    return answer;
  };
  On<DungeonEntranceCheck>([check](Account& account, const DungeonEntranceCheck& request) {
    return check(account, request.DungeonId, DungeonEntranceCheck::Response());
  });
  On<SetRankDungeonCharacter>([this](Account& account, const SetRankDungeonCharacter&) {
    using enum SetRankDungeonCharacterResponse::ResultCode;
    const int32_t season = HuntSeason(options_.Data);
    HuntPoints& hunt = HuntOf(account, options_.Data);
    if (season == 0 || account.Characters.empty() || hunt.Hunter)
      return SetRankDungeonCharacterResponse{season == 0 ? NotFoundSeasonData : hunt.Hunter ? Duplicate : NotFoundCharacter};
    hunt.Hunter = account.Player().Guid;
    return SetRankDungeonCharacterResponse{Ok};
  });
  // All dungeons run in the player's own process.
  On<DungeonCreateStart>([this, check](Account& account, const DungeonCreateStart& request) {
    auto answer = check(account, request.DungeonId, DungeonCreateStart::Response());
    if (answer.Error != DungeonCreateStart::Response::ErrorCode::Ok) return answer;
    const auto* zone = options_.Data.Find("Zone", options_.Data.Find("Dungeon", request.DungeonId)->Text("ZoneName"));
    answer.ChannelCode = ServiceCommon::ChannelCodeParser::ParseLocal(zone ? zone->ClassId : 0);
    account.Progress.Dungeon = request.DungeonId;
    account.Progress.IsDungeonHost = request.IsHost;
    return answer;
  });
  // As much as operators want, for the family and for all.
  const auto share = [this](const Account& account, int32_t amount) {
    const int32_t *own = account.Progress.Rates.Find(Rates::DungeonRewards), *all = state_.Rates.Find(Rates::DungeonRewardsOfAll);
    return static_cast<int32_t>(std::min<int64_t>(int64_t{amount} * (own ? *own : 100) * (all ? *all : 100) / 10000, INT32_MAX));
  };
  // The items of the run's row in "DungeonRewards", which it returns.
  const auto give = [this, share](Account& account, const auto& run, auto& answer) {
    const auto* dungeon = options_.Data.Find("Dungeon", run.DungeonClassId);
    const auto* rewards = options_.Data.Find("DungeonRewards", dungeon->Text("DungeonReward"));
    if (rewards) SetItems(options_.Data, *rewards, run.RewardRank, account.Progress.IsDungeonHost, answer);
    answer.CreatedItemList = answer.UpdatedItemList = empty;
    for (auto* items : {&answer.RewardItemNameCount, &answer.HostItemNameCount})
      for (const auto& [name, whole] : Dict<Str, int32_t>(*items))
        if (const int32_t count = share(account, whole); count < 1)
          items->Remove(name);
        else if (items->Set(name, count); const auto* item = options_.Data.Find("Item", name))
          Gain(account, item->ClassId, count, answer.CreatedItemList, answer.UpdatedItemList);
    return rewards;
  };
  // Only for dungeons that were entered, and once.
  On<RegularlyDungeonEnd>([this, categoryOf, give, share](Account& account, const RegularlyDungeonEnd& request) {
    using enum RegularlyDungeonEnd::Response::ResultCode;
    RegularlyDungeonEnd::Response answer;
    const auto* category = categoryOf(request.DungeonClassId);
    answer.Result = !category || account.Progress.Dungeon != request.DungeonClassId ? NotFoundDungeon
                    : IsOpen(account, *category)                                    ? Success
                                                                                    : NotEnoughDungeonFee;
    if (answer.Result != Success) return answer;
    account.Progress.Dungeon = 0;
    answer.UsedFee = ++FeeOf(account, category->ClassId).UsedFee;

    answer.FirstClear = Record(account, request);
    if (const auto* rewards = give(account, request, answer)) {
      answer.RewardGameMoney = share(account, rewards->Int("RewardGameMoney"));
      answer.RewardCharExp = share(account, rewards->Int("RewardExp"));
      answer.RewardJobExp = share(account, rewards->Int("RewardJobExp"));
    }
    for (const auto* items : {&answer.RewardItemNameCount, &answer.HostItemNameCount})
      for (const auto& [name, count] : *items)
        if (const auto* item = request.NeedLearnCraft ? options_.Data.Find("Item", name) : nullptr)
          LearnFrom(account, options_.Data, item->ClassId);
    answer.CurrentGameMoney = account.Family.CurrentGameMoney += answer.RewardGameMoney;
    answer.CurrentCharExp = GainExp(account, options_.Data, answer.RewardCharExp);
    answer.CurrentJobExp = GainJobExp(account, options_.Data, answer.RewardJobExp);
    return answer;
  });
  On<RegularlyDungeonFail>([](Account& account, const RegularlyDungeonFail&) {
    account.Progress.Dungeon = 0;
    return RegularlyDungeonFail::Response{true};
  });

  On<RankingDungeonStart>([this](Account&, const RankingDungeonStart&) {
    return RankingDungeonStart::Response{.Success = true, .SeasonIndex = HuntSeason(options_.Data)};
  });
  On<RankingDungeonEnd>([this, categoryOf, give](Account& account, const RankingDungeonEnd& request) {
    using enum RankingDungeonEnd::Response::ResultCode;
    RankingDungeonEnd::Response answer;
    const auto* category = categoryOf(request.DungeonClassId);
    answer.Result = !category || account.Progress.Dungeon != request.DungeonClassId ? NotFoundDungeon
                    : IsOpen(account, *category)                                    ? Success
                                                                                    : NotEnoughEntranceTicket;
    if (answer.Result != Success) return answer;
    account.Progress.Dungeon = 0;
    answer.UsedFee = ++FeeOf(account, category->ClassId).UsedFee;
    HuntPoints& hunt = HuntOf(account, options_.Data);
    answer.FirstClear = hunt.Total == 0;
    give(account, request, answer);
    answer.RankingPoint = request.BossPoint;
    answer.TotalPoint = hunt.Total += request.BossPoint;
    answer.HighScorePoint = hunt.Best = std::max(hunt.Best, request.BossPoint);
    if (answer.FirstClear)
      for (const auto list : {Models::RankingEventType::Period, Models::RankingEventType::HighScore})
        RewardFirst(*this, account, options_.Data, "RankingDungeon", list);
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    answer.CurrentCharExp = GainExp(account, options_.Data, 0);
    answer.CurrentJobExp = GainJobExp(account, options_.Data, 0);
    return answer;
  });
  On<GetRaidBossPoint>(
      [this](Account& account, const GetRaidBossPoint&) { return static_cast<uint64_t>(HuntOf(account, options_.Data).Total); });
  On<GetHighScorePoint>([this](Account& account, const GetHighScorePoint&) { return HuntOf(account, options_.Data).Best; });

  On<GetDungeonFee>([](Account& account, const GetDungeonFee&) { return account.Progress.DungeonFees; });
  On<DungeonFeeReset>([this](Account& account, const DungeonFeeReset& request) {
    using enum DungeonFeeReset::Response::ResultCode;
    DungeonFeeReset::Response answer;
    const auto* category = options_.Data.Find("DungeonCategory", int32_t{request.Type});
    answer.Result = !category                                                                     ? NotFoundDungeonType
                    : FeeOf(account, category->ClassId).ResetCount >= category->Int("ResetCount") ? OverResetCount
                    : PayCash(account, category->Int("CostTP"))                                   ? Ok
                                                                                                  : NotEnoughTp;
    if (answer.Result != Ok) return answer;
    DbFamilyDungeonFee& fee = FeeOf(account, category->ClassId);
    fee.UsedFee = 0;
    ++fee.ResetCount;
    answer.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(*account.Family.CurrentCash);
    return answer;
  });
  On<GetDungeonTopRecord>([](Account& account, const GetDungeonTopRecord&) { return account.Progress.DungeonRecords; });
}

}  // namespace LocalServices
