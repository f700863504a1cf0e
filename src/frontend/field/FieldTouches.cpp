// What the player touches in the field: people, beasts and things, or the ground that he wants to go to.
#include <utility>
#include <vector>

#include "client/Control/PlayerInput.h"
#include "client/Session/Client.h"
#include "engine/Drawing/Casts.h"
#include "engine/Ui/Layout.h"
#include "engine/Ui/Touch.h"
#include "frontend/effects/SkillAreaIndicator.h"
#include "frontend/field/Agent.h"
#include "frontend/field/TestCamera.h"
#include "frontend/field/TouchInputSetting.h"
#include "frontend/field/ZoneEventListener.h"
#include "frontend/kit/Client.h"
#include "frontend/movies/TimeLinePlayer.h"
#include "frontend/shell/GameManager.h"

using namespace engine;

class FieldTouches final : public Component {
  void Awake() override { TouchInputSetting::LoadTouchInputSetting(); }

  void Update() override {
    const std::vector<Touch>& touches = Touches::All();
    // Once a second finger is down this stays set until the list is empty, so the last finger of a
    // pinch doesn't end as a click.
    if (touches.empty()) isGesture_ = false;
    if (touches.size() > 1) isGesture_ = true;  // until all fingers are up
    // A quick tap has ended when it is first seen.
    const bool isNew = !std::exchange(isKnown_, !touches.empty() && touches.front().Phase != Touch::Is::Ended);
    // These checks come after isKnown_ is updated, so a touch first seen while input is blocked no
    // longer counts as new when the block ends.
    if (touches.size() != 1 || isGesture_ || !client().Player || !client().Player->IsAlive() || !IsInputActive(client())) return;
    const Touch& touch = touches.front();
    const bool isOnUi = touch.Began || touch.Over();
    if (!isOnUi && !SkillAreaIndicator::IsShown() && !TimeLinePlayer::IsPlay()) Touched(touch, isNew);
    if (touch.Phase == Touch::Is::Ended) isOnGround_ = false;
  }

  void Touched(const Touch& touch, bool isNew) {
    const auto camera = TestCamera::Eye();
    // Without a camera the hit stays empty, and the next line returns.
    const Hit hit = camera ? Cast(camera->RayAt(touch.Place), camera->Far) : Hit();
    if (!hit || GameManager::IsDirJoystickActivated || GameManager::IsSkillBtnActivated) return;
    const bool isUp = touch.Phase == Touch::Is::Ended;
    const auto agent = hit.What->Object().GetComponentAbove<Agent>();
    if (agent && !agent->Info->IgnoreTargeting()) {
      // A figure is clicked by the finger's release over it, wherever the finger first came down.
      if (isUp) agent->OnClick();
      return;
    }
    // An agent that ignores targeting passes this check and the next, and the point hit on it is
    // handled like ground.
    if (!agent && hit.What->Object().Layer != kGroundLayer) return;
    if (!agent && TouchInputSetting::CurrentTouchInputMode() == TouchInputSetting::TouchInputMode::DynamicPositioningJoystick) return;
    // Set only on the first frame of a touch, so a finger that slides here from a figure doesn't
    // send the player walking. A tap that is first seen when already ended is both new and up, and
    // passes both lines at once.
    if (isNew) isOnGround_ = true;
    if (isUp && isOnGround_) ZoneEventListener::OnTouchEnd(hit.Point);
  }

  bool isKnown_ = false, isOnGround_ = false, isGesture_ = false;
};
LAYOUT_CLASS(FieldTouches);
