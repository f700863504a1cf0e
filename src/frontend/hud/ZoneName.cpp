// The name of a land, as one comes to it.
#include "engine/Tween.h"
#include "frontend/kit/Screen.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/maps/MapState.h"

namespace {

struct UIElement_EnterZone final : SystemPopup {
  static constexpr Place kPlace{.Name = "EnterZonePopup", .Depth = 2301, .OnBack = Back::Ignore};
  Use<GameObject> _window;
  Use<Label> labelZoneName, labelZoneName2;
  float DurTime = 3;
  FIELDS(_window, labelZoneName, labelZoneName2, DurTime)

  void Popup(const Str& zone) {
    Show();
    SetLabelText(labelZoneName, zone);
    SetLabelText(labelZoneName2, zone);
    engine::Tween::Begin(*_window, engine::Tween::What::Alpha, {1}, 0.5f).From = {0};
  }

 private:
  void Update() override {
    seen_ += engine::Time::deltaTime();
    if (seen_ > DurTime) Close();
  }
  void OnHidden() override { seen_ = 0; }
  float seen_ = 0;  // seconds
};

}  // namespace

void kit::EnterZonePopup() {
  if (!mapState().zoneName.empty()) kit::Popup<UIElement_EnterZone>().Popup(mapState().zoneName);
}
