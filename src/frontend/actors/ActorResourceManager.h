// Lends actors what they wear.
#pragma once

#include "frontend/assets/Loads.h"

namespace ActorResourceManager {

// Ahead of need, by keys: "bundle|name".
void ReserveRoot(const Str& key);
void ReserveController(const Str& key);
void ReservePart(const Str& key);
void ReserveAttachment(const Str& key);
bool IsReserveLoading();

// Keeps what was given back with a greater priority.
void Clear(int32_t priority = 50);
// Whatever nobody wears.
void RemoveUnusedAssets();

}  // namespace ActorResourceManager
