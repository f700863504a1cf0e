// Popups beside a dungeon's entrance: its extra rewards, and those of the season's damage.
#include <algorithm>

#include "base/Text.h"
#include "client/Session/Client.h"
#include "client/ViewModels/ViewModel.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/dungeons/DungeonPopups.h"
#include "frontend/dungeons/DungeonState.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/session/Events.h"

using IES::IESClass, IES::IESTableManager::GetByCategory;

Rewards ExtraRewardOf(const DungeonCategory& category, int32_t dungeonId) {
  Rewards rewards;
  const auto row = FindRow("DungeonCategory", category.ClassId), dungeon = FindRow("Dungeon", dungeonId);
  const auto reward = dungeon ? FindRow("DungeonRewards", dungeon->GetStringOrDefault("DungeonReward")) : nullptr;
  const Str items = row && reward ? reward->GetStringOrDefault("AdditionalRewardItemCategory") : Str("");
  if (items.empty()) return rewards;
  for (const auto& [type, name] : {std::pair(RewardType::GameMoney, "GameMoney"), {RewardType::Exp, "Exp"}, {RewardType::JobExp, "JobExp"}})
    rewards.Add(type, int64_t{reward->GetIntOrDefault(Format("Reward{0}", name))} *
                          std::max(row->GetIntOrDefault(Format("AdditionalRewardMul{0}", name)), 0));
  std::vector<Str> names;
  for (const auto& entry : GetByCategory("DungeonRewardsCategory", items))
    for (const Str& name : IES::GetStringArray(*entry, "RewardClassName"))
      if (std::ranges::find(names, name) == names.end()) names.push_back(name);
  for (const Str& name : names) rewards.Add(RewardType::DefaultItem, name, 1);
  return rewards;
}

namespace {

struct UIElement_EntranceInfo final : SystemPopup {
  static constexpr Place kPlace{.Name = "EntranceInfoPopup", .Depth = 2100};
  Use<Label> label_Fee;
  Rows<UISlot_ItemView> grid_AdditionalReward;
  Use<engine::ScrollView> scrollView_Reward;
  Use<GameObject> obj_ResetFee, additionalRewardToggleOn, additionalRewardToggleOff;
  FIELDS(label_Fee, grid_AdditionalReward, scrollView_Reward, obj_ResetFee, additionalRewardToggleOn, additionalRewardToggleOff)

  void Init(const DungeonCategory& category, int32_t dungeonId, bool reEnter) {
    category_.emplace(category);
    dungeonId_ = dungeonId;
    reEnter_ = reEnter;
    dungeonState().UseDungeonAdditionalReward = false;
    Show();
    grid_AdditionalReward.Fill(IconsOf(ExtraRewardOf(category, dungeonId)));
    scrollView_Reward->ToStart();
    Draw();
  }

  void OnClick_Start() {
    Close();
    StartDungeon(dungeonId_, reEnter_);
  }
  void OnClick_AdditionalRewardToggle() {
    bool& isTaken = dungeonState().UseDungeonAdditionalReward;
    if (!isTaken && category_->CurFee() == 0) return Warn(Text(2007));
    isTaken = !isTaken;
    Draw();
  }
  void OnClick_ResetFee() {
    ResetFee(*category_, IfAlive([this] { Draw(); }));
  }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_Start, OnClick_AdditionalRewardToggle, OnClick_ResetFee, OnClick_Close)

 private:
  void OnShown() override {
    Listen(OnDungeonFeeChangedEventHandler, [this] { Draw(); });
  }
  void Draw() {
    SetLabelText(label_Fee, Format("[d9bb82]{0}[-]/[ffffff]{1}[-]", category_->CurFee(), category_->MaxFee));
    SetActive(obj_ResetFee, category_->CurFee() == 0);
    ShowOnly(dungeonState().UseDungeonAdditionalReward ? 0 : 1, additionalRewardToggleOn, additionalRewardToggleOff);
  }

  std::optional<DungeonCategory> category_;
  int32_t dungeonId_ = 0;
  bool reEnter_ = false;
};

// A step of the season's damage.
struct Slot_RankingRewardInfo final : Slot {
  Use<Label> label_title, label_desc;
  Rows<UISlot_ItemView> grid_rewardItem;
  FIELDS(label_title, label_desc, grid_rewardItem)

  void Show(const IESClass& step) {
    Rewards rewards;
    rewards.Add(RewardType::DefaultItem, IES::GetStringIntDictionary(step, "RewardItem", 1));
    std::vector<Str> names;
    for (const RewardInfo& reward : rewards) names.push_back(Format("{0} x{1}", IES::GetName(*reward.Row), reward.Count));
    SetLabelText(label_title, Text(2021, step.GetLongOrDefault("TargetValue")));
    SetLabelText(label_desc, Join(", ", names));
    grid_rewardItem.Fill(IconsOf(rewards));
  }
};

struct DungeonPopupTotalDamageReward final : SystemPopup {
  static constexpr Place kPlace{.Name = "SubjugationDamageRewardInfoPopUp", .Depth = 2100};
  Rows<Slot_RankingRewardInfo> grid_Rewards;
  Use<engine::ScrollView> scrollView_Rewards;
  FIELDS(grid_Rewards, scrollView_Rewards)

  void Init(const Str& category) {
    IES::RowList steps{empty};
    for (const auto& step : GetByCategory("RankingRewards", category))
      if (!IES::GetStringIntDictionary(*step, "RewardItem", 1).empty()) steps.Add(step);
    Show();
    grid_Rewards.Fill(steps, [](Slot_RankingRewardInfo& slot, const Ptr<IESClass>& step) { slot.Show(*step); });
    scrollView_Rewards->ToStart();
  }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_Close)
};

}  // namespace

void EntranceInfoPopup(const DungeonCategory& category, int32_t dungeonId, bool reEnter) {
  Popup<UIElement_EntranceInfo>().Init(category, dungeonId, reEnter);
}
void TotalDamageRewardPopup(int32_t season) {
  for (const auto& row : GetByCategory("Ranking", "RankingDungeon"))
    if (row->GetIntOrDefault("SeasonIdx") == season)
      return Popup<DungeonPopupTotalDamageReward>().Init(row->GetStringOrDefault("TotalDamageReward"));
}
