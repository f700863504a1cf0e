#include "frontend/dungeons/DungeonPanel.h"

#include "base/Text.h"
#include "client/Account/FamilyInfo.h"
#include "client/ViewModels/ViewModel.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"
#include "frontend/assets/Icons.h"
#include "frontend/dungeons/DungeonPopups.h"
#include "frontend/dungeons/DungeonState.h"
#include "frontend/dungeons/QueueState.h"
#include "frontend/kit/Client.h"
#include "frontend/kit/Tables.h"
#include "frontend/quests/HudQuests.h"
#include "frontend/rules/Seasons.h"
#include "frontend/rules/World.h"
#include "frontend/session/Events.h"
#include "frontend/windows/OpenMessages.h"
#include "frontend/windows/UIGlobal.h"

LAYOUT_CLASS(DungeonInfo);

namespace {

ClientLib::ViewModels::DungeonUIViewModel& Selected() { return ClientLib::Globals::ViewModel().dungeonUI; }

// The dungeon and the quest that have to be done before.
Str FindUnlockMessage(const DungeonData& dungeon) {
  const auto row = IES::IESTableManager::GetClass("Dungeon", dungeon.ClassId);
  const auto unlock = row ? IES::IESTableManager::TryGetClass("Unlock", row->ClassName()) : nullptr;  // few have one
  if (!unlock) return "";
  std::vector<Str> lines;
  const Str first = unlock->GetStringOrDefault("UnlockConditionDungeon"), quest = unlock->GetStringOrDefault("UnlockConditionQuest");
  if (const auto before = first.empty() ? nullptr : FindRow("Dungeon", first)) lines.push_back(Text(1812, IES::GetName(*before)));
  if (const auto before = quest.empty() ? nullptr : FindRow("Quest", quest))
    lines.push_back(Text(1812, GetQuestFormattedCaption(*before).Caption));
  return Join("\n", lines);
}

}  // namespace

void DungeonInfo::Awake() {
  WhenChosen(Grid_DungeonLevel, [](size_t level) { ClientLib::Globals::ViewModel().SelectDungeonData(static_cast<int32_t>(level)); });
}
void DungeonInfo::OnShown() {
  dungeonState().UseDungeonAdditionalReward = false;
  dungeonState().IsDungeonHost = true;
  SetActive(TestEntranceUI, ClientLib::Globals::Stowlet().GetBoolByGlobal(kTestEntrances, false));
  Listen(OnDungeonFeeChangedEventHandler, [this] { isOutdated_ = true; });
  Listen(client().OnChangeFamilyItem, [this](const auto&) { isOutdated_ = true; });
  Listen(client().DungeonData->OnChanged, [this](std::string_view name) { isOutdated_ |= name == "TotalDamage"; });
}
void DungeonInfo::Update() {
  if (std::exchange(isOutdated_, false)) Draw();
}

void DungeonInfo::Draw() {
  const auto category = Selected().CurCategory();
  const auto dungeon = Selected().CurDungeon();
  if (!category || !dungeon || !Selected().CurDungeonSlot()) return;
  Dungeon->Show(*dungeon);
  DrawLevels();
  const bool isTower = category->ClassName == "InfiniteDungeon";
  SetActive(DungeonTower, isTower);
  if (isTower) DungeonTower->SetDungeonTowerSlot();
  SetActive(Challenge, category->ClassName == "RankingDungeon");
  SetActive(obj_TotalDamage, IsInPeriod(*dungeon));
  SetLabelText(label_TotalDamage, Grouped(client().DungeonData->TotalDamage()));
  DrawEntry();
}

void DungeonInfo::DrawLevels() {
  const auto slot = Selected().CurDungeonSlot();
  SetActive(DungeonLevelFilter, slot->DungeonDataList.size() > 1);
  for (size_t i = 0; i < Grid_DungeonLevel.size(); ++i) {
    kit::SetActive(Grid_DungeonLevel[i], i < slot->DungeonDataList.size());
    Grid_DungeonLevel[i]->SetActive(static_cast<int32_t>(i) == slot->SelectedDungeonIdx());
  }
}

