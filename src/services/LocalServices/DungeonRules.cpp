// Dungeons, as the stand-in keeps them: who may enter, how often a day, and what a clear brings.
#include <algorithm>

#include "rules/PureFormula/Availability.h"
#include "rules/ServiceCommon/Channel.h"
#include "rules/ServiceCommon/MailUtil.h"
#include "services/LocalServices/RankingRules.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models::Persistency;
using Row = GameData::Row;
namespace DungeonUtil = PureFormula::DungeonUtil;

namespace {

// Looking up a category adds an entry for it where the family has none, so even a mere check can
// add to DungeonFees. The caller gets the stored entry itself, and changes to it last.
DbFamilyDungeonFee& FeeOf(Account& account, int32_t categoryId) {
  return FindOrAdd(account.Progress.DungeonFees, categoryId, &DbFamilyDungeonFee::CategoryId);
}

// As the client reads it.
std::string_view EnterTypeOf(const Row& category) {
  const std::string_view type = category.Text("EnterType");
  return type.empty() ? "LimitTicket" : type;
}

// Whether a run counts as one of the category's, of which there are only so many: all do, or those that are to bring more.
bool TakesFee(const Row& category, bool isForMore) {
  const std::string_view type = EnterTypeOf(category);
  // The MaxFee test belongs to the second case alone. A limited category with a MaxFee of 0 is
  // thus not counted at all, while for additional rewards isForMore alone decides.
  return DungeonUtil::IsFeeAdditionalReward(type) ? isForMore : DungeonUtil::IsFeeEnterLimit(type) && category.Int("MaxFee") > 0;
}
// With a MaxFee of 3, a UsedFee of 2 leaves one run and 3 leaves none. A MaxFee of 0 leaves none
// either, though it means no limit to TakesFee, so ask TakesFee first where a limit is meant.
bool HasFee(Account& account, const Row& category) { return FeeOf(account, category.ClassId).UsedFee < category.Int("MaxFee"); }

// What a clear uses up, and whoever enters has to have.
Price KeyOf(const GameData& data, const Row& category) {
  // Without a ticket type, or with a CostItem that has no row, the price stays empty and the entry
  // is free. The check at the door and the payment at the end both use this, so they agree on the
  // cost.
  const Row* key = DungeonUtil::UseEntranceTicket(EnterTypeOf(category)) ? data.Find("FamilyItem", category.Text("CostItem")) : nullptr;
  return key ? Price{.FamilyItems = {{key->ClassId, 1}}} : Price();
}

// The hero's level, days and hours, as the dungeon's entrance names them, and the days of its kind. Its lock is the client's: a quest may
// lead past it.
Unmet FirstUnmet(Account& account, const GameData& data, int32_t dungeon, const Row& category) {
  // A value of exactly 1 lifts the category's days and all of the entrance's demands. The fee and
  // the ticket are tested by the caller and still apply.
  const int32_t* isAlwaysOpen = account.Family.Props.Find("DungeonConditionUnlock");
  if (isAlwaysOpen && *isAlwaysOpen == 1) return Unmet::None;
  if (!IsOpen(category)) return Unmet::Date;
  const Row* entrance = data.Find("DungeonEntranceInfo", dungeon);
  // A dungeon without an entrance row has no demands of its own. The call goes to the overload
  // that takes a row, not back into this function.
  return entrance ? FirstUnmet(account, data, *entrance) : Unmet::None;
}

// Keeps the fastest clear. Whether it is the first one.
bool Record(Account& account, const RegularlyDungeonEnd& clear) {
  const DungeonHistoryInfo run{.DungeonClass = clear.DungeonClassId,
                               .Achieve = static_cast<int8_t>(clear.RewardRank),
                               .DStartTime = clear.StartTime.Ticks(),
                               .DEndTime = DateTime::Now().Ticks(),
                               .PlayTime = static_cast<int32_t>(clear.PlayTime)};
  // A tie keeps the older run: 90 seconds do not replace 90. A faster run replaces the whole
  // entry, its rank and times included, even if its rank is lower.
  auto* best = Find(account.Progress.DungeonRecords, clear.DungeonClassId, &DungeonHistoryInfo::DungeonClass);
  if (!best) {
    account.Progress.DungeonRecords.Add(run);
  } else if (run.PlayTime < best->PlayTime) {
    *best = run;
  }
  // Tells whether there was an entry before this call, since best is not looked up again after the
  // new one is added.
  return !best;
}

// What the run's fee buys. The screen names each thing once, so it comes whatever the rank, and as often as the rank says if it does.
Goods ExtraOf(const GameData& data, const Row& category, const Row& rewards, int32_t rank) {
  // Money and both kinds of experience go in first, even with a count of 0, so that rows of the
  // category below can find and replace them.
  Goods extra;
  const std::string_view items = rewards.Text("AdditionalRewardItemCategory");
  if (items.empty()) return extra;
  for (const auto& [name, kind] : {std::pair("GameMoney", GoodsKind::GameMoney), {"Exp", GoodsKind::Exp}, {"JobExp", GoodsKind::JobExp}})
    extra.push_back({.Kind = kind,
                     .Count = int64_t{std::max(rewards.Int("Reward" + std::string(name)), 0)} *
                              category.Int("AdditionalRewardMul" + std::string(name))});
  for (const Row* row : data.OfCategory("DungeonRewardsCategory", items))
    for (const Good& good : TypedRewardOf(data, *row)) {
      // Two goods are the same thing if both kind and id agree; the count plays no part.
      const auto known =
          std::ranges::find_if(extra, [&](const Good& other) { return other.Kind == good.Kind && other.ClassId == good.ClassId; });
      // Say rank 1 names 2 of an item and rank 2 names 5. At rank 2 the first row adds 2 and the
      // second puts 5 in its place, not 7. At rank 3 neither row fits, and the 2 of the first row
      // stay.
      if (known == extra.end())
        extra.push_back(good);
      else if (row->Int("Rank") == rank)
        *known = good;
    }
  return extra;
}

// Names and sums the items for the reward screen: 2 and 3 of the same item become one entry of 5.
// Other kinds, counts of 0 or less and items without a row are left out.
Dict<Str, int32_t> ItemsIn(const GameData& data, const Goods& goods) {
  Dict<Str, int32_t> items{empty};
  for (const Good& good : goods)
    if (const Row* item = good.Kind == GoodsKind::Item && good.Count > 0 ? data.Find("Item", good.ClassId) : nullptr)
      items.Edit()[item->ClassName] += static_cast<int32_t>(good.Count);
  return items;
}

}  // namespace

