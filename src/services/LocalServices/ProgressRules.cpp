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

// The rewards of a mastery, one after the other.
static std::vector<const GameData::Row*> StepsOf(const GameData& data, int32_t masterAchievement) {
  const auto* row = data.Find("MasterAchievement", masterAchievement);
  if (!row) return {};
  Str category = row->ClassName;
  for (const auto* each : data.All("MasterAchievementSeason"))
    if (each->Text("MasterAchievementName") == row->ClassName && !each->Text("RewardCategory").empty())
      category = each->Text("RewardCategory");
  return data.OfCategory("MasterAchievementReward", category);
}

void WebGameServer::BeginDay(Account& account) {
  const DateTime today = DateTime::Now().Date();
  if (account.Progress.Day == today) return;
  account.Progress.Day = today;
  account.Progress.DungeonFees = empty;
  account.Progress.Purchases = empty;
  account.Progress.SpentOnMarket = 0;
  account.Family.DailyQuestList = empty;
  account.Membership.HasAttended = false;
  account.Membership.Asset.TodayDonationMoneyAmount = 0;
}

void WebGameServer::AddProgressRules() {
  AddRankingRules(*this, options_.Data);
  // The row says whether the zone sends totals or what has come to them.
  On<QueryUpdateAchievementCount>([this](Account& account, const QueryUpdateAchievementCount& command) {
    auto answer = Granted<QueryUpdateAchievementCount::Response>();
    answer.Result = QueryUpdateAchievementCount::Response::ErrorCode::None;
    answer.SuccessList = command.UpdateList;
    for (const auto& [id, count] : command.UpdateList) {
      const auto* row = options_.Data.Find("Achievement", id);
      AchievementModel& known = FindOrAdd(account.Family.Achievements, id, &AchievementModel::ClassId);
      known.Value = row && row->Text("CheckType") == "Sum" ? known.Value + count : std::max(known.Value, count);
    }
    return answer;
  });
  // The next step of each, or all that are due.
  On<AchievementReward>([this](Account& account, const AchievementReward& request) {
    AchievementReward::Response answer;
    answer.UpdateAchievements = empty;
    answer.RewardFamilyItems = empty;
    answer.RewardCharacterTitles = answer.AddUnlocks = empty;
    FamilyLoadInfo& family = account.Family;
    const auto give = [&](const GameData::Row& step) {
      answer.RewardFamilyExp += step.Int("FamilyPoint");
      answer.RewardBonusTp += step.Int("RewardBonusTP");
      for (const auto& [name, count] : Util::StringParserNew::ToStringIntDictionary(step.Text("RewardFamilyItems")))
        if (const auto* item = options_.Data.Find("FamilyItem", name)) {
          auto& owned = FindOrAdd(family.FamilyItems, item->ClassId, &DbFamilyItem::ClassId);
          owned.StackCount += count;
          FindOrAdd(answer.RewardFamilyItems, item->ClassId, &DbFamilyItem::ClassId) = owned;
        }
      if (const auto* title = options_.Data.Find("CharacterTitle", step.Text("CharacterTitle"))) {
        account.Progress.Titles.Add(title->ClassId);
        answer.RewardCharacterTitles.Add(title->ClassId);
      }
    };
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
        give(*step);
        known->RewardLevel = level;
        isGiven = true;
      }
      if (isGiven) answer.UpdateAchievements.Set(id, *known);
    }
    if (answer.RewardFamilyExp) answer.CurrentFamilyExp = family.Exp += answer.RewardFamilyExp;
    if (answer.RewardBonusTp) {
      family.CurrentCash->BonusTP += answer.RewardBonusTp;
      answer.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(*family.CurrentCash);
    }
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
      const auto steps = StepsOf(options_.Data, known.ClassId);
      known.IsComplete = !steps.empty() && known.LastRewardedIdx >= steps.back()->Int("Index");
      answer.Models.Add(known);
    }
    return answer;
  });
  On<QueryUpdateMasterAchievement>([](Account& account, const QueryUpdateMasterAchievement& command) {
    auto answer = Granted<QueryUpdateMasterAchievement::Response>();
    answer.SuccessList = command.UpdateList;
    for (const auto& [id, count] : command.UpdateList) {
      MasterAchievementModel& known = FindOrAdd(account.Progress.MasterAchievements, id, &MasterAchievementModel::ClassId);
      if (known.SeasonIdx != command.SeasonIdx) {
        FindOrAdd(account.Progress.LastMasterAchievements, id, &MasterAchievementModel::ClassId) = known;
        known = {.SeasonIdx = command.SeasonIdx, .ClassId = id};
      }
      known.Count = count;
    }
    return answer;
  });

  // The next step, if it is reached.
  On<MasterAchievementRewardRequest>([this](Account& account, const MasterAchievementRewardRequest& request) {
    MasterAchievementRewardRequest::Response answer{.Result = MasterAchievementRewardRequest::Response::ErrorCode::Fail};
    answer.CreatedItem = empty;
    answer.UpdatedItems = empty;
    answer.UpdateFamilyItems = empty;
    FamilyLoadInfo& family = account.Family;
    MasterAchievementModel* known = Find(account.Progress.MasterAchievements, request.ClassId, &MasterAchievementModel::ClassId);
    const auto steps = StepsOf(options_.Data, request.ClassId);
    for (const auto* step : steps) {
      if (!known || step->Int("Index") != known->LastRewardedIdx + 1 || known->Count < step->Int("Count")) continue;
      answer.Result = MasterAchievementRewardRequest::Response::ErrorCode::Success;
      answer.LastRewardedIdx = ++known->LastRewardedIdx;
      answer.IsComplete = known->IsComplete = step == steps.back();
      answer.RankPoint = step->Int("RewardRankPoint");
      family.CurrentGameMoney += step->Int("RewardGameMoney");
      if ((answer.RewardBonusTp = step->Int("RewardBonusTP"))) {
        family.CurrentCash->BonusTP += answer.RewardBonusTp;
        answer.CurrentCash = Ref<ServiceCommon::CashSimpleInfo>::New(*family.CurrentCash);
      }
      Seq<DbItemObject> updated{empty};
      for (const auto& [name, count] : Util::StringParserNew::ToStringIntDictionary(step->Text("RewardItems")))
        if (const auto* item = options_.Data.Find("Item", name)) Gain(account, item->ClassId, count, answer.CreatedItem, updated);
      for (const DbItemObject& item : updated) answer.UpdatedItems.Set(item.Guid, item.StackCount());
      break;
    }
    answer.CurrentGameMoney = family.CurrentGameMoney;
    return answer;
  });

  // In the first answer of a day the zone hears that another one has begun.
  On<QueryUpdateDailyQuest>([](Account& account, const QueryUpdateDailyQuest& command) {
    auto answer = Granted<QueryUpdateDailyQuest::Response>();
    for (const auto& [id, count] : command.UpdateList) {
      const bool isFirst = !Find(account.Family.DailyQuestList, id, &DailyQuestModel::DailyQuestClassId);
      DailyQuestModel& known = FindOrAdd(account.Family.DailyQuestList, id, &DailyQuestModel::DailyQuestClassId);
      known.Count += count;
      (isFirst ? answer.SuccessRefreshList : answer.SuccessList).Set(id, known.Count);
    }
    return answer;
  });

  // Once for each quest of the day, and at each step of all that were rewarded.
  const auto give = [this](Account& account, const GameData::Row& reward, int32_t questId, auto answer) {
    answer.CreatedItems = empty;
    answer.UpdatedItems = empty;
    answer.UpdateFamilyItems = empty;
    DailyQuestModel& quest = FindOrAdd(account.Family.DailyQuestList, questId, &DailyQuestModel::DailyQuestClassId);
    if (quest.Rewards.IsNull()) quest.Rewards = empty;
    using Code = typename decltype(answer)::ErrorCode;
    answer.Result = quest.Rewards.Contains(reward.ClassId) ? Code::DuplicationReward : Code::Success;
    if (answer.Result != Code::Success) return answer;
    Seq<DbItemObject> updated{empty};
    for (const auto& [name, count] : Util::StringParserNew::ToStringIntDictionary(reward.Text("RewardItems")))
      if (const auto* item = options_.Data.Find("Item", name)) Gain(account, item->ClassId, count, answer.CreatedItems, updated);
    for (const DbItemObject& item : updated) answer.UpdatedItems.Set(item.Guid, item.StackCount());
    for (const auto& [name, count] : Util::StringParserNew::ToStringIntDictionary(reward.Text("RewardFamilyItems")))
      if (const auto* row = options_.Data.Find("FamilyItem", name)) {
        DbFamilyItem& item = FindOrAdd(account.Family.FamilyItems, row->ClassId, &DbFamilyItem::ClassId);
        item.StackCount += count;
        answer.UpdateFamilyItems.Add(item);
      }
    // The answer has no room for money.
    if (const int32_t money = reward.Int("RewardGameMoney"), tp = reward.Int("RewardBonusTP"); money > 0 || tp > 0) {
      StoredMail mail;
      mail.Sender = ServiceCommon::Util::MailUtil::ESender::System;
      mail.Title = ServiceCommon::Util::MailUtil::ETitle::Task;
      mail.attach = Attachments(options_.Data, empty, money, tp);
      SendMail(account, mail);
    }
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
    if (rewards.empty() || !total) return answer.Result = Code::NotExistDailyQuest, answer;
    if (!known || known->Count < quest->Int("MaxCount")) return answer.Result = Code::NotEnoughClearCount, answer;
    answer = give(account, *rewards[0], request.DailyQuestId, answer);
    if (answer.Result == Code::Success)
      ++FindOrAdd(account.Family.DailyQuestList, total->ClassId, &DailyQuestModel::DailyQuestClassId).Count;
    return answer;
  });
  On<DailyQuestTotalRewardRequest>([this, give](Account& account, const DailyQuestTotalRewardRequest& request) {
    const auto *total = options_.Data.Find("DailyQuest", "TotalCount"),
               *reward = options_.Data.Find("DailyQuestReward", request.TargetClassId);
    using Code = DailyQuestTotalRewardRequest::Response::ErrorCode;
    DailyQuestTotalRewardRequest::Response answer;
    if (!total || !reward) return answer.Result = Code::NotExistDailyQuest, answer;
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
