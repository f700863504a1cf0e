// What there is to find in the world, chapter by chapter and zone by zone, and what it brings.
#include <algorithm>
#include <tuple>

#include "client/Account/Achievements.h"
#include "client/Session/Client.h"
#include "client/Session/ZoneRequests.h"
#include "client/World/MapFogInventory.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/TryGet.h"
#include "frontend/dots/Dot.h"
#include "frontend/dots/MenuTrees.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/kit/Tabs.h"
#include "frontend/kit/Wait.h"
#include "frontend/maps/Explored.h"
#include "frontend/maps/MapState.h"
#include "frontend/quests/HudQuests.h"
#include "frontend/rules/Descriptions.h"
#include "frontend/rules/World.h"
#include "frontend/windows/UIEvents.h"
#include "wire/Packet/Message/Achievement.h"

using IES::IESClass, IES::IESTableManager::GetClass;
using Packet::Message::PKS_ZC_FIELDACHIEVEMENT_REWARD;

namespace {

struct GoalState {
  Ptr<IESClass> Row;
  Explored Is;
  bool IsRewarded = false;
  bool IsComplete() const { return Is.All > 0 && Is.Found >= Is.All; }
  bool IsReady() const { return IsComplete() && !IsRewarded; }

  explicit GoalState(IESClass& row) : Row(&row), Is(ExploredOf(row)) {
    const auto known = client().Achievements->FindGoal(row.ClassId());
    IsRewarded = known && known->IsRewarded;
  }
  // Goals whose reward can be taken come first, then those that were begun; rewarded ones come last.
  auto Order() const { return std::tuple(IsRewarded ? 3 : IsReady() ? 0 : Is.Found > 0 ? 1 : 2, Row->ClassId()); }
};

struct Slot_FieldAchievement final : Slot {
  Use<Sprite> Sprite_TypeIcon, slider_progress;
  Use<Label> description, value;
  Use<GameObject> obj_RewardAble, obj_RewardUnAble, RedDot, obj_ProgressBtnOn, obj_complete;
  Rows<UISlot_ItemView> grid_reward;
  FIELDS(Sprite_TypeIcon, slider_progress, description, value, obj_RewardAble, obj_RewardUnAble, RedDot, obj_ProgressBtnOn, obj_complete,
         grid_reward)

  Func<void()> Receive, Info, Map;
  void UpdateSlot(const GoalState& goal) {
    const IESClass& row = *goal.Row;
    const FieldGoal kind = GoalOf(row);
    const bool isFog = kind == FieldGoal::MapFog;
    SetLabelText(description, GetDescriptionStringProperty(row, "Description"));
    Sprite_TypeIcon->Name = SignOf(kind);
    slider_progress->Fill = goal.Is.Share();
    const bool isFull = goal.Is.Found >= goal.Is.All;
    const Str count = isFog ? Format("{0:0%}", goal.Is.Share()) : Format("{0}/{1}", goal.Is.Found, goal.Is.All);
    SetLabelText(value, Str(Format("{0}{1}[-]", isFull ? "[FFFFFF]" : "[DEC69A]", count)));
    SetActive(obj_RewardAble, goal.IsReady());
    SetActive(RedDot, goal.IsReady());
    SetActive(obj_RewardUnAble, !goal.IsReady() && !goal.IsRewarded);
    SetActive(obj_complete, goal.IsRewarded);
    SetActive(obj_ProgressBtnOn, !isFog && kind != FieldGoal::FindStatue && kind != FieldGoal::FindDistrictObj);
    Rewards rewards;
    rewards.Add(row);
    grid_reward.Fill(IconsOf(rewards), [](UISlot_ItemView& slot, const Ref<ViewModel::IconViewModel>& icon) {
      slot.Has.IsClickable = false;
      slot.Bind(icon);
    });
  }
  void OnClick_RecieveButton() { Receive(); }
  void OnClick_Info() { Info(); }
  void OnClick_OpenFieldMap() { Map(); }
  ACTIONS(OnClick_RecieveButton, OnClick_Info, OnClick_OpenFieldMap)