// A run goes through three steps that share account.Progress. The start checks the family and
// notes the dungeon, host and extra reward; finish matches the dungeon and takes the payment; give
// reads the notes to choose the goods. The handlers copy the small helpers they capture, because
// they are called after this method has returned.
void WebGameServer::AddDungeonRules() {
  // Null if either the dungeon or its category has no row. Code that uses the result without a
  // test relies on check or finish having succeeded for the same id.
  const auto categoryOf = [this](int32_t dungeonId) {
    const Row* dungeon = options_.Data.Find("Dungeon", dungeonId);
    return dungeon ? options_.Data.Find("DungeonCategory", dungeon->Category) : nullptr;
  };
  // The answer type supplies the error codes, so the question at the entrance and the actual start
  // share one set of rules. Nothing is paid here.
  const auto check = [this, categoryOf]<class Answer>(Account& account, int32_t dungeonId, Answer answer) {
    using Code = typename Answer::ErrorCode;
    const Row* category = categoryOf(dungeonId);
    if (!category) return answer.Error = Code::Fail, answer;
    const Unmet unmet = FirstUnmet(account, options_.Data, dungeonId, *category);
    // The first case that fits is the reason the player sees, so demands come before the fee and
    // the fee before the ticket. Passing false means that a category with additional rewards does
    // not refuse a family that has used up its runs.
    answer.Error = unmet == Unmet::Level                                            ? Code::NotEnoughLevel
                   : unmet == Unmet::Date                                           ? Code::NotAvailDate
                   : unmet == Unmet::Time                                           ? Code::NotAvailTime
                   : unmet == Unmet::DayOfWeek                                      ? Code::NotAvailDayOfWeek
                   : unmet != Unmet::None                                           ? Code::NotSatisfyCondition
                   : TakesFee(*category, false) && !HasFee(account, *category)      ? Code::NotEnoughFee
                   : LackOf(account, KeyOf(options_.Data, *category)) != Lack::None ? Code::NotEnoughTicket
                                                                                    : Code::Ok;
    // Only one hero of the family may hunt in a season.
    if (answer.Error != Code::Ok || category->ClassName != "RankingDungeon") return answer;
    // A hunter of 0 means that none has been chosen yet; otherwise the id has to be that of the
    // hero now playing.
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
    // Having no characters is tested before Player() is used below. If several reasons apply, a
    // missing season is named first, then a hunter already chosen, then the missing character.
    if (season == 0 || account.Characters.empty() || hunt.Hunter)
      return SetRankDungeonCharacterResponse{season == 0 ? NotFoundSeasonData : hunt.Hunter ? Duplicate : NotFoundCharacter};
    hunt.Hunter = account.Player().Guid;
    return SetRankDungeonCharacterResponse{Ok};
  });
  // All dungeons run in the player's own process.
  On<DungeonCreateStart>([this, check, categoryOf](Account& account, const DungeonCreateStart& request) {
    // The whole check runs again here, as the question at the entrance leaves no mark that the
    // start could rely on.
    auto answer = check(account, request.DungeonId, DungeonCreateStart::Response());
    if (answer.Error != DungeonCreateStart::Response::ErrorCode::Ok) return answer;
    // The dungeon's row needs no test, since check fails without it. A zone that is not found
    // gives a channel code made from 0.
    const Row* zone = options_.Data.Find("Zone", options_.Data.Find("Dungeon", request.DungeonId)->Text("ZoneName"));
    answer.ChannelCode = ServiceCommon::ChannelCodeParser::ParseLocal(zone ? zone->ClassId : 0);
    // This is what finish compares with later. A new start takes the place of a run that was never
    // ended, and that run can then no longer be cleared.
    account.Progress.Dungeon = request.DungeonId;
    account.Progress.IsDungeonHost = request.IsHost;
    // Whoever has no run of that kind left goes for what all get: a quest may lead him there.
    const Row& category = *categoryOf(request.DungeonId);
    // The extra reward needs a category that offers it, a run left and this family's own choice
    // among those sent. The choice of another family in the party does not count. The result is
    // kept because the request that ends the run does not decide it again.
    account.Progress.IsDungeonForMore = DungeonUtil::IsFeeAdditionalReward(EnterTypeOf(category)) && HasFee(account, category) &&
                                        std::ranges::any_of(request.UserChoices, [&](const UserChoice& choice) {
                                          return choice.IsAdditionalReward && choice.FamilyName == account.Family.FamilyName;
                                        });
    return answer;
  });
  // Ends the run that was entered, once, and takes what it costs.
  const auto finish = [this, categoryOf]<class Answer>(Account& account, int32_t dungeonId, Answer& answer,
                                                       typename Answer::ResultCode noFee) {
    using Code = typename Answer::ResultCode;
    const Row* category = categoryOf(dungeonId);
    // A second report of the same clear finds 0 here instead of the dungeon's id and is refused,
    // so it neither pays nor rewards twice.
    if (!category || account.Progress.Dungeon != dungeonId) return answer.Result = Code::NotFoundDungeon, false;
    const bool takesFee = TakesFee(*category, account.Progress.IsDungeonForMore);
    // Tested before the payment, so that a family without a run left keeps its ticket. After this
    // refusal, or that of the ticket, the run stays open.
    if (takesFee && !HasFee(account, *category)) return answer.Result = noFee, false;
    const Paid paid = Pay(account, KeyOf(options_.Data, *category));
    if (!paid) return answer.Result = Code::NotEnoughEntranceTicket, false;
    answer.Result = Code::Success;
    // The notes on host and extra reward stay as they are, because give still reads them after
    // this.
    account.Progress.Dungeon = 0;
    // The bool adds 1 or 0, and the answer gets the new total: a UsedFee of 2 becomes 3 if the run
    // counts and stays 2 if not.
    answer.UsedFee = FeeOf(account, category->ClassId).UsedFee += takesFee;
    answer.UpdatedFamilyItems = paid.FamilyItems;
    return true;
  };
  // As much as operators want, for the family and for all.
  const auto share = [this](const Account& account, Goods& goods) {
    // Both rates are percentages, and one that is not set counts as 100. A count of 10 at 200 and
    // 150 becomes 10 * 200 * 150 / 10000 = 30. Dividing last keeps the precision, but the rest is
    // dropped: 1 at 50 and 100 becomes 0.
    const int32_t *own = account.Progress.Rates.Find(Rates::DungeonRewards), *all = state_.Rates.Find(Rates::DungeonRewardsOfAll);
    for (Good& good : goods) good.Count = good.Count * (own ? *own : 100) * (all ? *all : 100) / 10000;
  };
  // What the run's row in "DungeonRewards" names.
  const auto give = [this, categoryOf, share](Account& account, const auto& run, auto& answer) {
    using enum GoodsKind;
    const GameData& data = options_.Data;
    // The dungeon's row is used untested, so call this only after finish has returned true.
    // Without a reward row the goods stay empty, but the answer still gets the current balances.
    const Row* rewards = data.Find("DungeonRewards", data.Find("Dungeon", run.DungeonClassId)->Text("DungeonReward"));
    Goods goods, hosts;
    if (rewards) {
      goods = RewardsOf(data, *rewards);
      for (const Row* row : data.OfCategory("DungeonRewardsCategory", rewards->Text("RewardItemCategory")))
        if (row->Int("Rank") == run.RewardRank) goods += TypedRewardOf(data, *row);
      // The caller has to set FirstClear before it calls this.
      if (answer.FirstClear) goods += GoodsIn(data, *rewards, "FirstClearRewardItem", Item);
      if (account.Progress.IsDungeonForMore) goods += ExtraOf(data, *categoryOf(run.DungeonClassId), *rewards, run.RewardRank);
      if (account.Progress.IsDungeonHost) hosts = GoodsIn(data, *rewards, "HostItem", Item);
    }
    // The rates apply before the names are counted, so the screen shows what is really given. The
    // two lists must also be counted before the host's goods are joined to the rest below, or
    // those would show up twice.
    share(account, goods), share(account, hosts);
    answer.RewardItemNameCount = ItemsIn(data, goods);
    answer.HostItemNameCount = ItemsIn(data, hosts);
    const Given given = Give(account, MailOthers(account, goods += hosts, {Item, FamilyItem, GameMoney, Exp, JobExp},
                                                 ServiceCommon::Util::MailUtil::ETitle::Product));
    answer.CreatedItemList = given.CreatedItems;
    answer.UpdatedItemList = given.UpdatedItems;
    // Added one by one, because finish has already put the family items changed by the payment
    // into this list.
    for (const DbFamilyItem& item : given.FamilyItems) answer.UpdatedFamilyItems.Add(item);
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    answer.CurrentCharExp = account.Player().Exp;
    answer.CurrentJobExp = account.Player().JobExp;
    return given;
  };
  On<RegularlyDungeonEnd>([finish, give](Account& account, const RegularlyDungeonEnd& request) {
    RegularlyDungeonEnd::Response answer;
    if (!finish(account, request.DungeonClassId, answer, RegularlyDungeonEnd::Response::ResultCode::NotEnoughDungeonFee)) return answer;
    // Recorded after finish, so a refused clear leaves no time behind, and before give, which
    // reads FirstClear.
    answer.FirstClear = Record(account, request);
    const Given given = give(account, request, answer);
    answer.RewardGameMoney = given.GameMoney;
    answer.RewardCharExp = given.Exp;
    answer.RewardJobExp = given.JobExp;
    return answer;
  });
  On<RegularlyDungeonFail>([](Account& account, const RegularlyDungeonFail&) {
    // Giving up takes neither ticket nor fee, as those are taken in finish. It ends whatever run
    // is open, without looking at the dungeon in the request.
    account.Progress.Dungeon = 0;
    return RegularlyDungeonFail::Response{true};
  });

  On<RankingDungeonStart>([this](Account&, const RankingDungeonStart&) {
    return RankingDungeonStart::Response{.Success = true, .SeasonIndex = HuntSeason(options_.Data)};
  });
  On<RankingDungeonEnd>([this, finish, give](Account& account, const RankingDungeonEnd& request) {
    RankingDungeonEnd::Response answer;
    if (!finish(account, request.DungeonClassId, answer, RankingDungeonEnd::Response::ResultCode::NotEnoughEntranceTicket)) return answer;
    HuntPoints& hunt = HuntOf(account, options_.Data);
    // Read before the points are added below, as a total of 0 is what marks the first clear.
    answer.FirstClear = hunt.Total == 0;
    give(account, request, answer);
    answer.RankingPoint = request.BossPoint;
    answer.TotalPoint = hunt.Total += request.BossPoint;
    // The best stays if the new score is lower: with 400 before and 350 now, both the store and
    // the answer hold 400.
    answer.HighScorePoint = hunt.Best = std::max(hunt.Best, request.BossPoint);
    if (answer.FirstClear)
      for (const auto list : {Models::RankingEventType::Period, Models::RankingEventType::HighScore})
        RewardFirst(*this, account, options_.Data, "RankingDungeon", list);
    return answer;
  });
  On<GetRaidBossPoint>(
      [this](Account& account, const GetRaidBossPoint&) { return static_cast<uint64_t>(HuntOf(account, options_.Data).Total); });
  On<GetHighScorePoint>([this](Account& account, const GetHighScorePoint&) { return HuntOf(account, options_.Data).Best; });

  On<GetDungeonFee>([](Account& account, const GetDungeonFee&) { return account.Progress.DungeonFees; });
  On<DungeonFeeReset>([this](Account& account, const DungeonFeeReset& request) {
    using enum DungeonFeeReset::Response::ResultCode;
    DungeonFeeReset::Response answer;
    const Row* category = options_.Data.Find("DungeonCategory", int32_t{request.Type});
    // Without a category the price is 0, but the first case below then refuses before it matters.
    const Price price{.TP = category ? category->Int("CostTP") : 0};
    // The order decides the reason given. With 2 resets allowed, a family that has made 2 is
    // refused before its TP is looked at. Nothing is taken until all four cases have passed.
    answer.Result = !category                                                                     ? NotFoundDungeonType
                    : FeeOf(account, category->ClassId).ResetCount >= category->Int("ResetCount") ? OverResetCount
                    : LackOf(account, price) != Lack::None                                        ? NotEnoughTp
                    : FeeOf(account, category->ClassId).UsedFee < 1                               ? Unknown  // nobody has used any
                                                                                                  : Ok;
    if (answer.Result != Ok) return answer;
    Pay(account, price);
    DbFamilyDungeonFee& fee = FeeOf(account, category->ClassId);
    // The family gets its full MaxFee back, while the count of resets goes up and brings the limit
    // above nearer.
    fee.UsedFee = 0;
    ++fee.ResetCount;
    answer.CurrentCash = CashOf(account);
    return answer;
  });
  On<GetDungeonTopRecord>([](Account& account, const GetDungeonTopRecord&) { return account.Progress.DungeonRecords; });
}

}  // namespace LocalServices
