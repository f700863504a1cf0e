// Dungeons, as the stand-in keeps them: who may enter, how often a day, and what a clear brings.
#include <algorithm>

#include "foundation/Util/StringParserNew.h"
#include "rules/ServiceCommon/Channel.h"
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

void SetRewards(const GameData& data, const GameData::Row& rewards, int32_t rank, bool isHost, RegularlyDungeonEnd::Response& answer) {
  answer.RewardItemNameCount = answer.HostItemNameCount = empty;
  for (const auto* row : data.OfCategory("DungeonRewardsCategory", rewards.Text("RewardItemCategory")))
    if (row->Text("RewardType") == "Item" && row->Int("Rank") == rank)
      for (const Str& name : Util::StringParserNew::ToStringArray(row->Text("RewardClassName")))
        Add(answer.RewardItemNameCount, name, row->Int("RewardCount"));
  if (answer.FirstClear) Add(answer.RewardItemNameCount, rewards.Text("FirstClearRewardItem"));
  if (isHost) Add(answer.HostItemNameCount, rewards.Text("HostItem"));
  answer.RewardGameMoney = rewards.Int("RewardGameMoney");
  answer.RewardCharExp = rewards.Int("RewardExp");
  answer.RewardJobExp = rewards.Int("RewardJobExp");
}

}  // namespace

void WebGameServer::AddDungeonRules() {
  const auto categoryOf = [this](int32_t dungeonId) {
    const auto* dungeon = options_.Data.Find("Dungeon", dungeonId);
    return dungeon ? options_.Data.Find("DungeonCategory", dungeon->Category) : nullptr;
  };
  const auto check = [categoryOf]<class Answer>(Account& account, int32_t dungeonId, Answer answer) {
    using Code = typename Answer::ErrorCode;
    const auto* category = categoryOf(dungeonId);
    answer.Error = !category ? Code::Fail : IsOpen(account, *category) ? Code::Ok : Code::NotEnoughFee;
    return answer;
  };
  On<DungeonEntranceCheck>([check](Account& account, const DungeonEntranceCheck& request) {
    return check(account, request.DungeonId, DungeonEntranceCheck::Response());
  });
  // They all run in the player's own process.
  On<DungeonCreateStart>([this, check](Account& account, const DungeonCreateStart& request) {
    auto answer = check(account, request.DungeonId, DungeonCreateStart::Response());
    if (answer.Error != DungeonCreateStart::Response::ErrorCode::Ok) return answer;
    const auto* zone = options_.Data.Find("Zone", options_.Data.Find("Dungeon", request.DungeonId)->Text("ZoneName"));
    answer.ChannelCode = ServiceCommon::ChannelCodeParser::ParseLocal(zone ? zone->ClassId : 0);
    account.Progress.Dungeon = request.DungeonId;
    account.Progress.IsDungeonHost = request.IsHost;
    return answer;
  });
  // Only what was entered, and once.
  On<RegularlyDungeonEnd>([this, categoryOf](Account& account, const RegularlyDungeonEnd& request) {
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
    const auto* dungeon = options_.Data.Find("Dungeon", request.DungeonClassId);
    if (const auto* rewards = options_.Data.Find("DungeonRewards", dungeon->Text("DungeonReward")))
      SetRewards(options_.Data, *rewards, request.RewardRank, account.Progress.IsDungeonHost, answer);
    answer.CreatedItemList = answer.UpdatedItemList = empty;
    for (const auto* items : {&answer.RewardItemNameCount, &answer.HostItemNameCount})
      for (const auto& [name, count] : *items)
        if (const auto* item = options_.Data.Find("Item", name))
          Gain(account, item->ClassId, count, answer.CreatedItemList, answer.UpdatedItemList);
    answer.CurrentGameMoney = account.Family.CurrentGameMoney += answer.RewardGameMoney;
    answer.CurrentCharExp = GainExp(account, options_.Data, answer.RewardCharExp);
    answer.CurrentJobExp = GainJobExp(account, answer.RewardJobExp);
    return answer;
  });
  On<RegularlyDungeonFail>([](Account& account, const RegularlyDungeonFail&) {
    account.Progress.Dungeon = 0;
    return RegularlyDungeonFail::Response{true};
  });

  On<GetDungeonFee>([](Account& account, const GetDungeonFee&) { return account.Progress.DungeonFees; });
  On<DungeonFeeReset>([this](Account& account, const DungeonFeeReset& request) {
    using enum DungeonFeeReset::Response::ResultCode;
    DungeonFeeReset::Response answer;
    const auto* category = options_.Data.Find("DungeonCategory", int32_t{request.Type});
    answer.Result = !category                                                                     ? NotFoundDungeonType
                    : FeeOf(account, category->ClassId).ResetCount >= category->Int("ResetCount") ? OverResetCount
                    : PayCash(account)                                                            ? Ok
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
