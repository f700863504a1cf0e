// What the family is to do today, and what it gets for that.
#include <algorithm>

#include "client/Account/DailyContents.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Web/ContentsRequests.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Log.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/rules/Descriptions.h"
#include "frontend/windows/OpenUI.h"

using ClientLib::Family::DailyQuestData, IES::IESClass;

namespace {

Rewards RewardsOf(const IESClass& row) {
  Rewards rewards;
  rewards.Add(RewardType::GameMoney, row.GetLongOrDefault("RewardGameMoney"));
  rewards.Add(RewardType::BonusTP, row.GetLongOrDefault("RewardBonusTP"));
  rewards.Add(RewardType::FamilyItem, IES::GetStringIntDictionary(row, "RewardFamilyItems"));
  rewards.Add(RewardType::ItemForJob, IES::GetStringIntDictionary(row, "RewardItems"));
  return rewards;
}

// One of today's quests. By State, those whose reward can be taken come first, and rewarded ones last.
struct Quest {
  Ptr<IESClass> Row;
  int32_t Count = 0;
  bool IsRewarded = false;

  int32_t MaxCount() const { return Row->GetIntOrDefault("MaxCount"); }
  int32_t State() const { return IsRewarded ? 2 : Count < MaxCount() ? 1 : 0; }
  bool CanBeTaken() const { return State() == 0; }
  void Take() const { ReqDailyQuestReward(client(), Row->ClassId()); }
};

// A step of the way to all of them.
struct Step {
  Ptr<IESClass> Row;
  int32_t Needed = 0;
  bool IsRewarded = false, CanBeTaken = false;

  void Take() const { ReqDailyQuestTotalReward(client(), Row->ClassId()); }
};

struct Slot_DailyQuest final : Slot {
  Use<Label> title, description, value;
  Use<engine::Bar> progress;
  One<UISlot_ItemView> reward;
  Use<GameObject> button_reward, button_complete, button_progress, redDot;
  FIELDS(title, description, value, progress, reward, button_reward, button_complete, button_progress, redDot)

  void Show(const Quest& quest) {
    quest_ = quest;
    const int32_t max = quest.MaxCount(), count = std::min(quest.Count, max);
    SetLabelText(title, IES::GetName(*quest.Row));
    SetLabelText(description, GetDescriptionStringProperty(*quest.Row, "Description"));
    SetLabelText(value, Format("[c][{0}]({1}/{2})[-]", count < max ? "D2C8C3" : "FFFFFF", count, max));
    progress->Fill = Share(count, max);
    const IES::RowList rewards = IES::IESTableManager::GetByCategory("DailyQuestReward", quest.Row->ClassName());
    const auto icons = rewards.empty() ? Seq<Ref<ViewModel::IconViewModel>>(empty) : IconsOf(RewardsOf(*rewards[0]));
    SetActive(reward, !icons.empty());
    if (!icons.empty()) reward->Bind(icons[0]);
    ShowOnly(quest.State(), button_reward, button_progress, button_complete);
    SetActive(redDot, quest.CanBeTaken());
  }
  void OnClick_RequestDailyQuestReward() { quest_.Take(); }
  ACTIONS(OnClick_RequestDailyQuestReward)

 private:
  Quest quest_;
};

// Its icons give the reward, once it is reached.
struct Slot_DailyQuestTotalRewardRequestButton final : Slot {
  Use<Label> CountLabel;
  Rows<UISlot_ItemView> ParentGob;
  Use<GameObject> AbleState, UnAbleState, RewardedState, Reddot;
  FIELDS(CountLabel, ParentGob, AbleState, UnAbleState, RewardedState, Reddot)

