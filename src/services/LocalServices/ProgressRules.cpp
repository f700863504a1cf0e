// The zone's counts, as the stand-in keeps them: achievements, daily quests and the fog on the maps.
#include <algorithm>

#include "foundation/Util/StringParserNew.h"
#include "rules/ServiceCommon/MailUtil.h"
#include "services/LocalServices/RankingRules.h"
#include "services/LocalServices/Rules.h"

namespace LocalServices {

using namespace WebGameService::Contracts;
using namespace WebGameService::Contracts::Models;
using namespace WebGameService::Contracts::Models::Persistency;
namespace ETitle = ServiceCommon::Util::MailUtil::ETitle;

namespace {

// Daily quests about what no zone sees.
constexpr const char* kOwnQuests[] = {"SpendSilver", "BarrackTask", "BarrackCookTask", "BarrackProduct"};

// The rewards of a mastery in a season, one after the other.
std::vector<const GameData::Row*> StepsOf(const GameData& data, int32_t masterAchievement, int32_t seasonIdx) {
  const auto* row = data.Find("MasterAchievement", masterAchievement);
  for (const auto* season : data.OfCategory("Ranking", "MasterAchievementPoint")) {
    if (!row || season->Int("SeasonIdx") != seasonIdx) continue;
    for (const auto* each : data.OfCategory("MasterAchievementSeason", season->Text("MasterAchievementSeasonCategory"))) {
      if (each->Text("MasterAchievementName") != row->ClassName) continue;
      const std::string_view category = each->Text("RewardCategory");
      auto steps = data.OfCategory("MasterAchievementReward", category.empty() ? std::string_view(row->ClassName) : category);
      std::ranges::stable_sort(steps, {}, [](const GameData::Row* step) { return step->Int("Index"); });
      return steps;
    }
  }
  return {};
}

// Whether the zone tells what has come to it, and not the most that there was. With some sources the row doesn't decide.
bool IsSum(const GameData::Row& achievement) {
  const std::string_view source = achievement.Text("SourceType"), value = achievement.Text("SourceValue");
  for (const char* each : {"KillCountOfNpc", "ClearOfDungeon", "GetItem", "CraftItem"})
    if (source == each) return true;
  const bool isProperty =
      source == "JobProperty" || (source == "CharProperty" && value != "AbilityLevel" && value != "AbilityMaxLevel" && value != "JobCount");
  return !isProperty && achievement.Text("CheckType") == "Sum";
}

// Up to the day's maximum.
int32_t CountQuest(Account& account, const GameData& data, int32_t id, int64_t count) {
  const auto* row = data.Find("DailyQuest", id);
  DailyQuestModel& known = FindOrAdd(account.Family.DailyQuestList, id, &DailyQuestModel::DailyQuestClassId);
  return known.Count = static_cast<int32_t>(Grow(known.Count, count, row && row->Int("MaxCount") ? row->Int("MaxCount") : INT32_MAX));
}

}  // namespace

void CountDaily(Account& account, const GameData& data, std::string_view quest, int64_t count) {
  if (const auto* row = data.Find("DailyQuest", quest); row && row->Int("MaxCount") > 0) CountQuest(account, data, row->ClassId, count);
}
void CountSpending(Account& account, const GameData& data) {
  if (const int64_t spent = std::exchange(account.Progress.Spent, 0)) CountDaily(account, data, "SpendSilver", spent);
}
void CountAchievements(Account& account, const GameData& data, std::string_view sourceType, int64_t count) {
  for (const auto* row : data.All("Achievement"))
    if (row->Text("SourceType") == sourceType) CountAchievement(account, row->ClassId, count);
}
void CountAchievement(Account& account, int32_t id, int64_t count) {
  AchievementModel& known = FindOrAdd(account.Family.Achievements, id, &AchievementModel::ClassId);
  known.Value = static_cast<int32_t>(Grow(known.Value, count, INT32_MAX));
}

void WebGameServer::BeginDay(Account& account) {
  // Dungeon fees go by the day of UTC, all else by the player's.
  const DateTime now = DateTime::UtcNow(), last = account.Progress.Day;
  const bool isNewFee = last.Date() != now.Date(), isNewDay = last.ToLocalTime().Date() != now.ToLocalTime().Date();
  if (isNewFee || isNewDay) account.Progress.Day = now;
  if (isNewFee) account.Progress.DungeonFees = empty;
  if (!isNewDay) return;
  account.Progress.Purchases = empty;
  account.Progress.SpentOnMarket = 0;
  account.Family.DailyQuestList = empty;
  account.Membership.HasAttended = false;
  account.Membership.Asset.TodayDonationMoneyAmount = 0;
}

void WebGameServer::AddProgressRules() {
  AddRankingRules(*this, options_.Data);
  On<QueryUpdateAchievementCount>([this](Account& account, const QueryUpdateAchievementCount& command) {
    auto answer = Granted<QueryUpdateAchievementCount::Response>();
    answer.Result = QueryUpdateAchievementCount::Response::ErrorCode::None;
    answer.SuccessList = command.UpdateList;
    for (const auto& [id, count] : command.UpdateList) {
      const auto* row = options_.Data.Find("Achievement", id);
      const int32_t known = FindOrAdd(account.Family.Achievements, id, &AchievementModel::ClassId).Value;
      CountAchievement(account, id, row && IsSum(*row) ? count : std::max(count - known, 0));
    }
    return answer;
  });
  // The next step of each, or all that are due.
  On<AchievementReward>([this](Account& account, const AchievementReward& request) {
    AchievementReward::Response answer;
    answer.UpdateAchievements = empty;
    FamilyLoadInfo& family = account.Family;
    Goods goods;
    for (const int32_t id : request.Achievements) {
      const auto* row = options_.Data.Find("Achievement", id);
      AchievementModel* known = row ? Find(family.Achievements, id, &AchievementModel::ClassId) : nullptr;
      if (!known) continue;
      bool isGiven = false;
      for (const auto* step : options_.Data.OfCategory("AchievementReward", row->ClassName)) {
        const int32_t level = step->Int("Level");
        if (level <= known->RewardLevel) continue;
        known->CurrentLevel = level;  // the last one stays once it is rewarded
        if (known->Value < step->Int("Value") || (isGiven && !request.All)) break;
        goods += RewardsOf(options_.Data, *step);
        known->RewardLevel = level;
        isGiven = true;
      }
      if (isGiven) answer.UpdateAchievements.Set(id, *known);
    }
    using enum GoodsKind;
    const Given given = Give(account, MailOthers(account, goods, {FamilyPoint, BonusTP, FamilyItem, CharacterTitle, Unlock}, ETitle::Task));
    if ((answer.RewardFamilyExp = given.FamilyPoint)) answer.CurrentFamilyExp = family.Exp;
    if ((answer.RewardBonusTp = given.BonusTP)) answer.CurrentCash = CashOf(account);
    answer.RewardFamilyItems = given.FamilyItems;
    answer.RewardCharacterTitles = given.Titles;
    answer.AddUnlocks = given.Unlocks;
    return answer;
  });

  On<SetCharacterTitle>([](Account& account, const SetCharacterTitle& request) {
    using enum SetCharacterTitle::Response::ErrorCode;
    const int32_t title = request.CharTitleId;
    if (title && !account.Progress.Titles.Contains(title)) return SetCharacterTitle::Response{NotFoundCharacterTitle};
    account.Player().CharTitleId = title;
    return SetCharacterTitle::Response{Ok, title};
  });

  On<MasterAchievementGetListRequest>([this](Account& account, const MasterAchievementGetListRequest& request) {
    MasterAchievementGetListRequest::Response answer{empty};
    for (MasterAchievementModel& known : account.Progress.MasterAchievements.Edit()) {
      if (known.SeasonIdx != request.SeasonIdx) continue;
      // There may be more steps than when the last one was taken.
      const auto steps = StepsOf(options_.Data, known.ClassId, known.SeasonIdx);
      known.IsComplete = !steps.empty() && known.LastRewardedIdx >= steps.back()->Int("Index");
      answer.Models.Add(known);
    }
    return answer;
  });
  On<QueryUpdateMasterAchievement>([this](Account& account, const QueryUpdateMasterAchievement& command) {
    auto answer = Granted<QueryUpdateMasterAchievement::Response>();
    answer.SuccessList = command.UpdateList;
    KeepRankingPoints(account, options_.Data);
    for (const auto& [id, count] : command.UpdateList) {
      MasterAchievementModel& known = FindOrAdd(account.Progress.MasterAchievements, id, &MasterAchievementModel::ClassId);
      if (known.SeasonIdx != command.SeasonIdx) known = {.SeasonIdx = command.SeasonIdx, .ClassId = id};
      const auto* row = options_.Data.Find("MasterAchievement", id);
      if (std::exchange(known.Count, count) == 0 && count > 0 && row && row->ClassName == "RankPoint")
        RewardFirst(*this, account, options_.Data, "MasterAchievementPoint", RankingEventType::Period);
    }
    return answer;
  });

  // The next step, if it is reached.
  On<MasterAchievementRewardRequest>([this](Account& account, const MasterAchievementRewardRequest& request) {
    MasterAchievementRewardRequest::Response answer{.Result = MasterAchievementRewardRequest::Response::ErrorCode::Fail};
    MasterAchievementModel* known = Find(account.Progress.MasterAchievements, request.ClassId, &MasterAchievementModel::ClassId);
    Goods goods;
    const auto steps = StepsOf(options_.Data, request.ClassId, request.SeasonIdx);
    for (const auto* step : steps) {
      if (!known || known->SeasonIdx != request.SeasonIdx) break;
      if (step->Int("Index") != known->LastRewardedIdx + 1 || known->Count < step->Int("Count")) continue;
      answer.Result = MasterAchievementRewardRequest::Response::ErrorCode::Success;
      answer.LastRewardedIdx = ++known->LastRewardedIdx;
      answer.IsComplete = known->IsComplete = step == steps.back();
      answer.RankPoint = step->Int("RewardRankPoint");
      goods = RewardsOf(options_.Data, *step);
      break;
    }
    using enum GoodsKind;
    const Given given = Give(account, MailOthers(account, goods, {Item, FamilyItem, GameMoney, BonusTP}, ETitle::Task));
    answer.CreatedItem = given.CreatedItems;
    answer.UpdatedItems = given.UpdatedCounts();
    answer.UpdateFamilyItems = given.FamilyItems;
    if ((answer.RewardBonusTp = given.BonusTP)) answer.CurrentCash = CashOf(account);
    answer.CurrentGameMoney = account.Family.CurrentGameMoney;
    return answer;
  });

  // In the first answer of a day the zone hears that another one has begun.
  On<QueryUpdateDailyQuest>([this](Account& account, const QueryUpdateDailyQuest& command) {
    auto answer = Granted<QueryUpdateDailyQuest::Response>();
    const auto find = [&](int32_t id) { return Find(account.Family.DailyQuestList, id, &DailyQuestModel::DailyQuestClassId); };
    for (const auto& [id, count] : command.UpdateList) {
      const bool isFirst = !find(id);
      (isFirst ? answer.SuccessRefreshList : answer.SuccessList).Set(id, CountQuest(account, options_.Data, id, count));
    }
    // It also hears how far those are that it doesn't count.
    for (const char* name : kOwnQuests) {
      const auto* row = options_.Data.Find("DailyQuest", name);
      const auto* known = row ? find(row->ClassId) : nullptr;
      if (known && known->Rewards.empty()) answer.SuccessRefreshList.Set(row->ClassId, known->Count);
    }
    return answer;
  });

  // Once for each quest of the day, and at each step of all that were rewarded.
  const auto give = [this](Account& account, const GameData::Row& reward, int32_t questId, auto answer) {
    DailyQuestModel& quest = FindOrAdd(account.Family.DailyQuestList, questId, &DailyQuestModel::DailyQuestClassId);
    if (quest.Rewards.IsNull()) quest.Rewards = empty;
    using Code = typename decltype(answer)::ErrorCode;
    answer.Result = quest.Rewards.Contains(reward.ClassId) ? Code::DuplicationReward : Code::Success;
    if (answer.Result != Code::Success) return answer;
    using enum GoodsKind;
    const Given given = Give(account, MailOthers(account, RewardsOf(options_.Data, reward), {Item, FamilyItem}, ETitle::Task));
    answer.CreatedItems = given.CreatedItems;
    answer.UpdatedItems = given.UpdatedCounts();
    answer.UpdateFamilyItems = given.FamilyItems;
    quest.Rewards.Add(reward.ClassId);
    answer.RewardList = quest.Rewards;
    return answer;
  };
  On<DailyQuestRewardRequest>([this, give](Account& account, const DailyQuestRewardRequest& request) {
    const auto *quest = options_.Data.Find("DailyQuest", request.DailyQuestId), *total = options_.Data.Find("DailyQuest", "TotalCount");
    const auto rewards = options_.Data.OfCategory("DailyQuestReward", quest ? quest->ClassName : "");
    const auto* known = Find(account.Family.DailyQuestList, request.DailyQuestId, &DailyQuestModel::DailyQuestClassId);
    using Code = DailyQuestRewardRequest::Response::ErrorCode;
    DailyQuestRewardRequest::Response answer;
    if (rewards.empty() || quest == total) return answer.Result = Code::NotExistDailyQuest, answer;
    if (!known || known->Count < quest->Int("MaxCount")) return answer.Result = Code::NotEnoughClearCount, answer;
    answer = give(account, *rewards[0], request.DailyQuestId, answer);
    if (total && answer.Result == Code::Success)
      ++FindOrAdd(account.Family.DailyQuestList, total->ClassId, &DailyQuestModel::DailyQuestClassId).Count;
    return answer;
  });
  On<DailyQuestTotalRewardRequest>([this, give](Account& account, const DailyQuestTotalRewardRequest& request) {
    const auto *total = options_.Data.Find("DailyQuest", "TotalCount"),
               *reward = options_.Data.Find("DailyQuestReward", request.TargetClassId);
    using Code = DailyQuestTotalRewardRequest::Response::ErrorCode;
    DailyQuestTotalRewardRequest::Response answer;
    if (!total || !reward || reward->Category != total->ClassName) return answer.Result = Code::NotExistDailyQuest, answer;
    const auto* known = Find(account.Family.DailyQuestList, total->ClassId, &DailyQuestModel::DailyQuestClassId);
    if (!known || known->Count < Util::StringParserNew::ToIntInt(reward->Text("ClearCount"), 1).second)
      return answer.Result = Code::NotEnoughClearCount, answer;
    return give(account, *reward, total->ClassId, answer);
  });

  On<GetFamilyMapFog>([](Account& account, const GetFamilyMapFog& request) {
    const auto* known = account.Progress.MapFog.Find(request.ZoneId);
    return known ? *known : GetFamilyMapFog::Response();
  });
  On<QueryUpdateMapfog>([](Account& account, const QueryUpdateMapfog& command) {
    auto answer = Granted<QueryUpdateMapfog::Response>();
    answer.ZoneId = command.ZoneId;
    answer.UpdatedData = command.UpdateData;
    auto& known = account.Progress.MapFog.Edit()[command.ZoneId];
    for (const int32_t group : command.UpdateData)
      if (!known.IdList.Contains(group)) known.IdList.Add(group);
    if (command.ToBeCompleted && !known.IsComplete) {
      known.IsComplete = true;
      account.Family.MapfogCompleteList.Add(command.ZoneId);
    }
    return answer;
  });
}

}  // namespace LocalServices
