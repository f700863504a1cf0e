// The cover under which the player waits for an answer, and one that keeps touches away for a moment.
#include <algorithm>

#include "engine/Tween.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/system/ShownPopups.h"

namespace {

struct UIElement_LoadingPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "LoadingPopup", .Depth = 2020, .OnBack = Back::Blocked};
  Use<Label> Label_BigText, Label_SimpleText;
  Use<Sprite> Sprite_Background;
  Use<engine::Tween> Seen;  // touches are kept away at once, but what is answered soon shows nothing
  engine::Color Color_DefaultBackground, Color_InvisibleBackground;
  FIELDS(Label_BigText, Label_SimpleText, Sprite_Background, Seen, Color_DefaultBackground, Color_InvisibleBackground)

  void Open(const Waiting& how) {
    seconds_ = how.Seconds;
    SetLabelText(Label_BigText, how.IsLarge ? how.Text : Str(""));
    SetLabelText(Label_SimpleText, how.IsLarge ? Str("") : how.Text);
    Sprite_Background->Tint = how.IsClear ? Color_InvisibleBackground : Color_DefaultBackground;
    Show();
  }

 private:
  void OnShown() override {
    Seen->Play();
    Seen->Reset();
  }
  void Update() override {
    seconds_ -= engine::Time::deltaTime();
    if (seconds_ >= 0) return;
    Popups::Current().GiveUp();
    Confirm(Text(1121));
  }
  float seconds_ = 0;
};

struct UIElement_NonTouchPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "NonTouchPopup", .OnBack = Back::Blocked};
  static constexpr float kLongest = 3;

  void Open(float seconds) {
    seconds_ = std::min(seconds, kLongest);
    Show();
  }

 private:
  void Update() override {
    seconds_ -= engine::Time::deltaTime();
    if (seconds_ < 0) Close();
  }
  float seconds_ = 0;
};

}  // namespace

void ShownPopups::ShowCover(bool isShown) {
  if (!isShown) Popup<UIElement_LoadingPopup>().Close();
}
void ShownPopups::ShowWaiting(const Waiting& how) { Popup<UIElement_LoadingPopup>().Open(how); }

void kit::NonTouchPopup(float seconds) { Popup<UIElement_NonTouchPopup>().Open(seconds); }
