// The developers' tool for figures and their movement.
#pragma once

#include "base/Str.h"

namespace ActorStudio::Globals {

inline bool actorEnable = false;  // it runs

}  // namespace ActorStudio::Globals

namespace ActorStudio {

// A controller's table of events, from the folder that the studio's settings name. It is made if there is none yet.
void OpenEvents(const Str& table);

}  // namespace ActorStudio
