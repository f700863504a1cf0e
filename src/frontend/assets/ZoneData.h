// What zones need besides tables and comes with the game's data: grounds to walk on, and what goes on in the heads of their NPCs. What the
// data lacks is read from the folder of the game.
#pragma once

#include <utility>
#include <vector>

#include "base/Str.h"

namespace ZoneData {

// Grounds are read when somebody needs them, each from a bundle of its own. From then on: before, they are files.
void UseGrounds();
bool HasGround(std::string_view scene);
// In place of the trees that came before.
void Clear();
void AddTree(const Str& name, const Str& text);
// The behaviour trees by name, in its order.
std::vector<std::pair<Str, Str>> Trees();

}  // namespace ZoneData
