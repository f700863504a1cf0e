// The name of a land, as one comes to it.
#include <algorithm>

#include "engine/Tween.h"
#include "frontend/hud/FieldPlaces.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/maps/MapState.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/windows/Fade.h"

namespace {

struct UIElement_EnterZone final : SystemPopup {
  static constexpr Place kPlace{.Name = "EnterZonePopup", .Depth = 330, .OnBack = Back::Ignore, .IsBelowWindows = true};
  Use<GameObject> _window;
  Use<Label> labelZoneName, labelZoneName2;
  float DurTime = 3;
  FIELDS(_window, labelZoneName, labelZoneName2, DurTime)

  void Popup(const Str& zone) {
    left_ = DurTime, waited_ = 0;
    Show();
    SetLabelText(labelZoneName, zone);
    SetLabelText(labelZoneName2, zone);
    engine::Tween::Begin(*_window, engine::Tween::What::Alpha, {1}, 0.5f).From = {0};
  }

 private:
  void Update() override {
    const bool isSeen = HasTurn(FieldPlace::Above, this, _window.get());
    SetActive(_window, isSeen);
    // It comes on arrival or not at all: nobody needs it after a long talk.
    constexpr float kLongestWait = 5, kLongestFrame = .1f;
    if (!isSeen) {
      const bool isArriving = IsDark() || TimeLinePlayer::IsPlay();
      if (!isArriving && (waited_ += std::min(engine::Time::deltaTime(), kLongestFrame)) > kLongestWait) Close();
      return;
    }
    left_ -= engine::Time::deltaTime();
    if (left_ <= 0) Close();
  }
  float left_ = 0, waited_ = 0;
};

}  // namespace

void kit::EnterZonePopup() {
  if (!mapState().zoneName.empty()) kit::Popup<UIElement_EnterZone>().Popup(mapState().zoneName);
}
