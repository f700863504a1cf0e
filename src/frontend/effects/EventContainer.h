// Holds all event players.
#pragma once

#include "frontend/effects/EventPlayer.h"

namespace EventContainer {

// "Effect", "ForceEvent", "Delete", "CameraShake_Movie". Null if there is no such kind.
Ptr<EventPlayer> AddComponent(const Str& kind);
// An effect of cutscenes and tools, which steps itself.
Ptr<EventPlayer> CreateEffect(const Str& name, Ptr<engine::GameObject> parent, bool attach, const Str& handle, Ptr<Actor> actor,
                              engine::Vector3 position, engine::Vector3 rotation, engine::Vector3 scale);
// All with that handle, of all actors, but for one.
void RemoveEvent(const Str& handle, Ptr<const EventPlayer> except = nullptr);

}  // namespace EventContainer
