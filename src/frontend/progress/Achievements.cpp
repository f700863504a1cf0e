// What the family has achieved, kind by kind, and the level that it earns with that.
#include "client/Account/Achievements.h"

#include <algorithm>

#include "base/Text.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/assets/Icons.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/rules/Descriptions.h"
#include "frontend/rules/Levels.h"
#include "frontend/rules/Names.h"
#include "frontend/session/Events.h"

using IES::IESClass, IES::IESTableManager::GetByCategory;

namespace {

enum class State : uint8_t { UnAbleToReward, AbleToReward, AllRewarded };

// An achievement with the step that the family is at.
struct Achievement {
  Ptr<IESClass> Row, Reward;
  int32_t Value = 0, MaxCount = 0;
  State Is{};
};

// Null without a reward.
std::optional<Achievement> AchievementOf(const Ptr<IESClass>& row) {
  const IES::RowList steps = GetByCategory("AchievementReward", row->ClassName());
  if (steps.empty()) return {};
  const auto known = client().Achievements->Find(row->ClassId());
  const int32_t step = known ? known->Level + (known->IsComplete ? 1 : 0) : 1;
  Achievement found{
      .Row = row, .Reward = steps[std::clamp(step, 1, static_cast<int32_t>(steps.size())) - 1], .Value = known ? known->Value : 0};
  found.MaxCount = found.Reward->GetIntOrDefault("Value");
  found.Is = step > std::ssize(steps) ? State::AllRewarded : found.Value >= found.MaxCount ? State::AbleToReward : State::UnAbleToReward;
  // A quest is done or it isn't.
  if (row->Category() == "Quest") {
    found.Value = found.Value >= found.MaxCount ? 1 : 0;
    found.MaxCount = 1;
  }
  return found;
}

struct UISlot_AchievementSlotView final : Slot {
  Use<Label> AchievementName, Discription, Label_Count, RewardLabel, Label_RewardFamilyPoint, Label_RewardBonusTp;
  Use<engine::Bar> Slider;
  Use<GameObject> GObj_RewardFamilyPoint, GObj_RewardBonusTp, GObj_RewardCharacterTitle, GObj_CompleteMask, RewardButtonObj,
      GObj_RewardUnAble, RedDot;
  Use<UISlot_ItemView> GObj_ItemView;
  FIELDS(AchievementName, Discription, Label_Count, RewardLabel, Label_RewardFamilyPoint, Label_RewardBonusTp, Slider,
         GObj_RewardFamilyPoint, GObj_RewardBonusTp, GObj_RewardCharacterTitle, GObj_CompleteMask, RewardButtonObj, GObj_RewardUnAble,
         RedDot, GObj_ItemView)

  void Show(const Achievement& shown) {
    shown_ = shown;
    const IESClass& reward = *shown.Reward;
    SetLabelText(AchievementName, IES::GetName(*shown.Row));
    SetLabelText(Discription, Replace(shown.Row->GetStringOrDefault("Description"), "{n}", Format("{0}", reward.GetIntOrDefault("Value"))));
    SetLabelText(Label_Count, Format("{0} / {1}", shown.Value, shown.MaxCount));
    Slider->Fill = Share(shown.Value, shown.MaxCount);

    const auto amount = [&](const char* column, const Use<GameObject>& part, const Use<Label>& label) {
      SetActive(part, reward.GetIntOrDefault(column) > 0);
      SetLabelText(label, Grouped(reward.GetIntOrDefault(column)));
    };
    amount("FamilyPoint", GObj_RewardFamilyPoint, Label_RewardFamilyPoint);
    amount("RewardBonusTP", GObj_RewardBonusTp, Label_RewardBonusTp);
    title_ = IES::IESTableManager::GetClass("CharacterTitle", reward.GetStringOrDefault("CharacterTitle"));
    SetActive(GObj_RewardCharacterTitle, !!title_);
    Rewards items;
    items.Add(RewardType::FamilyItem, IES::GetStringIntDictionary(reward, "RewardFamilyItems"));
    SetActive(GObj_ItemView, !title_ && !items.empty());
    if (!items.empty()) GObj_ItemView->Bind(IconOf(RewardInfo{items[0].Type, 0, items[0].Row}));

    constexpr int32_t kCaptions[] = {TextId(1903), TextId(1667), TextId(140)};
    SetLabelText(RewardLabel, Text(kCaptions[static_cast<size_t>(shown.Is)]));
    SetActive(GObj_RewardUnAble, shown.Is == State::UnAbleToReward);
    SetActive(RewardButtonObj, shown.Is == State::AbleToReward);
    SetActive(RedDot, shown.Is == State::AbleToReward);
    SetActive(GObj_CompleteMask, shown.Is == State::AllRewarded);
  }
  void OnClick_RewardRequest() { ReqAchievementReward(client(), {shown_.Row->ClassId()}, false); }
  void OnClick_FamilyPoint() { Tell("FamilyExp", "FamilyPoint"); }
  void OnClick_BonusTp() { Tell("TP", "RewardBonusTP"); }
  void OnClick_Title() {
    const Str bonuses = GetCPDescriptionBracket(IES::GetStringIntDictionary(*title_, "CP"));
    ItemInfoPopup(Format("{0} : {1}", Text(1280), IES::GetName(*title_)),
                  Format("{0}\n{1}", title_->GetStringOrDefault("Description"), bonuses), Object().Position());
  }
  ACTIONS(OnClick_RewardRequest, OnClick_FamilyPoint, OnClick_BonusTp, OnClick_Title)