 private:
  static const char* SignOf(FieldGoal goal) {
    constexpr const char* kSigns[] = {"icon_home", "icon_quest", "icon_quest", "icon_fellow", "icon_beast",
                                      "icon_herb", "icon_box",   "icon_map",   "icon_skull"};
    return kSigns[static_cast<size_t>(goal)];
  }
};

// One of a goal's targets.
struct Slot_FieldProgress final : Slot {
  Use<engine::Label> Label;
  Use<GameObject> Sprite_Check;
  FIELDS(Label, Sprite_Check)
};

struct UIElement_FieldAchievement final : UIElement, Hears<Str>, Hears<UIEvent_Shortcut>, Hears<UIEvent_TutorialTip> {
  Tabs grid_episodeTab, grid_sceneTab;
  Rows<Slot_FieldAchievement> grid_Achievement;
  Use<engine::ScrollView> scrollView_Achievement, scrollView_progress;
  Use<GameObject> btn_rewardAllAble, btn_rewardAllUnAble, gameObjProgressPopup;
  Rows<Slot_FieldProgress> grid_Progress;
  FIELDS(grid_episodeTab, grid_sceneTab, grid_Achievement, scrollView_Achievement, scrollView_progress, btn_rewardAllAble,
         btn_rewardAllUnAble, gameObjProgressPopup, grid_Progress)

  UIElement_FieldAchievement() { tutorialType = Tutorial::FieldAchievement; }

  // The zone to begin with; without one, that where the player is.
  void On(const Str& zone) override { TargetZone = zone; }
  void On(const UIEvent_Shortcut& event) override {
    if (event.TargetElementName == Object().Name && !event.Shortcut.empty() && IsActive()) ShowZone(event.Shortcut[0]);
  }
  void On(const UIEvent_TutorialTip& event) override {
    if (event.EventType == TutorialTipEventType::ClickFieldAchievementReward) OnClick_AllReciveReward();
  }

  void OnClick_AllReciveReward() {
    if (btn_rewardAllAble->Active())
      Claim([] { return AskZone<PKS_ZC_FIELDACHIEVEMENT_REWARD>(ClientLib::ReqZoneFieldAchievementRewardAll); });
  }
  void OnClick_CloseProgressPopup() { SetActive(gameObjProgressPopup, false); }
  ACTIONS(OnClick_AllReciveReward, OnClick_CloseProgressPopup)

  void SetEpisodeRedDotActive(const Str& name, bool isOn) { grid_episodeTab.SetDot(name, isOn, true); }
  void SetZoneRedDotActive(const Str& name, bool isOn) { grid_sceneTab.SetDot(name, isOn, true); }

 private:
  void OnShown() override;
  void OnHidden() override {
    const auto dots = RedDots();
    const auto menu = dots ? dots->Find("Menu", "FieldAchievement") : nullptr;  // whose own dot stays
    if (menu)
      for (const auto& episode : menu->Children()) dots->UnbindAll(episode.get());
  }
  void Update() override {
    if (std::exchange(mapState().hasToUpdateFieldAchievement, false)) UpdateAchievement();
  }

  void ShowZone(const Str& zone) {
    const auto row = zone.empty() ? nullptr : IES::IESTableManager::TryGetClass("Episode", zone);
    if (row) TargetZone = zone;
    const auto& episodes = grid_episodeTab.All();
    if (episodes.empty()) return;
    const Str episode = row ? row->Category() : episodes.front().Key;
    if (grid_episodeTab.Chosen() == episode) return ShowEpisode(episode);
    grid_episodeTab.Choose(episode);
  }
  void ShowEpisode(const Str& episode);
  void UpdateAchievement();
  void ShowProgress(const IESClass& goal);

  template <class Send>
  void Claim(Send send) {
    if (!IsBusy()) Busy(send, [this](const PKS_ZC_FIELDACHIEVEMENT_REWARD&) { UpdateAchievement(); });
  }

