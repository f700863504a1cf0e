// Scenes: layouts below content/scenes, each below an object of its name. Without a file the stand-in takes its place.
#pragma once

#include <vector>

#include "base/Event.h"
#include "base/Promise.h"
#include "engine/Scene.h"

namespace engine {
struct Asset;
}

namespace engine::Scenes {

extern Str Folder;

// Promises of changes resolve in the next frame at the earliest; then the objects are there, or gone.
//
// Beside the others, or in place of all but "Main" and what survives. `from` is its thing out of a bundle; null: the game's own scene.
Promise<> Load(const Str& name, bool isBeside = true, const Ref<Asset>& from = nullptr);
// Absent if it isn't loaded.
Promise<> Unload(const Str& name);
// Raises OnFreeUnused, on which caches drop what nobody uses.
Promise<> FreeUnused();
extern Event<> OnFreeUnused;

bool IsLoaded(std::string_view name);
std::vector<Str> Loaded();  // in the order in which they came
// The object above all of the scene's objects; null if it isn't loaded.
Ptr<GameObject> Find(std::string_view name);

}  // namespace engine::Scenes
