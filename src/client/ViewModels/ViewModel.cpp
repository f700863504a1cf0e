#include "client/ViewModels/ViewModel.h"

#include "base/Format.h"
#include "client/Account/DungeonFeeInventory.h"
#include "client/Account/FamilyInfo.h"
#include "client/Web/DungeonRequests.h"
#include "client/Web/RankingRequests.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"

namespace ClientLib::ViewModels {

using IES::IESTableManager::GetClass;
using Logger::Log::Debug;
using Logger::Log::Error;
using Logger::Log::Warn;

ViewModel::ViewModel(Client& client) : dungeonUI(client), dungeonInGameView(client), MailBoxViewModel(client), client_(client) {}

void ViewModel::InitLocalRewards() {
  LocalRewards = Ref<LocalRewardsViewModel>::New(client_);
  LocalRewardsControl = Ref<LocalRewardsModelControl>::New(*LocalRewards);
}

// Dungeons.

void ViewModel::InitDungeonModel() {
  client_.DungeonData->Init();
  Debug("ViewModel", "InitDungeonModel() => Init End. dungeonGroupCount : {0}", client_.DungeonData->DungeonGroups().size());
}

Promise<> ViewModel::InitDungeonData() {
  return UpdateDungeonFee().Then([this] { return UpdateClearedDungeon(); });
}

Promise<Seq<WebGameService::Contracts::Models::Persistency::DbFamilyDungeonFee>> ViewModel::UpdateDungeonFee() {
  return WebReqCurrentDungeonFee(client_).Then([&client = client_](const auto& fees) {
    client.DungeonData->SetFeeList(fees);
    client.FamilyData->DungeonFeeInven->Load(fees);
    return fees;
  });
}

Promise<Seq<WebGameService::Contracts::DungeonHistoryInfo>> ViewModel::UpdateClearedDungeon() {
  return WebReqGetDungeonTopRecord(client_).Then([&client = client_](const auto& history) {
    std::vector<int32_t> cleared;
    for (const auto& entry : history) cleared.push_back(entry.DungeonClass);
    client.DungeonData->SetClearedDungeon(std::move(cleared));
    return history;
  });
}

void ViewModel::SelectGroup(Client::DungeonModel::DungeonKind kind) {
  const auto group = client_.DungeonData->GetDungeonGroup(kind);
  if (!group) {
    Warn("ViewModel", "SelectGroup() => kind : {0}, groupsCount : {1}", kind, client_.DungeonData->DungeonGroups().size());
    throw ArgumentError(Format("There is no dungeon group {0}.", kind));
  }
  dungeonUI.CurGroup(group);
}

void ViewModel::SelectSlot(Ptr<DungeonSlot> slot) {
  if (!slot) throw OutOfRangeError("slot");
  dungeonUI.CurDungeonSlot(slot);
}

void ViewModel::SelectDungeonData(int32_t index) {
  const auto slot = dungeonUI.CurDungeonSlot();
  slot->SelectDungeonData(index);
  const auto dungeon = slot->GetSelectedDungeon();
  if (!dungeon) throw OutOfRangeError("index");
  WebReqGetRaidBossHP(client_, dungeon->ClassId).Then([&client = client_](const auto& boss) {
    client.DungeonData->TotalDamage(boss.BossHp);
  });
  if (GetClass("RankingCategory", "RankingDungeon"))
    WebReqGetHighScorePoint(client_).Then([&client = client_](int32_t point) { client.DungeonData->HighScorePoint(point); });
  dungeonUI.CurDungeon(dungeon);
}
void ViewModel::SelectNextDungeon() {
  dungeonUI.CurDungeonSlot()->SelectNextDungeon();
  dungeonUI.CurDungeon(dungeonUI.CurDungeonSlot()->GetSelectedDungeon());
}
void ViewModel::SelectPrevDungeon() {
  dungeonUI.CurDungeonSlot()->SelectPrevDungeon();
  dungeonUI.CurDungeon(dungeonUI.CurDungeonSlot()->GetSelectedDungeon());
}

void ViewModel::SelectDirectDungeon(std::string_view className) {
  const auto row = GetClass("DungeonEntranceInfo", className);
  if (!row) return Error("ViewModel", "Not Found DungeonEntranceInfoCls : {0}", className);
  SelectDirectCategory(row->Category());
  if (!dungeonUI.CurCategory()) return;
  for (DungeonSlot& slot : dungeonUI.CurCategory()->DungeonSlotList)
    if (const auto dungeon = slot.FindDungeon(row->ClassId())) {
      dungeonUI.CurDungeonSlot(&slot);
      dungeonUI.CurDungeon(dungeon);
    }
}
void ViewModel::SelectDirectCategory(std::string_view categoryName) {
  for (const auto& [kind, group] : client_.DungeonData->DungeonGroups())
    if (const auto category = group->FindCategory(categoryName)) {
      dungeonUI.CurGroup(group.get());
      dungeonUI.CurCategory(category);
    }
}

// Rankings.

namespace {

// False, and told, for a refusal.
template <class Answer>
bool IsRank(Client& client, const Answer& answer) {
  using ErrorCode = typename Answer::ErrorCode;
  using Events::FailedGetRankArgs;
  if (answer.Error == ErrorCode::Ok) return true;
  if (answer.Error != ErrorCode::Unknown && answer.Error != ErrorCode::NotFound) throw ArgumentError("Not declared ErrorCode.");
  client.OnFailedGetRanking(
      {answer.Error == ErrorCode::NotFound ? FailedGetRankArgs::EErrorCode::NOT_FOUND : FailedGetRankArgs::EErrorCode::UNKNOWN});
  return false;
}

}  // namespace

void ViewModel::GetMyRankData(int32_t contentsId) {
  WebReqGetDailyRankInfo(client_, contentsId, "").Then([this](const auto& answer) {
    if (!IsRank(client_, answer)) return RankingViewModel.MyRankingInfo({});
    const auto& rank = *answer.RankingInfo;
    RankingViewModel.MyRankingInfo(RankingInfo{rank.Rank, rank.FamilyName, rank.Point});
  });
}

void ViewModel::GetRankDataList(int32_t rank, int32_t contentsId) {
  WebReqGetDailyRankInfoList(client_, rank, contentsId, "").Then([this](const auto& answer) {
    if (IsRank(client_, answer)) RankingViewModel.SetRankingList(answer.RankingData);
  });
}

void ViewModel::ReqRankReward(int32_t contentsId) {
  WebReqGetRankRewards(client_, contentsId).Then([&client = client_](const auto& answer) {
    using Answer = std::remove_cvref_t<decltype(answer)>::ErrorCode;
    using Told = Events::FailedReqRankRewardArgs::EErrorCode;
    constexpr std::pair<Answer, Told> refusals[] = {{Answer::Unknown, Told::UNKNOWN},
                                                    {Answer::Duplicate, Told::DUPLICATE},
                                                    {Answer::FailToSendMail, Told::FAIL_TO_SEND_MAIL},
                                                    {Answer::NotAllowed, Told::NOT_ALLOWED}};
    for (const auto& [refusal, told] : refusals)
      if (answer.Error == refusal) client.OnFailedReqRankingReward({told});
  });
}

const IES::IESClass& ViewModel::GetRankRewardInfo(int32_t contentsId) const {
  const auto table = IES::IESTableManager::GetTable("Ranking");
  Str category, subCategory;
  for (const auto& row : table->GetByCategory("Extends"))
    if (row->GetIntOrDefault("ContentsId") == contentsId) {
      category = row->GetStringOrDefault("Category");
      subCategory = row->GetStringOrDefault("SubCategory");
      break;
    }
  const IES::RowList periods = table->GetBySubCategory(category, subCategory);
  if (category.empty() || subCategory.empty() || periods.empty())
    throw ArgumentError(Format("There are no ranking periods of the content {0}.", contentsId));

  const DateTime now = DateTime::Now();
  for (const auto& row : periods) {
    const auto date = GetDateTime(row->GetStringOrDefault("StartDate"));
    const auto startTime = GetDateTime(row->GetStringOrDefault("StartTime")), endTime = GetDateTime(row->GetStringOrDefault("EndTime"));
    if (!date || !startTime) continue;
    const bool isNext = *date + startTime->TimeOfDay() > now;
    if (isNext || (endTime && date->AddDays(row->GetIntOrDefault("Days")) + endTime->TimeOfDay() > now)) return *row;
  }
  return *periods[periods.size() - 1];
}

}  // namespace ClientLib::ViewModels
