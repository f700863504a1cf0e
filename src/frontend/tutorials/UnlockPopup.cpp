// Tells what is open to the family from now on, one thing after the other. A click leads there.
#include <deque>

#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Ui/Effects.h"
#include "frontend/hud/HudState.h"
#include "frontend/hud/Menu.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/tutorials/Tutorials.h"
#include "frontend/windows/OpenUI.h"
#include "frontend/windows/UIGlobal.h"

namespace {

struct UIElement_UnlockPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "UnlockPopup", .Depth = 40000, .OnBack = Back::Ignore};
  Use<GameObject> widget;
  Use<engine::Clip> unlockMsg;
  Use<Sprite> SpriteBg, Icon;
  Use<Label> label_Name, label_Msg;
  FIELDS(widget, unlockMsg, SpriteBg, Icon, label_Name, label_Msg)

  void Add(const Str& unlock) {
    const auto row = FindRow("Unlock", unlock);
    if (!row) return;
    unlocks_.push_back(row);
    Show();
    if (unlocks_.size() == 1) Fill();
  }

  void OnClick_Open() {
    const auto row = unlocks_.front();
    const Str tip = row->GetStringOrDefault("UITutorialTip"), screen = row->GetStringOrDefault("OpenUIArg");
    OnClick_Next();
    if (!tip.empty()) return TutorialTipPopup(tip);
    if (!screen.empty()) OpenUI::OpenUIStr(screen);
  }
  void OnClick_Next() {
    unlocks_.pop_front();
    unlocks_.empty() ? Close() : Fill();
  }
  ACTIONS(OnClick_Open, OnClick_Next)

 private:
  void Fill() {
    const IES::IESClass& row = *unlocks_.front();
    const Str name = IES::GetName(row), text = row.GetStringOrDefault("UnlockText");
    SetLabelText(label_Name, Format("[[FF9400]{0}[-]] {1}", name, text));
    SetLabelText(label_Msg, row.GetStringOrDefault("OpenUIArg").empty() ? Text(1734) : Text(1733, name));
    Icon->Name = row.GetStringOrDefault("Icon", "icon_home");
    SpriteBg->Size({label_Name->PrintedSize().x + 118, SpriteBg->Size().y});
    unlockMsg->Play();
    hudState().chatSystemList.push_back({"", Format("[{0}] {1}", name, text), DateTime::Now()});
  }
  // Whatever covers the field covers it, too.
  void Update() override {
    SetActive(widget, UIGlobal::IsOpen("UIWindow_MainUI") && hudState().MainUIAlpha >= 1 && !UIGlobal::IsOpen("UIWindow_Dialog") &&
                          !UIGlobal::IsOpen("UIWindow_Menu") && !UIGlobal::IsOpen("UIWindow_ContentView"));
  }

  std::deque<Ptr<IES::IESClass>> unlocks_;
};

engine::Live<UIElement_UnlockPopup> current;

}  // namespace

void kit::UnlockPopup(const Str& unlock) {
  if (unlock.empty()) return;
  LeftTopQuickButtonUnlockEvent(unlock);
  current = &Popup<UIElement_UnlockPopup>();
  current->Add(unlock);
}
bool IsUnlockOpen() { return current && current->IsActive(); }
