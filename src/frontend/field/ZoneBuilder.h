// How far the zone's scene is built.
#pragma once

#include "base/Str.h"
#include "rules/GameCommon/Fwd.h"

namespace ZoneBuilder {

// Builds the scene of the zone that the player has entered, and tells the zone once all is there.
void ZoneIDChanged(int32_t zoneId, GameCommon::FieldMapType mapType);
void Clear();
bool IsReady();
int32_t ZoneId();  // -1 without a zone
Str ZoneClassName();
bool IsTown();
bool IsInstanceZone();  // a dungeon
// What is being done, for the player who waits, and how much of the scene is there: from 0 to 1.
Str State();
float Progress();

}  // namespace ZoneBuilder
