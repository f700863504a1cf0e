// What came of a level-up, a refinement, a transcendence or a fusion. Begun with the request, it waits for the zone's verdict.
#pragma once

#include <cstdint>

#include "base/Enum.h"
#include "base/Func.h"

ENUM(Upgrade, int32_t, Level, TranscendenceValue, Reinforce);  // named as the item's properties

// `again` is what one more button does, until the item has reached `target`.
void ShowUpgradeResult(Upgrade upgrade, int32_t itemHandle, Func<void()> again = {}, int32_t target = 0);
void ShowFusionResult();
