// Whether the player goes where he taps, or steers with the stick on the screen.
#pragma once

#include <cstdint>

#include "base/Enum.h"

namespace TouchInputSetting {

ENUM(TouchInputMode, int32_t, JoystickWithClickToMove, Joystick, DynamicPositioningJoystick, NoJoystick, Invalid);

// Kept on the device.
TouchInputMode CurrentTouchInputMode();
void CurrentTouchInputMode(TouchInputMode mode);
void LoadTouchInputSetting();

}  // namespace TouchInputSetting
