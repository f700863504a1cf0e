// The world with its chapters, and what leads there from the maps of zones.
#pragma once

#include "base/Str.h"

// At the chapter of that zone. The back key leads back to the zone's map.
void OpenWorldMap(const Str& zone);

// What there is to find in the zone, once that is unlocked.
void OpenExploration(const Str& zone);
