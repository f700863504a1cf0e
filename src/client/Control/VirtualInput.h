// The buttons and the stick that all kinds of input press, the automation included. How long ago the player gave input
// decides whether the automation may act.
#pragma once

#include <initializer_list>

#include "base/Enum.h"
#include "base/Event.h"
#include "client/Fwd.h"
#include "foundation/Util/Vec2.h"
#include "rules/GameCommon/Enums.h"

namespace ClientLib {

class VirtualInput {
 public:
  // Hardware, the touch screen, the keyboard, the automation.
  ENUM(InputMode, int32_t, JoystickMode, TouchMode, KeyboardMode, AIMode);
  using ButtonType = GameCommon::ButtonType;

  struct ButtonInput {
    ButtonType ButtonInfo{};
    bool prevIsPressed = false, IsPressed = false;
    bool IsTriggered = false;  // pressed just now
    VirtualInput::InputMode InputMode{};
    base::Event<ButtonType, bool, bool> OnPressed;  // was pressed, is pressed; also if that is the same
    base::Event<ButtonType, bool> OnTriggered;

    // Its handlers may press or release the button themselves.
    void SetPressed(bool pressed, VirtualInput::InputMode inputMode);
    void ClearBindings();
  };
  struct DirectionInput {
    Util::Vec2 PrevDir, Dir;
    VirtualInput::InputMode InputMode{};
    base::Event<Util::Vec2, Util::Vec2> OnSet;  // the old direction and the new one
  };

  explicit VirtualInput(Client& client);

  base::Event<> OnPlayerInput;  // the player, not the automation, takes over

  InputMode CurrentInputMode() const { return mode_; }
  void CurrentInputMode(InputMode mode);
  // Since the player's last input, in seconds.
  double PlayerInputElapsedTime() const;
  void SetPlayerInputTimestamp(double time) { playerInputTime_ = time; }

  void SetDirection(Util::Vec2 dir, InputMode inputMode);
  // Nothing is pressed with the button None.
  void SetButtonPressed(ButtonType btn, bool pressed, InputMode inputMode);
  // Uses the button's skill without pressing it.
  void UseButton(ButtonType btn, InputMode inputMode);
  // A tap on the ground.
  void OnDestTouch();
  void ResetPressed();

  bool AnyButtonPressed() const;
  bool AnyButtonTriggeredWithout(std::initializer_list<ButtonType> exceptBtns) const;
  bool IsButtonPressed(ButtonType button) const;
  DirectionInput& GetDirectionInput() { return direction_; }
  // Null for None; InvalidOperationError for other values that are no button.
  Ptr<ButtonInput> GetButtonInput(ButtonType button);
  // Ends all subscriptions to the buttons and the stick.
  void Clear();

 private:
  void Note(InputMode inputMode);

  Client& client_;
  InputMode mode_{};
  double playerInputTime_ = 0;
  DirectionInput direction_;
  ButtonInput buttons_[static_cast<size_t>(ButtonType::Max)];
};

}  // namespace ClientLib
