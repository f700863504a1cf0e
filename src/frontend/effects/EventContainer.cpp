#include "frontend/effects/EventContainer.h"

namespace EventContainer {

Ptr<EventPlayer> AddComponent(const Str&) { return nullptr; }
Ptr<EventPlayer> CreateEffect(const Str&, Ptr<engine::GameObject>, bool, const Str&, Ptr<Actor>, engine::Vector3, engine::Vector3,
                              engine::Vector3) {
  return nullptr;
}
void RemoveEvent(const Str&) {}

}  // namespace EventContainer