  void Show(const Step& step) {
    SetLabelText(CountLabel, step.Needed);
    const auto icons = IconsOf(RewardsOf(*step.Row));
    for (const auto& icon : icons)
      icon->ClickCommand = ViewModel::ClickCommand{.Select = [step](ViewModel::IconViewModel&) {
        if (step.CanBeTaken) step.Take();
        return false;
      }};
    ParentGob.Fill(icons, [&](UISlot_ItemView& view, const Ref<ViewModel::IconViewModel>& icon) {
      view.Has.HasTooltip = !step.CanBeTaken;
      view.Bind(icon);
    });
    ShowOnly(step.IsRewarded ? 0 : step.CanBeTaken ? 1 : 2, RewardedState, AbleState, UnAbleState);
    SetActive(Reddot, step.CanBeTaken);
  }
};

struct UIElement_DailyQuest final : UIElement {
  static constexpr float kBar = 232;  // its length
  Rows<Slot_DailyQuest> grid_DailyQuest;
  Use<engine::ScrollView> scrollView_DailyQuest;
  Use<GameObject> Btn_ReceiveAll, obj_receiveallLock;
  Use<Label> label_dailyQuestClearCount, label_dailyQuestTotalCount;
  Use<engine::Bar> slider_DailyQuestClearCount;
  Rows<Slot_DailyQuestTotalRewardRequestButton> steps;
  FIELDS(grid_DailyQuest, scrollView_DailyQuest, Btn_ReceiveAll, obj_receiveallLock, label_dailyQuestClearCount, label_dailyQuestTotalCount,
         slider_DailyQuestClearCount, steps)

  UIElement_DailyQuest() { tutorialType = Tutorial::DailyQuest; }

  void OnShown() override {
    Listen(client().FamilyData->DailyQuestList->OnChangedDailyQuests, [this] { isOutdated_ = true; });
    Draw();
    scrollView_DailyQuest->ToStart();
  }
  void OnClick_ReceiveAll() {
    for (const Quest& quest : Quests())
      if (quest.CanBeTaken()) quest.Take();
  }
  void OnClick_Close() { Close(); }
  void OnClick_TutorialReplay() { OpenUI::Tutorial("DailyQuest", 0, true, true); }
  ACTIONS(OnClick_ReceiveAll, OnClick_Close, OnClick_TutorialReplay)

 private:
  // In the table's order.
  static std::vector<Quest> Quests() {
    std::vector<Quest> quests;
    const auto table = IES::IESTableManager::GetTable("DailyQuest");
    for (const auto& row : table ? table->Rows() : IES::RowList()) {
      if (row->ClassName() == "TotalCount") continue;
      const auto known = client().FamilyData->DailyQuestList->Find(row->ClassId());
      quests.push_back({row, known ? known->Count : 0, known && !known->Rewards.empty()});
    }
    return quests;
  }

  static std::vector<Step> Steps(const DailyQuestData& total) {
    std::vector<Step> steps;
    for (const auto& row : IES::IESTableManager::GetByCategory("DailyQuestReward", "TotalCount")) {
      const auto [number, needed] = Util::StringParserNew::ToIntInt(row->GetStringOrDefault("ClearCount"));
      if (number == 0) engine::Log::Error("dailyQuest Data Check Please");
      const bool isRewarded = total.Rewards.Contains(row->ClassId()) || total.Rewards.Contains(number);
      steps.push_back({row, needed, isRewarded, !isRewarded && total.Count >= needed});
    }
    return steps;
  }

  void Update() override {
    if (std::exchange(isOutdated_, false)) Draw();
  }
  void Draw() {
    std::vector<Quest> quests = Quests();
    std::ranges::stable_sort(quests, {}, [](const Quest& quest) { return std::pair(quest.State(), quest.Row->ClassId()); });
    grid_DailyQuest.Fill(quests, &Slot_DailyQuest::Show);
    const auto total = client().FamilyData->DailyQuestList->TotalClearQuest();
    ShowOnly(!quests.empty() && quests[0].CanBeTaken() ? 0 : 1, Btn_ReceiveAll, obj_receiveallLock);
    if (total) DrawSteps(*total, static_cast<int32_t>(quests.size()));
  }
  void DrawSteps(const DailyQuestData& total, int32_t count) {
    const std::vector<Step> way = Steps(total);
    label_dailyQuestClearCount->Text = Format("{0}", total.Count);
    SetLabelText(label_dailyQuestTotalCount, count);
    slider_DailyQuestClearCount->Fill = Share(total.Count, count);
    steps.Fill(way, &Slot_DailyQuestTotalRewardRequestButton::Show);
    for (size_t i = 0; i < way.size(); ++i)
      steps->Object().Children()[i]->LocalPosition = {kBar * (Share(way[i].Needed, count) - 0.5f), 0, 0};
  }

  bool isOutdated_ = false;
};
HOST_WINDOW(UIWindow_DailyQuest, Normal);
SCREEN(UIElement_DailyQuest, "DailyQuest", "UIWindow_DailyQuest");

}  // namespace
