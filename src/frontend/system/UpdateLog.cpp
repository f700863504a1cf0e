// What a new version of the game brings, until the player has seen enough of it.
#include "engine/Application.h"
#include "engine/PlayerPrefs.h"
#include "frontend/kit/Screen.h"

namespace {

constexpr char kSeen[] = "Version";

struct UIElement_UpdateLog final : UIElement {
  Use<Label> label;
  Use<engine::Toggle> toggle;
  FIELDS(label, toggle)

  void OnClick_Close() {
    Remember();
    Close();
  }
  ACTIONS(OnClick_Close)

 private:
  void OnShown() override {
    if (engine::PlayerPrefs::GetString(kSeen) == engine::Application::Version) return Close();
    SetLabelText(label, engine::Resources::LoadText("UpdateLog/UpdateLog"));
  }
  bool CloseCheck() override { return Remember(), true; }
  void Remember() {
    if (toggle && toggle->Value) engine::PlayerPrefs::SetString(kSeen, engine::Application::Version);
  }
};
SCREEN(UIElement_UpdateLog, "UpdateLog");

}  // namespace
