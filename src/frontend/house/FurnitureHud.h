// What floats over the furniture of a room.
#pragma once

#include <cstdint>

#include "engine/Math.h"

// Which one the player sees; 20 is outside.
int32_t RoomInSight();
// Where a share of the picture lies for the screens.
engine::Vector3 ToUi(engine::Vector3 viewport);
