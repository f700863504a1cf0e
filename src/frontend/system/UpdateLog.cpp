#include "frontend/system/UpdateLog.h"

#include <utility>

#include "engine/Application.h"
#include "engine/PlayerPrefs.h"
#include "frontend/kit/Screen.h"

namespace {

constexpr char kSeen[] = "Version";

struct UIElement_UpdateLog final : SystemPopup {
  static constexpr Place kPlace{.Name = "UpdateLog", .Depth = 2000};
  Use<Label> label;
  Use<engine::Toggle> toggle;
  FIELDS(label, toggle)

  // Once: the title comes back after each logout.
  void Show(const Str& text) {
    if (std::exchange(wasShown_, true)) return;
    SetLabelText(label, text);
    if (toggle) toggle->Value = true;  // once is enough, unless the player wants to see it again
    SystemPopup::Show();
  }
  void OnClick_Close() { Close(); }
  ACTIONS(OnClick_Close)

 private:
  void OnHidden() override {
    if (!toggle || !toggle->Value) return;
    engine::PlayerPrefs::SetString(kSeen, engine::Application::Version);
    engine::PlayerPrefs::Save();
  }

  bool wasShown_ = false;
};

}  // namespace

void ShowUpdateLog() {
  const Str text = engine::Resources::LoadText("UpdateLog/UpdateLog");
  if (!text.empty() && engine::PlayerPrefs::GetString(kSeen) != engine::Application::Version) Popup<UIElement_UpdateLog>().Show(text);
}
