// The stick on the screen, as others need it. Without one nothing happens.
#pragma once

#include "engine/Math.h"

namespace DirJoystick {

// Lets go of it, whatever the player's finger does.
void Reset();
// How far it is pushed, to the right and up: the length is 1 at its rim.
engine::Vector2 Position();

}  // namespace DirJoystick
