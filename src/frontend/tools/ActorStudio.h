// The developers' tool for figures and their movement.
#pragma once

namespace ActorStudio::Globals {

inline bool actorEnable = false;  // it runs

}  // namespace ActorStudio::Globals
