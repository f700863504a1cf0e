/*
 * Turns one finger on the screen into a walking direction for the hero. Update picks or follows
 * the finger, draws the knob and fills `position`, and Send then turns that push by the camera and
 * hands it to the client's VirtualInput. Whether the stick is held is kept in
 * GameManager::IsDirJoystickActivated and which finger holds it in `finger_`; Take and
 * ResetJoystick set the two together. The functions at the end reach the stick through Inst and do
 * nothing, or give a zero push, when there is none.
 */
#include "frontend/hud/DirJoystick.h"

#include <algorithm>
#include <cmath>

#include "client/Control/SkillInstance.h"
#include "client/Control/VirtualInput.h"
#include "client/Session/Client.h"
#include "engine/Application.h"
#include "engine/Drawing/Camera.h"
#include "engine/Drawing/Casts.h"
#include "engine/Tween.h"
#include "frontend/field/Agent.h"
#include "frontend/field/TouchInputSetting.h"
#include "frontend/field/ZoneBuilder.h"
#include "frontend/hud/HeldButton.h"
#include "frontend/hud/HudState.h"
#include "frontend/hud/UIWindow_Hud.h"
#include "frontend/kit/Screen.h"
#include "frontend/shell/GameManager.h"
#include "frontend/shell/PlayerInput.h"
#include "frontend/widgets/Gestures.h"
#include "frontend/windows/UIEvents.h"

using ClientLib::VirtualInput, engine::Live, engine::Touch, engine::Touches::All, engine::Tween, engine::Vector2, engine::Vector3;
using TouchInputSetting::TouchInputMode;

namespace {

bool IsOverAgent(Vector2 place) {
  const auto camera = engine::Camera::Main();
  const engine::Hit hit = camera ? engine::Cast(camera->RayAt(place), camera->Far) : engine::Hit();
  // The Agent is also looked for above the object that was hit, so a hit on one of its parts
  // counts. Without a camera the hit is empty and the answer is false.
  return hit && hit.What->Object().GetComponentAbove<Agent>();
}

struct UIElement_DirJoystick final : UIElement, Hears<UIEvent_TouchGuide> {
  float minRadius = 30, maxRadius = 40, deadZone = 1;  // of the knob
  float fadeOutAlpha = 0.8f, fadeOutDelay = 1;         // once it is let go
  Use<HeldButton> Btn_Hold;
  Use<engine::Widget> widgetsToFade;
  Use<GameObject> target, obj_tuto;
  engine::Uses<Sprite, 4> sprite_arrow;
  FIELDS(minRadius, maxRadius, deadZone, fadeOutAlpha, fadeOutDelay, Btn_Hold, widgetsToFade, target, obj_tuto, sprite_arrow)

  static inline Live<UIElement_DirJoystick> Inst;
  Vector2 position;

  // Fades only if the stick was held, so Update can call this in each frame of a loading zone
  // without starting the fade anew. It sends nothing itself: the hero stops with the next Send.
  void ResetJoystick() {
    const bool wasHeld = std::exchange(GameManager::IsDirJoystickActivated, false);
    finger_ = HeldButton::kNoFinger;
    position = {};
    target->LocalPosition = {};
    if (wasHeld) Fade(IsDynamic() ? 0 : fadeOutAlpha, IsDynamic() ? 0 : fadeOutDelay);
  }
  void OnChangeTouchInputMode() {
    ResetJoystick();
    // BeginsHere may have moved the object to a finger, so a change of mode brings it back to
    // where Awake found it.
    Object().LocalPosition = home_;
    Object().Active(Mode() != TouchInputMode::NoJoystick);
    SetActive(Btn_Hold, !IsDynamic());  // where it isn't seen, fingers are on the field
    Fade(IsDynamic() ? 0 : fadeOutAlpha, 0);
  }
  // Takes the first touch wherever it began, without asking BeginsHere; Update then follows that
  // finger like any other.
  void On(const UIEvent_TouchGuide& event) override {
    if (event.GuideType == UIEvent_TouchGuide::TouchGuideType::DragJoyStick && !All().empty()) Take(All().front());
  }

 private:
  static TouchInputMode Mode() { return TouchInputSetting::CurrentTouchInputMode(); }
  static bool IsDynamic() { return Mode() == TouchInputMode::DynamicPositioningJoystick; }

  void Awake() override {
    Inst = this;
    home_ = Object().LocalPosition;
    // Lets go and sends at once, so that the stop doesn't wait for another Update. Coming back
    // from the pause does nothing.
    pauses_ = engine::Application::OnPause.Subscribe([this](bool isPaused) {
      if (!isPaused) return;
      ResetJoystick();
      Send();
    });
    OnChangeTouchInputMode();
  }
  void OnShown() override { SetActive(obj_tuto, false); }
  void OnHidden() override {
    ResetJoystick();
    Send();
  }

