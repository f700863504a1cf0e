// The figures of the field's objects.
#pragma once

#include <cstdint>

namespace Actors {

// It turns to the player, if it does that, and moves as one who talks; until it's told that it doesn't any more.
void Talk(int32_t handle, bool isTalking);

}  // namespace Actors
