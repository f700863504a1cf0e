// The world with its chapters, and what leads there from the maps of zones.
#pragma once

#include "base/Str.h"

int32_t EpisodeOf(const Str& zone);  // 0 for those outside the chapters

// At that chapter, or with all of the world for 0. The back key leads back to the zone's map.
void OpenWorldMap(int32_t episode, const Str& zone);

// What there is to find in the zone, once that is unlocked.
void OpenExploration(const Str& zone);
