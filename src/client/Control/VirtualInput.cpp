/*
 * Gathers input of every kind into one set of buttons and one stick, and raises events as they
 * change. SetDirection, SetButtonPressed, UseButton and OnDestTouch pass through Note, which
 * records the time of input other than the automation's and switches the mode before handlers of
 * the button or the stick run. UseButton goes straight to the skill manager and leaves the button
 * states alone.
 */
#include "client/Control/VirtualInput.h"

#include <algorithm>

#include "base/Errors.h"
#include "client/Control/SkillManager.h"
#include "client/Session/Client.h"
#include "client/Session/WorldClock.h"
#include "client/World/FieldObject.h"

namespace ClientLib {

using Util::Vec2;

// The slot at index i gets the button of value i, which GetButtonInput relies on when it indexes
// the array by value.
VirtualInput::VirtualInput(Client& client) : client_(client) {
  int32_t number = 0;
  for (ButtonInput& button : buttons_) button.ButtonInfo = ButtonType{number++};
}

void VirtualInput::ButtonInput::SetPressed(bool pressed, VirtualInput::InputMode inputMode) {
  IsPressed = pressed;
  // Pressed twice in a row, a button is triggered by the first call, and the second call ends that
  // with OnTriggered(false), though the button is still down.
  if (const bool isTriggered = pressed && !prevIsPressed; isTriggered != IsTriggered) {
    IsTriggered = isTriggered;
    OnTriggered(ButtonInfo, isTriggered);
  }
  OnPressed(ButtonInfo, prevIsPressed, IsPressed);
  InputMode = inputMode;
  // Takes IsPressed, not the argument: if a handler released the button meanwhile, keeping true
  // here would stop the next press from triggering.
  prevIsPressed = IsPressed;
}

void VirtualInput::ButtonInput::ClearBindings() {
  OnPressed.Clear();
  OnTriggered.Clear();
}

void VirtualInput::CurrentInputMode(InputMode mode) {
  if (mode == mode_) return;
  mode_ = mode;
  // A change between two of the player's own devices raises this too; further input in the same
  // mode doesn't.
  if (mode != InputMode::AIMode) OnPlayerInput();
}

double VirtualInput::PlayerInputElapsedTime() const { return client_.Clock->Now() - playerInputTime_; }

void VirtualInput::Note(InputMode inputMode) {
  if (inputMode != InputMode::AIMode) playerInputTime_ = client_.Clock->Now();
  CurrentInputMode(inputMode);
}

void VirtualInput::SetDirection(Vec2 dir, InputMode inputMode) {
  Note(inputMode);
  direction_.PrevDir = direction_.Dir;
  direction_.Dir = dir;
  direction_.OnSet(direction_.PrevDir, dir);
  direction_.InputMode = inputMode;
}

void VirtualInput::SetButtonPressed(ButtonType btn, bool pressed, InputMode inputMode) {
  // Looked up first, so that a value that is no button throws before the mode or the time changes.
  // None still counts as input.
  const auto button = GetButtonInput(btn);
  Note(inputMode);
  if (button) button->SetPressed(pressed, inputMode);
}

void VirtualInput::UseButton(ButtonType btn, InputMode inputMode) {
  if (!client_.Player || !client_.Player->IsAlive()) return;
  const auto skill = client_.SkillManager->FindSkillByInputButton(btn);
  if (!skill) return;
  Note(inputMode);
  client_.SkillManager->UseSkillByClassID(skill->ClassId());
}

void VirtualInput::OnDestTouch() { Note(InputMode::TouchMode); }

void VirtualInput::ResetPressed() {
  // Goes past Note: releasing the buttons changes neither the current mode nor the time of the
  // player's last input.
  for (ButtonInput& button : buttons_) button.SetPressed(false, InputMode::AIMode);
}

bool VirtualInput::AnyButtonPressed() const { return std::ranges::any_of(buttons_, &ButtonInput::IsPressed); }

bool VirtualInput::AnyButtonTriggeredWithout(std::initializer_list<ButtonType> exceptBtns) const {
  return std::ranges::any_of(buttons_, [&](const ButtonInput& button) {
    return button.IsTriggered && std::ranges::find(exceptBtns, button.ButtonInfo) == exceptBtns.end();
  });
}

bool VirtualInput::IsButtonPressed(ButtonType button) const {
  return std::ranges::any_of(buttons_, [=](const ButtonInput& each) { return each.ButtonInfo == button && each.IsPressed; });
}

Ptr<VirtualInput::ButtonInput> VirtualInput::GetButtonInput(ButtonType button) {
  if (button == ButtonType::None) return nullptr;
  const auto index = static_cast<size_t>(button);
  if (index >= std::size(buttons_)) throw InvalidOperationError();
  return &buttons_[index];
}

void VirtualInput::Clear() {
  playerInputTime_ = 0;  // a new session's clock may show less than the last one's
  direction_.OnSet.Clear();
  for (ButtonInput& button : buttons_) button.ClearBindings();
}

}  // namespace ClientLib