 private:
  void Tell(const char* property, const char* column) {
    ItemInfoPopupPropertyType(property, Grouped(shown_.Reward->GetIntOrDefault(column)), Object().Position());
  }

  Achievement shown_;
  Ptr<IESClass> title_;
};

struct UIElement_AchievementView final : UIElement {
  Rows<UISlot_AchievementSlotView> grid;
  Use<engine::ScrollView> scrollView;
  Use<engine::Texture> Texture_FamilyLevel;
  Use<Label> Label_FamilyLevel, Label_FamilyPoint, Label_CurrentLevel, Label_NextLevel;
  Use<engine::Bar> Slider_FamilyPoint;
  Use<GameObject> WhenAbleToGetAllRewards, WhenUnAbleToGetAllRewards;
  FIELDS(grid, scrollView, Texture_FamilyLevel, Label_FamilyLevel, Label_FamilyPoint, Label_CurrentLevel, Label_NextLevel,
         Slider_FamilyPoint, WhenAbleToGetAllRewards, WhenUnAbleToGetAllRewards)

  UIElement_AchievementView() {
    UIContentName = ViewModel::UIContentName::Achievement;
    tutorialType = Tutorial::Achievement;
  }
  void OnChangedCurrentTab(const Str& tab) override {
    category_ = tab;
    Draw();
    scrollView->ToStart();
  }
  void Click_RewardAll() {
    Seq<int32_t> ids{empty};
    for (const Achievement& each : Achievements())
      if (each.Is == State::AbleToReward) ids.Add(each.Row->ClassId());
    if (!ids.empty()) ReqAchievementReward(client(), ids, true);
  }
  ACTIONS(Click_RewardAll)

 private:
  void OnShown() override {
    Draw();
    Listen(OnRewardedAchievement, [this](const AchievementRewardArg&) { isOutdated_ = true; });
  }
  void Update() override {
    if (std::exchange(isOutdated_, false)) Draw();
  }

  // Achievements whose reward can be taken come first, rewarded ones last.
  std::vector<Achievement> Achievements() const {
    std::vector<Achievement> found;
    for (const auto& row : GetByCategory("Achievement", category_))
      if (const auto achievement = AchievementOf(row)) found.push_back(*achievement);
    constexpr int32_t kRanks[] = {1, 0, 2};
    std::ranges::stable_sort(found, {},
                             [&](const Achievement& each) { return std::pair(kRanks[static_cast<size_t>(each.Is)], each.Row->ClassId()); });
    return found;
  }
  void Draw() {
    const auto achievements = Achievements();
    grid.Fill(achievements, &UISlot_AchievementSlotView::Show);
    ShowOnly(!achievements.empty() && achievements[0].Is == State::AbleToReward ? 0 : 1, WhenAbleToGetAllRewards,
             WhenUnAbleToGetAllRewards);

    const uint64_t exp = client().FamilyData->FamilyPoint;
    const int32_t level = GetFamilyLevel(exp), done = GetExpInLevel("FamilyExp", level, static_cast<int32_t>(exp)),
                  whole = GetSectionExp("FamilyExp", level);
    SetLabelText(Label_FamilyLevel, level);
    SetIcon(Texture_FamilyLevel, GetTeamLevelIcon(level));
    SetLabelText(Label_FamilyPoint, Format("{0} / {1}", Grouped(done), Grouped(whole)));
    Slider_FamilyPoint->Fill = Share(done, whole);
    SetLabelText(Label_CurrentLevel, GetFamilyEffects(level));
    SetLabelText(Label_NextLevel, GetFamilyEffects(level + 1));
  }

  Str category_ = "";
  bool isOutdated_ = false;
};
SCREEN(UIElement_AchievementView, "Achievement");

}  // namespace
