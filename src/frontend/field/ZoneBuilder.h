// The zone that one sees: its scene, what is known of its places, its music. Until a zone is loaded here, the client's own map answers.
#pragma once

#include "base/Str.h"
#include "engine/Math.h"
#include "rules/GameCommon/Fwd.h"

namespace ZoneBuilder {

// Loads it; once it's there, the zone hears of it, and IsReady.
void ZoneIDChanged(int32_t zoneId, GameCommon::FieldMapType mapType, bool isMovieTool = false);
void Clear();

bool IsReady();
int32_t ZoneId();  // -1 without a zone
Str ZoneClassName();
Str ZoneName();
Str ZoneSceneName();
Str MovieMapName();
Str MiniMapFileName();
bool IsTown();
bool IsInstanceZone();  // a dungeon
// What is being done, for the player who waits, and how much of the scene is there: from 0 to 1.
Str State();
void InitLoadState();
float Progress();

// Of a place: the colour of its light, and what one walks on there, a number of the table "GroundMaterial".
engine::Color GetLightMapColor(engine::Vector3 place);
uint8_t GetMaterialMapValue(engine::Vector3 place);

// Of the player, for what is loaded ahead; -1: unknown.
inline int32_t myJobID = -1, myGender = -1;
// The partners who greeted last.
inline int32_t myFellowID = -1, myVidaruID = -1;

}  // namespace ZoneBuilder
