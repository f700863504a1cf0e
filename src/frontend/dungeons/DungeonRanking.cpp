#include "frontend/dungeons/DungeonRanking.h"

#include "client/Session/Client.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "foundation/Logger/Log.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Text.h"
#include "frontend/rules/Seasons.h"
#include "frontend/rules/Times.h"

using IES::IESTableManager::GetByCategory;

LAYOUT_CLASS(DungeonPopupRanking);
LAYOUT_CLASS(DungeonPopupGetReward);
LAYOUT_CLASS(DungeonPopupReward);

// A row.

void Slot_ListInfo::UpdateRewardItem(const IES::IESClass& item, int32_t count) {
  SpriteIcon->Name = item.GetStringOrDefault("Icon");
  SpriteIcon->Tint = {1, 1, 1, 1};
  SetLabelText(rewardCountLabel, count == 1 ? Str("") : Format("{0}", count));
}
void Slot_ListInfo::UpdateRewardItem(RewardType type) {
  const bool isMoney = type == RewardType::GameMoney, isOfJob = type == RewardType::JobExp;
  SetLabelText(rewardCountLabel, isOfJob ? "Job" : "");
  if (!isMoney && !isOfJob && type != RewardType::Exp) return;
  SpriteIcon->Name = isMoney ? "icon_silver" : "icon_exp";
  SpriteIcon->Tint = isOfJob ? engine::Color{0, 1, 0, 1} : engine::Color{1, 1, 1, 1};
}
void Slot_ListInfo::SetDescLabel(const Str& name, int64_t count) {
  SetLabelText(descLabel, name.empty() ? Grouped(count) : Format("{0} x {1}", name, count));
}
void Slot_ListInfo::OnClick_FamilyInfo() { FamilyPopup(label_FamilyName->Text); }

// What the panels have in common.

void DungeonRankingPanel::Open(int32_t dungeonId, Callback callback) {
  dungeonId_ = dungeonId;
  callback_ = callback;
  Object().Active(true);
}
void DungeonRankingPanel::OnClick_Close() {
  Object().Active(false);
  if (const auto callback = callback_) callback(DungeonLayer::DungeonInfo);
}
void DungeonRankingPanel::FillKinds(Func<void(RankingEventType kind)> chosen) {
  grid_RankKindTab.Fill(GetByCategory("UITabList", "Ranking"), [chosen](const Str& tab) { chosen(ListOf(tab)); });
  grid_RankKindTab.Choose("Daily");
}

// The ranking.

void DungeonPopupRanking::Init(int32_t dungeonId, Callback callback) {
  Open(dungeonId, callback);
  MyRank = 0;
  const auto rows = IES::IESTableManager::GetTable("PC")->Rows();
  std::vector<TabInfo> classes;
  for (const auto& row : rows) classes.push_back({row->ClassName(), NameOfClass(*row)});
  grid_Class.Fill(std::move(classes), [this](const Str& name) { ShowClass(name); });
  for (const auto& row : rows)
    if (client().Player && client().Player->ClassId() == row->ClassId()) grid_Class.Choose(row->ClassName());
  FillKinds([this](RankingEventType kind) {
    SelectedRankingKind = kind;
    Clear();
  });
  ShowPage(false);
}
void DungeonPopupRanking::OnShown() {
  // A drag past an end asks for those beyond it.
  Listen(scrollView_RankingData->OnDropped, [this] {
    const float past = scrollView_RankingData->PastEdge().y;
    if (past != 0) LoadRankIdx = past > 0 ? MinRankInRankingBoard : MaxRankInRankingBoard;
  });
}

void DungeonPopupRanking::ClickToggle() { ShowPage(!isLoadedMyRankPage_); }
void DungeonPopupRanking::ShowPage(bool isMine) {
  isLoadedMyRankPage_ = isMine;
  SetLabelText(Label_SelectedPage, Text(isMine ? 2018 : 2017));
  LoadRankIdx = isMine ? MyRank : 0;
  Clear();
}
void DungeonPopupRanking::ShowClass(const Str& name) {
  const auto row = FindRow("PC", name);
  if (!row) return Logger::Log::Warn("DungeonPopupRanking", "Not Found PC Class. {0}", name);
  ShowRankingCharPCClass = row->ClassId();
  Clear();
}
void DungeonPopupRanking::Clear() {
  grid_RankingData.Fill(std::vector<int32_t>(), [](Slot_ListInfo&, int32_t) {});
  MinRankInRankingBoard = MaxRankInRankingBoard = 0;
}

void DungeonPopupRanking::ScrollToMyRanking() {
  const int32_t ranks = MaxRankInRankingBoard - MinRankInRankingBoard;
  scrollView_RankingData->Share(ranks == 0 ? 0 : Share(MyRank - MinRankInRankingBoard, ranks));
}

// The rewards.

void DungeonRewardPanel::Init(Ptr<const DungeonData> dungeon, Callback callback) {
  Open(dungeon ? dungeon->ClassId : 0, callback);
  if (!dungeon) return OnClick_Close();
  FillKinds([this](RankingEventType kind) { ShowRewards(kind); });
}
void DungeonRewardPanel::ShowRewards(RankingEventType) {
  gridRewardSlot.Fill(IconsOf(Rewards{}));
  scrollView_RankingRewardData->ToStart();
}

void DungeonPopupReward::ShowRewards(RankingEventType kind) {
  constexpr int32_t kDungeons = 101;  // all of them share their seasons
  const auto season = CalcLastStartedSeason(kDungeons);
  const bool isOn = season && season->IsCurrentSeason;
  SetLabelText(label_season_beg, isOn ? Format("{0} ~ ", GetDateAndTimeString(season->StartDateTime)) : Text(2020));
  SetLabelText(label_season_end, isOn ? GetDateAndTimeString(season->EndDateTime) : Str(""));
  DungeonRewardPanel::ShowRewards(kind);
}
