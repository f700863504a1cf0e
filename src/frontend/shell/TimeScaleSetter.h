// How fast the game runs: several parties have a say in it.
#pragma once

#include <cstdint>

#include "base/Enum.h"

namespace TimeScaleSetter {

// The player's choice, cutscenes, and the studio for actors, which decides alone where it is installed.
ENUM(TimeFactors, int32_t, Global, MovieTool, ActorStudio);

void SetTimeScale(TimeFactors factor, float time);
float GetTimeScale(TimeFactors factor);

}  // namespace TimeScaleSetter
