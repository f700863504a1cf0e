// What zones need besides tables and comes with the game's data: grounds to walk on, and what goes on in the heads of their NPCs. What the
// data lacks is read from the folder of the game.
#pragma once

#include <utility>
#include <vector>

#include "base/Str.h"

namespace ZoneData {

// In place of what came before.
void Clear();
void AddGround(const Str& scene, const Str& bytes);
bool HasGround(std::string_view scene);
void AddTree(const Str& name, const Str& text);
// The behaviour trees by name, in its order.
std::vector<std::pair<Str, Str>> Trees();

}  // namespace ZoneData
