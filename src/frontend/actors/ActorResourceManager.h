// Lends actors what they wear, by keys: "bundle|name". What comes back waits for the next one, longer than a short absence.
//
//   if (ActorResourceManager::StateOf(Kind::Part, key) == LoadState::Completed) hat = ActorResourceManager::Take(Kind::Part, key);
//   ...
//   ActorResourceManager::Return(hat, priority);
#pragma once

#include "engine/Scene.h"
#include "frontend/assets/Loads.h"

namespace ActorResourceManager {

// Objects are copied for each actor that takes one, the others are shared.
ENUM(Kind, uint8_t, Root, Part, Attachment, Controller, Texture);

struct Stock;
// A thing that an actor has taken, until he returns it.
struct Lent {
  Ref<Stock> From;
  engine::Live<engine::GameObject> Object;
  Ref<engine::Asset> Asset;
  explicit operator bool() const { return static_cast<bool>(From); }
};

// Asks for it, if nobody has. "Not found" holds until Clear.
LoadState StateOf(Kind kind, const Str& key);
// None as long as it isn't Completed. An object is switched on.
Lent Take(Kind kind, const Str& key);
// The greatest priority of what lies there unused decides whether a key outlives a Clear. None changes nothing.
void Return(Lent& lent, int32_t priority = 0);

void Reserve(Kind kind, const Str& key);  // ahead of need
bool IsReserveLoading();

// Drops what was given back with that priority or a lower one. Things that are worn stay until they are given back.
void Clear(int32_t priority = 50);
// Drops all that nobody wears.
void RemoveUnusedAssets();

struct Counts {
  size_t Keys = 0;
  int32_t Copies = 0, Unused = 0;
};
Counts CountsOf(Kind kind);

}  // namespace ActorResourceManager