  Str TargetZone;
};
SCREEN(UIElement_FieldAchievement, "FieldAchievement");
DOT(EpisodeDot, UIElement_FieldAchievement, Exists, SetEpisodeRedDotActive(name, on))
DOT(ZoneDot, UIElement_FieldAchievement, Exists, SetZoneRedDotActive(name, on))

void UIElement_FieldAchievement::OnShown() {
  SetActive(gameObjProgressPopup, false);
  if (!IES::IESTableManager::Contains("Episode")) return;
  Listen(client().MapFogInventory->OnMapFogChanged, [this](int32_t zone) {
    if (const auto row = GetClass("Zone", grid_sceneTab.Chosen()); row && row->ClassId() == zone) UpdateAchievement();
  });
  std::vector<TabInfo> episodes;
  for (const Str& episode : IES::IESTableManager::GetTable("Episode")->GetCategoryList()) {
    const IES::RowList parts = IES::IESTableManager::GetByCategory("Episode", episode);
    const auto isLand = [](const auto& part) { return !!IES::IESTableManager::TryGetClass("Zone", part->ClassName()); };
    if (std::ranges::none_of(parts, isLand)) continue;  // told in old lands
    const Str name = TextIn("EpisodeId", episode, "Name");
    episodes.push_back({episode, name.empty() ? episode : name});
  }
  grid_episodeTab.Fill(episodes, IfAlive([this](const Str& episode) { ShowEpisode(episode); }));
  if (const auto dots = RedDots())
    for (const TabInfo& episode : episodes) dots->Bind(dots->Find("Menu", "FieldAchievement", episode.Key), Ref<EpisodeDot>::New(this));
  const Str asked = std::exchange(TargetZone, "");
  ShowZone(asked.empty() || !IES::IESTableManager::TryGetClass("Episode", asked) ? ZoneBuilder::ZoneClassName() : asked);
}

void UIElement_FieldAchievement::ShowEpisode(const Str& episode) {
  std::vector<TabInfo> zones;
  for (const auto& row : IES::IESTableManager::GetByCategory("Episode", episode)) {
    const Str name = IES::GetName(*row);
    zones.push_back({row->ClassName(), name.empty() ? GetZoneName(row->ClassName()) : name});
  }
  grid_sceneTab.Fill(zones, IfAlive([this](const Str&) {
                       UpdateAchievement();
                       scrollView_Achievement->ToStart();
                     }));
  if (const auto dots = RedDots())
    for (const TabInfo& zone : zones) dots->Bind(dots->Find("Menu", "FieldAchievement", episode, zone.Key), Ref<ZoneDot>::New(this));
  const Str target = std::exchange(TargetZone, "");
  const bool isHere = std::ranges::count(zones, target, &TabInfo::Key) > 0;
  if (!zones.empty()) grid_sceneTab.Choose(isHere ? target : zones.front().Key);
}

void UIElement_FieldAchievement::UpdateAchievement() {
  std::vector<GoalState> goals;
  for (const auto& row : GoalsOf(grid_sceneTab.Chosen())) goals.emplace_back(*row);
  std::ranges::sort(goals, {}, &GoalState::Order);
  grid_Achievement.Fill(goals, [this](Slot_FieldAchievement& slot, const GoalState& goal) {
    slot.UpdateSlot(goal);
    slot.Receive = [this, id = goal.Row->ClassId()] {
      Claim([id] { return AskZone<PKS_ZC_FIELDACHIEVEMENT_REWARD>(ClientLib::ReqZoneFieldAchievementReward, id); });
    };
    slot.Info = [this, row = goal.Row] { ShowProgress(*row); };
    slot.Map = [this, row = goal.Row] {
      mapState().OpenZoneMapTabType = GoalOf(*row);
      Close();
      Open("ZoneMap", row->Category());
    };
  });
  ShowOnly(std::ranges::any_of(goals, &GoalState::IsReady) ? 0 : 1, btn_rewardAllAble, btn_rewardAllUnAble);
}

void UIElement_FieldAchievement::ShowProgress(const IESClass& goal) {
  struct Target {
    Str Text;
    bool IsFound;
  };
  std::vector<Target> targets;
  const FieldGoal kind = GoalOf(goal);
  for (const Str& name : TargetsOf(goal)) {
    const bool isFound = IsFound(kind, name) || (kind == FieldGoal::FindNpc && IsFound(FieldGoal::FindStatue, name));
    Str text;
    if (kind == FieldGoal::MainQuest || kind == FieldGoal::SubQuest) {
      if (const auto quest = GetClass("Quest", name)) text = GetQuestFormattedCaption(*quest).Caption;
    } else if (kind == FieldGoal::FindCollectingResource) {
      if (const auto resource = GetClass("CollectingResource", name)) text = IES::GetName(*resource);
    } else {
      text = GetNpcName(name, kind != FieldGoal::FindMonster);
    }
    if (!text.empty()) targets.push_back({text, isFound});
  }
  SetActive(gameObjProgressPopup, true);
  grid_Progress.Fill(targets, [](Slot_FieldProgress& slot, const Target& target) {
    SetLabelText(slot.Label, target.Text);
    SetActive(slot.Sprite_Check, target.IsFound);
  });
  scrollView_progress->ToStart();
}

}  // namespace
