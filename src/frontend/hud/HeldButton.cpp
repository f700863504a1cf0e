#include "frontend/hud/HeldButton.h"

#include "client/Control/VirtualInput.h"
#include "client/Session/Client.h"
#include "engine/Application.h"
#include "engine/Tween.h"
#include "frontend/kit/Client.h"
#include "frontend/shell/GameManager.h"

using ClientLib::VirtualInput, engine::Tween;

LAYOUT_CLASS(HeldButton);

namespace {

VirtualInput& Virtual() { return *client().VirtualPlayerInput; }

}  // namespace

void HeldButton::Awake() {
  pauses_ = engine::Application::OnPause.Subscribe([this](bool isPaused) {
    if (isPaused) Release();
  });
  if (HeldSign) HeldSign->Object().Active(false);
}

// The client's own handler was there first, so that it has acted by now.
void HeldButton::Bind(ButtonType button) {
  if (button != button_) Release();
  button_ = button;
  presses_.End();
  if (const auto input = Virtual().GetButtonInput(button))
    presses_ = input->OnPressed.Subscribe([this](ButtonType, bool wasPressed, bool isPressed) {
      if (wasPressed != isPressed && IsActive()) Look(isPressed);
    });
}

void HeldButton::Pressed(bool isDown) {
  const auto touch = engine::Touches::Current();
  if (!isDown) {
    if (IsDown() && touch && touch->Finger != finger_) return;  // another one holds it by now
    if (hasChanged_) Update();                                  // a tap within one frame is a press, too
    if (IsDown()) Hold(kNoFinger);
    Look(false);
  } else if (!Accepts || Accepts()) {
    Hold(touch ? touch->Finger : engine::Touch::kMouse);
  }
}

void HeldButton::Hold(int32_t finger) {
  finger_ = finger;
  hasChanged_ = true;
  if (button_ != ButtonType::None) GameManager::IsSkillBtnActivated = IsDown();
  if (HeldSign) HeldSign->Object().Active(IsDown());
}

void HeldButton::Release() {
  if (!IsDown()) return;
  Hold(kNoFinger);
  hasChanged_ = false;
  Virtual().SetButtonPressed(button_, false, VirtualInput::InputMode::TouchMode);
  Look(false);
}

void HeldButton::Update() {
  const bool isHeld = IsDown() && Virtual().CurrentInputMode() == VirtualInput::InputMode::TouchMode;
  if (!hasChanged_ && !isHeld) return;
  hasChanged_ = false;
  if (button_ == ButtonType::None) return;
  if (!TellsChangesOnly || Virtual().IsButtonPressed(button_) != IsDown())
    Virtual().SetButtonPressed(button_, IsDown(), VirtualInput::InputMode::TouchMode);
}

void HeldButton::Look(bool isPressed) {
  if (isPressed == looksPressed_) return;
  looksPressed_ = isPressed;
  const float scale = isPressed ? 0.92f : 1;
  Tween::Begin(*Object().Parent(), Tween::What::Scale, {scale, scale, 1}, 0.08f);
  if (!isPressed || !PressSign) return;
  PressSign->Object().Active(true);
  PressSign->Alpha = 1;
  Tween::Begin(PressSign->Object(), Tween::What::Alpha, {0}, 0.3f);
}
