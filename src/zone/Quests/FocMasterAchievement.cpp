/*
 * Counts a player's achievements of the current season and hands out their rewards. InitSeason
 * loads the counters when the component is added and again when OnUpdate sees another season
 * index. Kills, items, dungeons and quests end up in UpdateRequest, which adds them to
 * batch_.Waiting and shows the client the new number at once. MasterAchievementCountUpdate sends
 * them to the service, whose answer overwrites Count. Until then a counter's current value is
 * Count plus its amounts in Sent and Waiting. RewardRequest saves the counts first, so that the
 * service decides on current numbers.
 */
#include "zone/Quests/FocMasterAchievement.h"

#include <algorithm>

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/ItemUtil.h"
#include "rules/PureFormula/SeasonUtil.h"
#include "rules/ServiceCommon/Services.h"
#include "services/WebGameService/Achievements.h"
#include "services/WebGameService/Commands.h"
#include "services/WebGameService/StoredItem.h"
#include "wire/Packet/Message/Achievement.h"
#include "zone/Contracts/IPersistencyClient.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Quests/QuestRewards.h"

namespace ZoneServerLib::Components::Basic {

using namespace Packet::Message;
using IES::IESTableManager::GetClass;
using Logger::Log::Error;

static constexpr std::string_view kLogger = "FocMasterAchievement", kTable = "MasterAchievement", kSeasons = "MasterAchievementPoint";
constexpr double kRetryDelay = 30;

static IES::RowList RowsOf(std::string_view table, std::string_view category) {
  const auto rows = IES::IESTableManager::GetTable(table);
  // A missing table gives an empty list, so callers can loop over the result without a check.
  return rows ? rows->GetByCategory(category) : IES::RowList();
}

// Seasons.

Ptr<IESClass> FocMasterAchievement::CurrentSeason() {
  if (!_seasonCache) {
    using IES::IESTableManager::Contains;
    const auto category = Contains("RankingCategory") && Contains("Ranking") ? GetClass("RankingCategory", kSeasons) : nullptr;
    // Nothing is cached while the tables or the row are missing, so the next call tries again.
    if (!category) return nullptr;
    _seasonCache = PureFormula::SeasonUtil::GetMasterAchievementRankingClass(*category, IES::IESTableManager::GetTable("Ranking"));
  }
  return _seasonCache->Value();
}

void FocMasterAchievement::OnAdded() { InitSeason(); }

void FocMasterAchievement::InitSeason() {
  const auto season = CurrentSeason();
  const auto persistency = Quest::PersistencyOf(Parent());
  // OnUpdate can call this on each tick until the season is loaded. The flag keeps a second
  // request from starting before the first is answered.
  if (!season || !persistency || isLoading_) return;
  isLoading_ = true;
  const int32_t index = season->GetIntOrDefault("SeasonIdx");
  const auto later = Quest::Later(*this);
  persistency->Send(Web::MasterAchievementGetListRequest{index})
      .Then([=](const Web::MasterAchievementGetListRequest::Response& answer) {
        const auto self = Quest::Living(later);
        if (!self) return;
        // Thrown rather than returned, so that Catch clears the flag and sets the delay.
        if (self->ClientDisposed()) throw base::Error("Client Disposed");
        self->OnPostSeasonInit(index, *season, answer.Models);
        self->isLoading_ = false;
      })
      .Catch([later](const std::exception& error) {
        Error(kLogger, "{0}", error.what());
        const auto self = Quest::Living(later);
        if (!self) return;
        self->isLoading_ = false;
        // OnUpdate counts this down before it calls InitSeason again, so a failing service isn't
        // asked on every tick.
        self->retryDelay_ = kRetryDelay;
      });
}

void FocMasterAchievement::OnPostSeasonInit(int32_t seasonIdx, const IESClass& season, const Seq<MasterAchievementModel>& models) {
  _masterAchievement.clear();
  // The amounts of the batch under way belong to the old season, too.
  batch_.Waiting.clear();
  batch_.Sent.clear();
  // From here on the index matches the season, and OnUpdate turns from loading to saving.
  _lastSeasonIndex = seasonIdx;
  for (const auto row : RowsOf("MasterAchievementSeason", season.GetStringOrDefault("MasterAchievementSeasonCategory"))) {
    const Str name = row->GetStringOrDefault("MasterAchievementName");
    const auto counter = GetClass(kTable, name);
    // A season row whose name has no achievement is left out, so its events are ignored later.
    if (!counter) continue;
    AchievementInfo info{
        .SeasonIdx = seasonIdx, .ClassId = counter->ClassId(), .RewardCategory = row->GetStringOrDefault("RewardCategory")};
    // Without a reward category of its own, the achievement's name serves as the category.
    if (info.RewardCategory.empty()) info.RewardCategory = name;
    // An achievement that the service doesn't list keeps the defaults of AchievementInfo.
    for (const MasterAchievementModel& model : models) {
      if (model.ClassId != info.ClassId) continue;
      info.Count = model.Count;
      info.LastRewardedIdx = model.LastRewardedIdx;
      info.IsComplete = model.IsComplete;
      break;
    }
    // The rows hold the amount for each step, not running totals, so they are added up. Steps of
    // 10, 20 and 30 give a TotalCount of 60.
    for (const auto reward : RowsOf("MasterAchievementReward", info.RewardCategory)) info.TotalCount += reward->GetIntOrDefault("Count");
    _masterAchievement[name] = info;
  }
  SendMasterAchievementListToClient();
}

void FocMasterAchievement::SendMasterAchievementListToClient() {
  if (ClientDisposed() || _masterAchievement.empty()) return;
  PKS_ZC_MASTER_ACHIEVEMENT_LIST list;
  // Count is the last confirmed number; amounts in Sent and Waiting aren't part of the list.
  for (const auto& [name, info] : _masterAchievement)
    list.masterAchievementList.Add({info.ClassId, info.Count, info.SeasonIdx, info.LastRewardedIdx, info.IsComplete});
  Parent()->SendPacket(list);
}

void FocMasterAchievement::OnUpdate(double elapsedTime) {
  const auto season = CurrentSeason();
  if (!season) return;
  // Before the first load _lastSeasonIndex is empty and so differs from any index, which makes a
  // failed first load repeat as well. Until the new season is loaded, this method saves nothing.
  if (_lastSeasonIndex != season->GetIntOrDefault("SeasonIdx")) {
    retryDelay_ -= elapsedTime;
    if (retryDelay_ <= 0) InitSeason();
    return;
  }
  if (!_updateTimer.Update(elapsedTime)) return;
  _updateTimer.Reset();
  // While a batch is under way the turn is skipped, and what waits goes with a later one. The
  // error has already been logged, so it is dropped here.
  if (!batch_.IsSending()) MasterAchievementCountUpdate().Catch([] {});
}

// Counting.

FocMasterAchievement::AchievementInfo* FocMasterAchievement::Find(int32_t classId) {
  // The map is keyed by name, so an id needs a search. The pointer is valid only until
  // OnPostSeasonInit clears the map; don't keep it across a request.
  for (auto& [name, info] : _masterAchievement)
    if (info.ClassId == classId) return &info;
  return nullptr;
}

void FocMasterAchievement::UpdateRequest(std::string_view className, int32_t added) {
  if (_masterAchievement.empty()) return;
  if (ClientDisposed()) return Error(kLogger, "ParentPersistency Is Null");
  const auto* info = _masterAchievement.Find(className);
  // Names that the season doesn't have are ignored, so callers can report every event without
  // asking first. A counter whose confirmed number has reached TotalCount takes no more, either.
  if (!info || info->Count >= info->TotalCount) return;
  const int32_t sent = batch_.Sent.Of(info->ClassId);
  int32_t& waiting = batch_.Waiting[info->ClassId];
  waiting = std::min(waiting + added, info->TotalCount - sent);
  PKS_ZC_MASTER_ACHIEVEMENT_UPDATE update;
  // The client sees unconfirmed amounts as well. With a Count of 40, 5 being sent and 3 waiting,
  // it is shown 48.
  update.updateValues.Set(info->ClassId, info->Count + sent + waiting);
  Parent()->SendPacket(update);
}

// One kill can raise several counters: an Elite of the race Demon adds to EliteKill, DemonKill and
// MonsterKill. The last one rises for any grade and race.
void FocMasterAchievement::NpcKillCheck(std::string_view grade, std::string_view race, int32_t amount) {
  if (grade == "StageBoss" || grade == "FieldBoss") UpdateRequest("BossKill", amount);
  if (grade == "Elite") UpdateRequest("EliteKill", amount);
  for (const std::string_view counted : {"Beast", "Demon", "Insect", "Mutant", "Plant"})
    if (race == counted) UpdateRequest(std::string(race) + "Kill", amount);
  UpdateRequest("MonsterKill", amount);
}

void FocMasterAchievement::ItemGetCheck(std::string_view group, int32_t count) {
  using namespace PureFormula;
  // The first fitting branch wins, so an item raises one counter at most. Other groups count for
  // nothing.
  if (ItemUtil::IsEquipment(group)) {
    UpdateRequest("GetEquipItem", count);
  } else if (ItemUtil::IsBossCard(group)) {
    UpdateRequest("GetCardItem", count);
  } else if (group == "Material" || group == "Manufactured") {
    UpdateRequest("GetRareMaterialItem", count);
  }
}

void FocMasterAchievement::DungeonCountCheck(std::string_view dungeonCategory, int32_t added, bool isCompleteType) {
  const auto row = GetClass("DungeonCategory", dungeonCategory);
  if (!row) return Error(kLogger, "not found targetDungeon _ [{0}]", dungeonCategory);
  // Only a completed dungeon counts, not the entry into one.
  if (!isCompleteType || row->Category() != "Adventure") return;
  // These four have a counter of their own besides the common one: InfiniteDungeon raises
  // InfiniteDungeonClear and DungeonClear. Other dungeons of the category raise only the latter.
  for (const std::string_view counted : {"ScenarioDungeon", "DayofWeekDungeon", "InfiniteDungeon", "GameMoneyDungeon"})
    if (dungeonCategory == counted) UpdateRequest(std::string(counted) + "Clear", added);
  UpdateRequest("DungeonClear", added);
}

void FocMasterAchievement::QuestCheck(bool isRepeat) { UpdateRequest(isRepeat ? "RepeatQuestClear" : "QuestClear", 1); }

// The service is sent totals, so each batch waits for the answer to the last one.
Promise<> FocMasterAchievement::MasterAchievementCountUpdate() {
  // The index is read without a check when the request is built, so nothing may be sent before the
  // first season has loaded.
  if (!Quest::PersistencyOf(Parent()) || !_lastSeasonIndex) return Promise<>::Resolved();
  const auto ask = [](FocMasterAchievement& self, const Quest::Counts& sent) {
    using Answer = Web::QueryUpdateMasterAchievement::Response;
    Dict<int32_t, int32_t> totals{empty};
    // A Count of 40 with 8 in the batch is sent as 48. Achievements that are complete or no longer
    // in the season are left out.
    for (const auto& [id, count] : sent)
      if (const auto* info = self.Find(id); info && !info->IsComplete) totals.Set(id, info->Count + count);
    if (!totals.empty())
      return Quest::PersistencyOf(self.Parent())->Send(Web::QueryUpdateMasterAchievement{*self._lastSeasonIndex, totals});
    // With no totals to send, a ready success lets the batch finish without a request.
    Answer nothing;
    nothing.Success = true;
    return Promise<Answer>::Resolved(nothing);
  };
  const auto apply = [](FocMasterAchievement& self, const Web::QueryUpdateMasterAchievement::Response& answer, const Quest::Counts& sent) {
    if (!sent.empty()) self.UpdateMasterAchievement(answer.SuccessList, answer.FailedList);
  };
  return Quest::Batch<FocMasterAchievement, Quest::Counts>::Send(*this, &FocMasterAchievement::batch_, ask, apply)
      .Catch([](const std::exception& error) {
        Error(kLogger, "MasterAchievementSet error - {0}", error.what());
        // Passed on after logging, so that RewardRequest stops before it asks for a reward on
        // counts that weren't saved.
        throw;
      });
}

Promise<> FocMasterAchievement::SaveData() {
  if (Parent() && Parent()->Client()) return MasterAchievementCountUpdate();
  Error(kLogger, Parent() ? "m_parent.Client was null" : "m_parent was null");
  // The caller gets a resolved promise although nothing was saved, so a missing client doesn't
  // make the saving fail.
  return Promise<>::Resolved();
}

void FocMasterAchievement::UpdateMasterAchievement(const Dict<int32_t, int32_t>& successCounts,
                                                   const Dict<int32_t, int32_t>& failedCounts) {
  if (ClientDisposed()) return;
  PKS_ZC_MASTER_ACHIEVEMENT_UPDATE update;
  // Both lists carry the service's number, so a failed entry corrects Count as well.
  for (const auto* counts : {&successCounts, &failedCounts}) {
    for (const auto& [id, count] : *counts) {
      auto* info = Find(id);
      if (!info) continue;
      info->Count = count;
      // Unconfirmed amounts are added so that the client's number doesn't drop back. If the answer
      // says 48 and 2 more wait, with none in Sent, it is shown 50.
      update.updateValues.Set(id, count + batch_.Sent.Of(id) + batch_.Waiting.Of(id));
    }
  }
  if (!update.updateValues.empty()) Parent()->SendPacket(update);
}

// Rewards.

void FocMasterAchievement::RewardRequest(int32_t targetClassId, int32_t rewardClassId) {
  // One reward request runs at a time. The flag is set only after all the checks below, so a
  // refusal leaves it clear.
  if (_isRunningRewardRequest || !Quest::PersistencyOf(Parent()) || _masterAchievement.empty()) return;
  const auto refuse = [&](std::string_view reason) {
    Error(kLogger, "reward request fail.. [{0} _ target classId : {1}]", reason, targetClassId);
  };
  if (!GetClass(kTable, targetClassId)) return refuse("not found class");
  const auto* info = Find(targetClassId);
  if (!info) return refuse("not found category key in masterAchievement container");
  if (info->IsComplete) return refuse("already completed");
  const auto rewards = RowsOf("MasterAchievementReward", info->RewardCategory);
  const auto reward = std::find_if(rewards.begin(), rewards.end(), [&](const auto& row) { return row->ClassId() == rewardClassId; });
  if (reward == rewards.end()) return refuse("not found rewardTarget");
  const int32_t index = (*reward)->GetIntOrDefault("Index");
  // Steps are taken in the order of Index. With a LastRewardedIdx of 2, steps 1 and 2 are refused
  // here, and 3 passes.
  if (info->LastRewardedIdx >= index)
    return Error(kLogger, "reward request fail.. [already rewarded _ target classId : {0} reward index : {1}]", targetClassId, index);

  _isRunningRewardRequest = true;
  const auto later = Quest::Later(*this);
  // The counts are saved before the reward is asked for. The season is copied now because `info`
  // may no longer be valid when the answer arrives.
  MasterAchievementCountUpdate()
      .Then([later, targetClassId, season = info->SeasonIdx] {
        const auto self = Quest::Living(later);
        const auto persistency = self ? Quest::PersistencyOf(self->Parent()) : nullptr;
        if (!persistency) throw base::Error("Client Disposed");
        // The request names the achievement but no step; the answer's LastRewardedIdx tells how
        // far the rewards now go.
        return persistency->Send(Web::MasterAchievementRewardRequest{season, targetClassId});
      })
      .Then([=](const Web::MasterAchievementRewardRequest::Response& answer) {
        const auto self = Quest::Living(later);
        if (!self || self->ClientDisposed()) return Error(kLogger, "Client Disposed");
        if (answer.Result != Web::MasterAchievementRewardRequest::Response::ErrorCode::Success)
          return Error(kLogger, "RequestMasterAchievementReward fail.. [classId : {0}, errorCode : {1}]", targetClassId, answer.Result);
        FieldObject& player = *self->Parent();
        PKS_ZC_MASTER_ACHIEVEMENT_REWARD_INFO reply;
        // What he has may have changed in the meantime.
        for (const auto& row : rewards)
          if (row->GetIntOrDefault("Index") == answer.LastRewardedIdx) reply.rewardedGameMoneny = row->GetIntOrDefault("RewardGameMoney");
        // The service's balance replaces the player's own; the reward isn't added up here.
        if (answer.CurrentGameMoney != player.GameMoney()) player.SetGameMoney(answer.CurrentGameMoney);
        // The answer may come without a cash balance. Cash and the bonus shown to the client are
        // then left alone.
        if (answer.CurrentCash) {
          reply.RewardedBonusTp = answer.RewardBonusTp;
          player.SetCash(*answer.CurrentCash);
        }
        reply.rewardedItemList = Quest::SumOf(Quest::TakeItems(player, answer.CreatedItem, answer.UpdatedItems));
        reply.rewardedFamilyItemList = Quest::SumOf(Quest::TakeFamilyItems(player, answer.UpdateFamilyItems));
        // Rank points are a counter like the others and are saved with a later batch.
        if (answer.RankPoint > 0) self->UpdateRequest("RankPoint", answer.RankPoint);
        // Searched anew, as the season may have been reloaded during the request and the
        // achievement may be gone.
        if (auto* rewarded = self->Find(targetClassId)) {
          rewarded->IsComplete = answer.IsComplete;
          rewarded->LastRewardedIdx = answer.LastRewardedIdx;
        }
        reply.isComplete = answer.IsComplete;
        reply.error = PKS_ZC_MASTER_ACHIEVEMENT_REWARD_INFO::errorType::SUCCESS;
        reply.targetClassId = targetClassId;
        reply.rewardedIndex = index;
        reply.rankPoint = answer.RankPoint;
        player.SendPacket(reply);
      })
      .Catch([](const std::exception& error) { Error(kLogger, "RewardRequest - {0}", error.what()); })
      .Then([later] {
        // This stands after Catch, so it runs on success, refusal and failure alike. If the flag
        // stayed set, no further reward could be requested.
        if (const auto self = later.lock()) self->_isRunningRewardRequest = false;
      });
}

}  // namespace ZoneServerLib::Components::Basic