  void Fade(float alpha, float delay) const { Tween::Begin(widgetsToFade->Object(), Tween::What::Alpha, {alpha}, 0.5f).Delay = delay; }
  void Take(const Touch& touch) {
    finger_ = touch.Finger;
    GameManager::IsDirJoystickActivated = true;
    Fade(1, 0);
  }

  void Update() override {
    // The exchange uses up the request, so one request lets go once. It stands first so that it is
    // cleared even while the zone isn't ready.
    if (std::exchange(hudState().hasToStopJoyStick, false) || !ZoneBuilder::IsReady()) {
      ResetJoystick();
    } else {
      for (const Touch& touch : All())
        if (touch.Phase == Touch::Is::New && BeginsHere(touch)) Take(touch);
      // A finger that is no longer listed counts as lifted, just like one whose phase is Ended.
      const auto touch = std::ranges::find(All(), finger_, &Touch::Finger);
      if (touch == All().end() || touch->Phase == Touch::Is::Ended) {
        if (GameManager::IsDirJoystickActivated) ResetJoystick();
      } else {
        // PushStick fills `position`, which is otherwise only set to zero here; the knob it
        // returns is just for drawing.
        const Vector2 knob = PushStick(position, touch->PlaceOn(Object()), {minRadius, maxRadius, deadZone});
        target->LocalPosition = {knob.x, knob.y, 0};
      }
    }
    // Up, right, down, left: `sprite_arrow` has to be laid out in this order. A push of (0.7, 0.7)
    // lights the first two.
    const bool lit[] = {position.y > 0.01f, position.x > 0.01f, position.y < -0.01f, position.x < -0.01f};
    for (size_t i = 0; i < sprite_arrow.size(); ++i)
      sprite_arrow[i]->Tint = lit[i] ? engine::Color{0.45f, 1, 0.6f, 1} : engine::Color{1, 1, 1, 0.56f};
    Send();
  }

  // Placed by the finger, it comes wherever that touches the field, but not onto agents, which can be touched themselves, and it stays
  // while it is held.
  bool BeginsHere(const Touch& touch) {
    // A touch that began on a widget counts only if that is the stick's own button, so pressing
    // other widgets never moves the stick.
    if (touch.Began) return touch.Began.get() == &Btn_Hold->Object();
    if (!IsDynamic() || GameManager::IsDirJoystickActivated || ClientLib::SkillUsage::IsAimingAtGroundSkill || IsOverAgent(touch.Start))
      return false;
    // Moved before Update asks for the touch's place on this object, so the push is already
    // measured from the new spot.
    Object().Position(engine::Root::Window().ToWorld({touch.Start.x, touch.Start.y, 0}));
    return true;
  }

  // Up is where the camera looks. Once it is let go, or leads a film, the hero is stopped once.
  void Send() const {
    VirtualInput& input = *client().VirtualPlayerInput;
    const bool isHeld = GameManager::IsDirJoystickActivated && !GameManager::IsWatching();
    const auto& last = input.GetDirectionInput();
    // Not held, a zero is sent only while the last direction came from touch and isn't zero yet.
    // So directions from another input mode aren't overwritten, and the stop isn't repeated.
    if (!isHeld && (last.InputMode != VirtualInput::InputMode::TouchMode || last.Dir == Util::Vec2())) return;
    const auto camera = engine::Camera::Main();
    // The camera's right, laid flat on the ground, gives cosine and sine of its turn. If right is
    // (0, 0, -1), cos is 0 and sin is -1, and a push of (0, 1) becomes (1, 0). Without a flat part
    // nothing is turned.
    const Vector3 right = camera ? camera->Object().Rotation() * Vector3{1, 0, 0} : Vector3{1, 0, 0};
    const float flat = std::hypot(right.x, right.z);
    const float cos = flat > 0 ? right.x / flat : 1, sin = flat > 0 ? right.z / flat : 0;
    const Vector2 push = isHeld ? position : Vector2();
    input.SetDirection({push.x * cos - push.y * sin, push.x * sin + push.y * cos}, VirtualInput::InputMode::TouchMode);
  }

  Vector3 home_;
  int32_t finger_ = HeldButton::kNoFinger;
  Subscription pauses_;
};
LAYOUT_CLASS(UIElement_DirJoystick);

}  // namespace

namespace DirJoystick {

// A finger that still lies on the stick doesn't take it again by itself, since Update takes only
// touches that are New.
void Reset() {
  if (UIElement_DirJoystick::Inst) UIElement_DirJoystick::Inst->ResetJoystick();
}
Vector2 Position() { return UIElement_DirJoystick::Inst ? UIElement_DirJoystick::Inst->position : Vector2(); }

}  // namespace DirJoystick

void Hud::OnChangeTouchInputMode() {
  if (UIElement_DirJoystick::Inst) UIElement_DirJoystick::Inst->OnChangeTouchInputMode();
}
