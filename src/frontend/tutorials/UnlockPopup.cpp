// Tells what is open to the family from now on, one thing after the other. A click leads there.
#include <deque>

#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Ui/Effects.h"
#include "frontend/hud/FieldPlaces.h"
#include "frontend/hud/HudState.h"
#include "frontend/hud/Menu.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/kit/Tables.h"
#include "frontend/quests/EpisodePopup.h"
#include "frontend/tutorials/Tutorials.h"
#include "frontend/windows/OpenUI.h"

namespace {

constexpr int32_t kTipsOfMainUI = 1;
// Seconds. It lies over the target's name, and the chat keeps what it said. What has been read once doesn't come back after a talk.
constexpr float kInSight = 10, kBeforeOthers = 4, kRead = 2;

struct UIElement_UnlockPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "UnlockPopup", .Depth = 320, .OnBack = Back::Ignore, .IsBelowWindows = true};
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
    if (!tip.empty()) return TutorialTipPopup(tip, kTipsOfMainUI);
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
    inSight_ = 0;
    hudState().chatSystemList.push_back({"", Format("[{0}] {1}", name, text), DateTime::Now()});
  }
  void Update() override {
    const bool isSeen = !IsEpisodeDue() && HasTurn(FieldPlace::Above, this, widget.get());
    SetActive(widget, isSeen);
    if (!isSeen) {
      if (inSight_ > kRead) OnClick_Next();
      return;
    }
    inSight_ += engine::Time::deltaTime();
    if (inSight_ > (unlocks_.size() > 1 || HasQueue(FieldPlace::Above) ? kBeforeOthers : kInSight)) OnClick_Next();
  }

  std::deque<Ptr<IES::IESClass>> unlocks_;
  float inSight_ = 0;  // seconds
};

}  // namespace

void kit::UnlockPopup(const Str& unlock) {
  if (unlock.empty()) return;
  LeftTopQuickButtonUnlockEvent(unlock);
  Popup<UIElement_UnlockPopup>().Add(unlock);
}
