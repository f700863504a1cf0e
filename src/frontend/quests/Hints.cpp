// Somebody says a few words over the field, without stopping the player. The next one waits until he is done.
#include <algorithm>
#include <deque>

#include "engine/Tween.h"
#include "frontend/hud/HudState.h"
#include "frontend/kit/Portrait.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/windows/UIGlobal.h"

namespace {

struct UIElement_HintPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "HintPopup", .Depth = 2002, .OnBack = Back::Ignore};
  static constexpr float kSeconds = 3, kDefaultFontSize = 18;
  Use<engine::Panel> Panel_Hint;
  Use<engine::Widget> hint;
  Use<engine::Texture> texture_portrait;
  Use<Label> label_name, label_text;
  FIELDS(Panel_Hint, hint, texture_portrait, label_name, label_text)

  struct SimpleMsg {
    Str Msg, Name, ImgName;
    bool IsQuorra;
    int32_t FontSize;
  };
  void Popup(const SimpleMsg& message) {
    messages_.push_back(message);
    Show();
  }

 private:
  void OnShown() override { SetActive(hint, false); }
  void OnHidden() override {
    if (Object().Active()) return;
    messages_.clear();
    left_ = 0;
  }

  // A hint stands still while the field's own windows are covered or fade.
  void Update() override {
    Panel_Hint->Alpha = UIGlobal::IsOpen("UIWindow_MainUI") && !UIGlobal::IsSomethingOpen() ? hudState().MainUIAlpha : 0;
    if (TimeLinePlayer::IsPlay()) {
      left_ = 0;
      return SetActive(hint, false);
    }
    if (left_ > 0) {
      if (Panel_Hint->Alpha >= 1) left_ -= engine::Time::deltaTime();
      hint->Alpha = std::min(1.f, left_ / 0.5f);
      return;
    }
    if (messages_.empty()) return Close();
    Set(messages_.front());
    messages_.pop_front();
  }

  void Set(const SimpleMsg& message) {
    left_ = kSeconds;
    label_text->FontSize = message.FontSize > 0 ? static_cast<float>(message.FontSize) : kDefaultFontSize;
    SetLabelText(label_name, message.Name);
    SetLabelText(label_text, message.Msg);
    hint->Alpha = 1;
    SetActive(hint, true);
    ShowSpeaker(texture_portrait, message.IsQuorra ? message.ImgName : Str(""), message.IsQuorra ? Str("") : message.ImgName, 250);
  }

  std::deque<SimpleMsg> messages_;
  float left_ = 0;
};

}  // namespace

void kit::HintPopup(const Str& text, const Str& name, const Str& picture, bool isQuorra, float, int32_t fontSize) {
  if (text.empty()) return;
  Popup<UIElement_HintPopup>().Popup({text, name, picture, isQuorra, fontSize});
}
