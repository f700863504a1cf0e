// The battle of two teams in the mine: how long it goes on, and who leads.
#include <cmath>
#include <cstdlib>

#include "client/Session/Client.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "engine/Tween.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/Tables.h"
#include "frontend/shell/GameManager.h"

namespace {

struct UIElement_MineScramble final : UIElement {
  UIElement_MineScramble() { TakesTouches = false; }  // the battle goes on below its score
  Use<Label> label_time, label_totalPoint, label_blueTeamPoint, label_redTeamPoint, label_blueTeamUsers, label_redTeamUsers,
      label_myCrystalCount, label_msg;
  Use<engine::Bar> slider;
  Use<engine::Tween> tweenAlpha_start, tweenAlpha_win, tweenAlpha_defeat;
  FIELDS(label_time, label_totalPoint, label_blueTeamPoint, label_redTeamPoint, label_blueTeamUsers, label_redTeamUsers,
         label_myCrystalCount, label_msg, slider, tweenAlpha_start, tweenAlpha_win, tweenAlpha_defeat)

  void OnClick_Close() { GameManager::AskToDungeonEnd(); }
  ACTIONS(OnClick_Close)

 private:
  enum class State : uint8_t { Idle, Running = 2, Finished = 3 };

  void OnShown() override { Clear(); }
  void Update() override {
    const auto& map = client().CurrentFieldMap;
    if (!client().Player || !map) return;
    sinceDrawn_ += engine::Time::deltaTime();
    if (sinceDrawn_ <= 0.5f) return;
    sinceDrawn_ = 0;
    const auto state = static_cast<State>(map->GetIntOrDefault("MineScrambleSequence"));
    if (state == State::Running) {
      DrawTime(static_cast<int32_t>(map->GetOrDefault("PlayTime")));
      DrawPoints(*map);
    } else if (state == State::Finished) {
      ShowResult(*map);
    } else {
      Clear();
    }
    SetLabelText(label_blueTeamUsers, Format("{0}", map->GetIntOrDefault("BlueTeamCount")));
    SetLabelText(label_redTeamUsers, Format("{0}", map->GetIntOrDefault("RedTeamCount")));
  }

  // The last five minutes are called out, and the last five seconds.
  void DrawTime(int32_t left) {
    if (left <= 0) return SetLabelText(label_time, Text(1172));
    const int32_t minutes = left / 60 % 60, seconds = left % 60;
    SetLabelText(label_time, minutes < 1 ? Text(577, seconds) : Text(612, minutes, seconds));
    const bool isLast = minutes < 1 && seconds == 5;
    if (!isLast && (minutes < 1 || minutes > 5 || seconds != 0 || shown_ != State::Running)) return;
    if (std::exchange(calledOut_, left) != left) Tell(isLast ? Text(1171) : Text(1170, minutes));
  }

  void DrawPoints(const ClientLib::FieldMap& map) {
    if (std::exchange(shown_, State::Running) != State::Running) Tell(Text(1173));
    const int32_t blue = map.GetIntOrDefault("BlueTeamWinningPoint"), red = map.GetIntOrDefault("RedTeamWinningPoint");
    slider->Fill = blue + red == 0 ? 0.5f : Share(blue, blue + red);
    SetLabelText(label_blueTeamPoint, Grouped(blue));
    SetLabelText(label_redTeamPoint, Grouped(red));
    SetLabelText(label_totalPoint, Text(1174, std::abs(blue - red)));
    SetLabelText(label_myCrystalCount, Format("{0}", client().Player->GetIntOrDefault("MineScrambleCrystalCount")));
  }

  void ShowResult(const ClientLib::FieldMap& map) {
    if (std::exchange(shown_, State::Finished) == State::Finished) return;
    const int32_t lead = map.GetIntOrDefault("BlueTeamWinningPoint") - map.GetIntOrDefault("RedTeamWinningPoint");
    const int32_t own = client().Player->Faction() == "BlueTeamMine" ? lead : -lead;
    if (own == 0) return Tell(Text(1175));
    Play(own > 0 ? tweenAlpha_win : tweenAlpha_defeat);
  }

  void Tell(const Str& text) {
    SetLabelText(label_msg, text);
    Play(tweenAlpha_start);
  }
  static void Play(const Use<engine::Tween>& tween) {
    tween->Reset();
    tween->Play();
  }
  void Clear() {
    for (const auto* label :
         {&label_time, &label_totalPoint, &label_blueTeamPoint, &label_redTeamPoint, &label_blueTeamUsers, &label_redTeamUsers})
      SetLabelText(*label, "");
    SetLabelText(label_myCrystalCount, "0");
    slider->Fill = 0.5f;
  }

  State shown_{};
  int32_t calledOut_ = 0;  // seconds that were left then
  float sinceDrawn_ = 0;
};
SCREEN(UIElement_MineScramble, "MineScramble", "UIWindow_MineScramble");
HOST_WINDOW(UIWindow_MineScramble, Normal);

}  // namespace
