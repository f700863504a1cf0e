// Taps on the ground.
#pragma once

#include "engine/Math.h"

namespace ZoneEventListener {

// The player goes there, or stops what he is casting.
void OnTouchEnd(engine::Vector3 point);

}  // namespace ZoneEventListener
