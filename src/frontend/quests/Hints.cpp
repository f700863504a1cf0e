// Somebody says a few words over the field, without stopping the player. The next one waits until he is done.
#include "frontend/quests/Hints.h"

#include <algorithm>
#include <deque>

#include "engine/Tween.h"
#include "frontend/hud/FieldPlaces.h"
#include "frontend/kit/Portrait.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"

namespace {

struct UIElement_HintPopup final : SystemPopup {
  static constexpr Place kPlace{.Name = "HintPopup", .Depth = 310, .OnBack = Back::Ignore, .IsBelowWindows = true};
  static constexpr float kSeconds = 3, kSecondsEach = 0.05f, kDefaultFontSize = 18;  // at least, and for each letter after the first ones
  Use<engine::Widget> hint;
  Use<engine::Texture> texture_portrait;
  Use<GameObject> Back;
  Use<Label> label_name, label_text;
  FIELDS(hint, texture_portrait, Back, label_name, label_text)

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

  void Update() override {
    const bool isSeen = HasTurn(FieldPlace::Below, this, Back.get());
    SetActive(hint, isSeen && left_ > 0);
    if (!isSeen) {  // whoever comes back reads it from the beginning
      if (left_ > 0) left_ = SecondsFor(label_text->Text);
      return;
    }
    if (left_ > 0) {
      left_ -= engine::Time::deltaTime();
      hint->Alpha = std::min(1.f, left_ / 0.5f);
      return;
    }
    if (messages_.empty()) return Close();
    Set(messages_.front());
    messages_.pop_front();
  }

  static float SecondsFor(const Str& text) {
    constexpr size_t kFirst = 30;
    return kSeconds + kSecondsEach * static_cast<float>(std::max(text.size(), kFirst) - kFirst);
  }
  void Set(const SimpleMsg& message) {
    left_ = SecondsFor(message.Msg);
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

engine::Live<SystemPopup> current;

}  // namespace

void kit::HintPopup(const Str& text, const Str& name, const Str& picture, bool isQuorra, float, int32_t fontSize) {
  if (text.empty()) return;
  current = &Popup<UIElement_HintPopup>();
  Popup<UIElement_HintPopup>().Popup({text, name, picture, isQuorra, fontSize});
}
bool IsHintOpen() { return current && current->IsActive(); }
