// What came of a level-up, a refinement, a transcendence or a fusion. Begun with the request, it waits for the zone's verdict.
#pragma once

#include <cstdint>

#include "base/Enum.h"
#include "base/Func.h"

ENUM(Upgrade, int32_t, Level, TranscendenceValue, Reinforce);  // named as the item's properties

// While one step follows the other, up to `target`, one more button does `stop`.
void ShowUpgradeResult(Upgrade upgrade, int32_t itemHandle, Func<void()> stop = {}, int32_t target = 0);
void ShowFusionResult();
