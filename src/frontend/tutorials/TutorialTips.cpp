// Bubbles that point at parts of the screens, rows of "UITutorialTip". Simple tips come with their screen until they are clicked; a focus
// tip has the screen to itself.
#include <algorithm>

#include "client/Account/FamilyInfo.h"
#include "client/Control/AutoMode.h"
#include "client/Control/PlayerInput.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/kit/LabelColor.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/rules/World.h"
#include "frontend/tutorials/TutorialSlots.h"
#include "frontend/tutorials/Tutorials.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIEvents.h"
#include "frontend/windows/UIGlobal.h"

using IES::IESClass;

namespace {

bool IsHiddenHere(const IESClass& tip) { return tip.GetBoolOrDefault("HideInTown") && ZoneBuilder::IsTown(); }
// There must be something to learn, and it must be open to the family.
bool IsWanted(const IESClass& tip) {
  const auto& family = *client().FamilyData;
  const Str tutorial = tip.GetStringOrDefault("CheckTutorial"), unlock = tip.GetStringOrDefault("CheckUnlock");
  return !(tutorial.empty() && unlock.empty()) && (tutorial.empty() || !family.GetBool(tutorial)) &&
         (unlock.empty() || family.GetOrDefault(unlock, 0) > 0);
}

void RaiseTipEvent(const Str& key) {
  using enum TutorialTipEventType;
  TutorialTipEventType type;
  if (!TryParseEnum(key, type) || type == None || type == ClickMenuDungeon) return;
  const bool isOfMainUI = type == ClickMenu || type == ClickInventoryQuickBtn || type == ClickJobQuickBtn;
  SendTo(isOfMainUI                            ? "UIWindow_MainUI"
         : type == ClickFieldAchievementReward ? "UIWindow_ContentView"
                                               : "UIWindow_Menu",
         UIEvent_TutorialTip{type});
}

struct UIElement_TutorialTip final : SystemPopup {
  static constexpr Place kPlace{.Name = "TutorialTip", .Depth = 2245, .OnBack = Back::Ignore};
  Use<GameObject> Transform_RootMainUI, Transform_RootSyspopup, Transform_RootContentUI;
  FIELDS(Transform_RootMainUI, Transform_RootSyspopup, Transform_RootContentUI)

  void Popup(const Str& name, bool isSure, TipsOf screen) {
    const auto row = Find(name) ? nullptr : FindRow("UITutorialTip", name);
    if (!row || IsHiddenHere(*row) || !(isSure || IsWanted(*row))) return;
    Show();
    AddSlot(*row, screen);
  }
  void CheckAndOpenTutorialTips(TipsOf screen) {
    const IES::RowList rows = IES::IESTableManager::GetByCategory("UITutorialTip", "SimpleTip");
    for (const auto& row : rows) {
      if (ScreenOf(*row) != screen || Find(row->ClassName()) || IsHiddenHere(*row) || !IsWanted(*row)) continue;
      Show();
      AddSlot(*row, screen);
    }
  }
  void CloseTips(TipsOf screen) {
    Remove([screen](const Tip& tip) { return tip.screen == screen; });
  }

 private:
  struct Tip {
    Ptr<IESClass> row;
    TipsOf screen;
    engine::Live<UISlot_TutorialTip> slot;
    bool IsFocus() const { return row->Category() == "FocusTip"; }
  };

  static TipsOf ScreenOf(const IESClass& row) {
    const Str name = row.GetStringOrDefault("ShowingContent");
    return name == "MainUI" ? TipsOf::MainUI : name == "BarrackMain" ? TipsOf::BarrackMain : TipsOf::Nothing;
  }
  const Tip* Find(const Str& name) const {
    for (const Tip& tip : tips_)
      if (tip.row->ClassName() == name) return &tip;
    return nullptr;
  }

  void AddSlot(IESClass& row, TipsOf screen) {
    const Tip tip{&row, screen, nullptr};
    if (tip.IsFocus()) {
      Remove([](const Tip&) { return true; });
      Show();
      if (IsAutoModeActive()) {
        client().AutoPlay->Stop();
        StopInputMoving(client());
      }
    }
    const Str layer = row.GetStringOrDefault("UILayer");
    const auto& root = layer == "UIMain" ? Transform_RootMainUI : layer == "UI" ? Transform_RootContentUI : Transform_RootSyspopup;
    auto& slot = engine::Make<UISlot_TutorialTip>(*root);
    slot.SetSlot(row, layer == "UIMain", IfAlive([this, name = row.ClassName()] { OnSlotClicked(name); }));
    tips_.push_back({&row, screen, &slot});
    Refresh();
  }

  template <class F>
  void Remove(F isGone) {
    std::erase_if(tips_, [&](const Tip& tip) {
      if (!isGone(tip)) return false;
      if (tip.slot) tip.slot->Object().DestroyLater();
      return true;
    });
    Refresh();
  }

  // Only the newest group points at its parts. A focus tip is to be dealt with first.
  void Refresh() {
    int32_t group = 0;
    OnBack = Back::Ignore;
    for (const Tip& tip : tips_) {
      group = std::max(group, tip.slot->GatheringNumber);
      if (tip.IsFocus()) OnBack = Back::Blocked;
    }
    for (const Tip& tip : tips_) tip.slot->SetActiveSlotPoint(tip.slot->GatheringNumber == group);
    if (tips_.empty()) Close();
  }

  void OnSlotClicked(const Str& name) {
    const Tip* found = Find(name);
    if (!found) return;
    const Ptr<IESClass> row = found->row;
    const TipsOf screen = found->screen;
    if (const Str tutorial = row->GetStringOrDefault("StartTutorialKey"); !tutorial.empty()) {
      Ask(Format("[{0}{1}[-]]\n{2}", GetColorTag(LabelColorType::SkyBlue), IES::GetName(*row), Text(2119)), Text(718),
          [tutorial] { OpenUI::Tutorial(tutorial); });
    } else {
      RaiseTipEvent(row->GetStringOrDefault("TouchEvent"));
    }
    if (const Str next = row->GetStringOrDefault("NextTip"); !next.empty()) Popup(next, true, screen);
    if (const Str done = row->GetStringOrDefault("CompleteTutorial"); row->Category() == "SimpleTip" && !done.empty())
      CompleteTutorial(done);
    Remove([row](const Tip& tip) { return tip.row == row; });
  }

  void Update() override {
    if (std::ranges::any_of(tips_, [](const Tip& tip) { return tip.slot->IsLost; }))
      Remove([](const Tip& tip) { return tip.slot->IsLost; });
  }
  void OnHidden() override {
    if (Object().Active()) return;  // something else has all of the screen for a while
    for (const Tip& tip : std::exchange(tips_, {}))
      if (tip.slot) tip.slot->Object().DestroyLater();
  }

  std::vector<Tip> tips_;
};

}  // namespace

void TutorialTipPopup(const Str& tip, bool isSure) { Popup<UIElement_TutorialTip>().Popup(tip, isSure, TipsOf::MainUI); }
void OpenTutorialTips(TipsOf screen) { Popup<UIElement_TutorialTip>().CheckAndOpenTutorialTips(screen); }
void CloseTutorialTips(TipsOf screen) { Popup<UIElement_TutorialTip>().CloseTips(screen); }
