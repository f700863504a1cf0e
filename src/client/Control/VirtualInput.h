// The buttons and the stick that all kinds of input press, the automation included.
#pragma once

#include "base/Enum.h"
#include "base/Event.h"
#include "client/Fwd.h"
#include "foundation/Util/Vec2.h"
#include "rules/GameCommon/Enums.h"

namespace ClientLib {

class VirtualInput {
 public:
  ENUM(InputMode, int32_t, JoystickMode, TouchMode, KeyboardMode, AIMode);
  using ButtonType = GameCommon::ButtonType;

  explicit VirtualInput(Client& client) : client_(client) {}

  base::Event<> OnPlayerInput;  // the player, not the automation, takes over

  InputMode CurrentInputMode() const { return mode_; }
  void CurrentInputMode(InputMode mode) { mode_ = mode; }
  double PlayerInputElapsedTime() const { return 0; }
  void SetPlayerInputTimestamp(double time) {}
  void SetDirection(Util::Vec2 dir, InputMode inputMode) {}
  void SetButtonPressed(ButtonType btn, bool pressed, InputMode inputMode) {}
  bool IsButtonPressed(ButtonType button) const { return false; }
  void ResetPressed() {}

 private:
  Client& client_;
  InputMode mode_{};
};

}  // namespace ClientLib
