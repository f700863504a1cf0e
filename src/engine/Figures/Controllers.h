// Controllers as things out of bundles, and those that take the place of missing ones: every state exists in them.
#pragma once

#include "engine/Assets/Bundles.h"
#include "engine/Figures/Animator.h"

namespace engine {

struct ControllerAsset : Asset {
  Ref<Controller> Controls;
};

// How long a state of a controller lasts, in seconds, by the game's tables; 0 if they don't say. Set by the code that knows the tables.
extern float (*LengthOfState)(std::string_view controller, std::string_view state);

// "std", "astd", "run", "arun", "walk", "idle", "..._loop" and "loop_..." go on and on; in "cast..." skills are cast. "Idle" leads to "std"
// in a town, else to "astd"; "interact" ends in "idle", unless "Loop" is set.
Ref<Controller> MakeController(const Str& name);

}  // namespace engine
