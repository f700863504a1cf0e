// Access of the quest components to their player and its other components.
#pragma once

#include <memory>

#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Components::Quest {

// Null while there is no client.
Ptr<IPersistencyClient> PersistencyOf(Ptr<FieldObject> player);
// Names for log lines: "[family]character" and ", f_name:family, c_name:character".
Str NamesOf(Ptr<FieldObject> player);
Str OwnerOf(Ptr<FieldObject> player);

// For callbacks of the service: a component lives as long as its player's object.
std::shared_ptr<FieldObject> Hold(Ptr<FieldObject> player);
template <class T>
std::weak_ptr<T> Later(T& comp) {
  return std::shared_ptr<T>(Hold(comp.Parent()), &comp);
}
// Null once the player has left the zone.
template <class T>
std::shared_ptr<T> Living(const std::weak_ptr<T>& later) {
  auto comp = later.lock();
  return comp && comp->Parent() ? comp : nullptr;
}

}  // namespace ZoneServerLib::Components::Quest