// What the way in costs, or why it is closed.
void DungeonInfo::DrawEntry() {
  const DungeonCategory& category = *Selected().CurCategory();
  const DungeonData& dungeon = *Selected().CurDungeon();
  const auto row = FindRow("DungeonCategory", category.ClassId);
  const bool isLimited = IsLimited(category), hasExtra = HasExtraReward(category), isUnlocked = dungeon.IsUnLock();
  const bool isUsedUp = isLimited && category.CurFee() == 0, isOver = isUsedUp && category.CurResetCount() == 0;
  const bool isMatching = row && row->GetBoolOrDefault("IsMatching"), isOfDay = category.ClassName == "DayofWeekDungeon";
  const bool isItsDay = !dungeon.DayoftheWeek.empty() &&
                        (client().FamilyData->GetOrDefault("DungeonConditionUnlock", 0) == 1 || dungeon.IsValidDayOfTheWeek());
  const bool isClosed = isMatching ? (isLimited ? isOver : !isUnlocked) : !isUnlocked || (isOfDay && !isItsDay);
  SetLabelText(Label_DungeonUnlockMessage, !isClosed                                    ? Str("")
                                           : !dungeon.DayoftheWeek.empty() && !isItsDay ? Text(1804)
                                           : isOver                                     ? Text(2008)
                                                                                        : FindUnlockMessage(dungeon));
  SetActive(Single, !isMatching && !isClosed);
  SetActive(Matching, isMatching && !isClosed);
  ShowOnly(hasExtra ? 0 : 1, Matching1, Matching2);

  const bool isTower = category.ClassName == "InfiniteDungeon";
  const bool isNextFloor = !dungeonState().InfiniteDungeonAllCleared && dungeon.ClassId == dungeonState().CurInfiniteDungeonFloorClassId;
  SetActive(LockMask_Single, isUsedUp || (isTower && !isNextFloor));
  SetActive(LockMask_Matching2, isUsedUp);
  SetActive(Label_EntranceFee, !isClosed && (isLimited || hasExtra));
  const Str fee = isLimited ? FeeText(category) : hasExtra ? Text(1806) : Str("");
  SetLabelText(Label_SingleDungeonFee, IsInPeriod(dungeon) ? fee : Text(1807));
  SetLabelText(Label_Matching1DungeonFee, fee);
  SetLabelText(Label_Matching2DungeonFee1, fee);
  SetLabelText(Label_ResetFeeKind, isLimited ? Text(2010) : hasExtra ? Text(2011) : Str(""));
  SetLabelText(Label_DungeonFeeMsg, category.ClassName == "RankingDungeon"  ? Text(1805)
                                    : category.CurFee() == 0 || !isUnlocked ? Str("")
                                    : isLimited                             ? Text(1805)
                                    : hasExtra                              ? Text(2009)
                                                                            : Str(""));
  SetActive(Texture_SingleCostItem, KeysHeld(category) >= 0);
  if (KeysHeld(category) >= 0) SetDungeonKeyIcon(category.ClassName, Texture_SingleCostItem);
  SetActive(PriceBox, isLimited && row && row->GetIntOrDefault("ResetCount") > 0);
  SetLabelText(Label_Price, row ? row->GetStringOrDefault("CostTP") : Str(""));
}

void DungeonInfo::OnClick_ResetDungeonOkButton() {
  ResetFee(*Selected().CurCategory(), IfAlive([this] { isOutdated_ = true; }));
}

void DungeonInfo::Click_EnterDungeon() {
  const DungeonCategory& category = *Selected().CurCategory();
  const DungeonData& dungeon = *Selected().CurDungeon();
  if (!dungeon.IsUnLock()) return Warn(Text(1315));
  if (category.ClassName == "InfiniteDungeon" && dungeon.ClassId != dungeonState().CurInfiniteDungeonFloorClassId) return;
  if (KeysHeld(category) == 0) {
    if (!OfferTicket(category)) Warn(Text(1507));
  } else if (IsLimited(category) && category.CurFee() == 0) {
    OnClick_ResetDungeonOkButton();
  } else if (HasExtraReward(category)) {
    EntranceInfoPopup(category, dungeon.ClassId, false);
  } else {
    StartDungeon(dungeon.ClassId);
  }
}
void DungeonInfo::StartMatching() {
  const DungeonCategory& category = *Selected().CurCategory();
  if (dungeonState().isQueueing) return Toast(Text(1163));
  if (category.type == ClientLib::ViewModels::DungeonEnterType::LimitTicket || HasExtraReward(category))
    Open("MatchingInfoPopup", {.HidesPrevious = false});
}

void DungeonInfo::OnClick_MatchingKeyTip() { Confirm(Text(1809)); }
void DungeonInfo::OnClick_ChallengeRanking() {
  const auto ranking = FindRow("RankingCategory", "RankingDungeon");
  UIGlobal::CloseWindow("UIWindow_ContentView", {.WithHooks = false, .IsForced = true});
  Open("Ranking", RankingViewOpenMessage{ViewModel::UIContentName::Dungeon, ranking ? ranking->ClassId() : 0});
}
void DungeonInfo::OnClick_TotalDamage() {
  const auto ranking = FindRow("RankingCategory", "RankingDungeon");
  if (!ranking) return;
  const auto season = CalcLastStartedSeason(ranking->ClassId());
  if (!season) return;
  season->IsCurrentSeason ? TotalDamageRewardPopup(season->seasonIdx) : Warn(Text(2159));
}
