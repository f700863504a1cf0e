// Counters of dungeon scripts, kept in the map's properties.
#pragma once

#include "data/IES/Key.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::DungeonMapExtensions {

bool IsDungeonMap(Ptr<FieldMap> map);
// Starts the step of the dungeon's sequence that the property names, if there is one.
void NextAction(Ptr<FieldMap_Dungeon> map, const IPropertyView& propView, IES::Key key);

int32_t GetDungeonPhase(const FieldMap& map);
void SetDungeonPhase(FieldMap& map, int32_t phase);
void IncreaseDungeonPhase(FieldMap& map);
// The phase's count, such as of kills.
int32_t GetDungeonCountPerPhase(const FieldMap_Dungeon& map);
void SetDungeonCountPerPhase(FieldMap_Dungeon& map, int32_t count);
// Throws if the count was never set.
void IncreaseDungeonCountPerPhase(FieldMap_Dungeon& map);

void RankDungeon_SetEndCount(FieldMap& map, int32_t count);
void RankDungeon_IncreaseEndCount(FieldMap& map);
// Resets the boss's points, and tells clients of them.
void RaidDungeon_InitBossPoint(FieldMap_Dungeon& map);
// Sets the new total, in spite of its name.
void RaidDungeon_AddBossPoint(FieldMap& map, double point);

}  // namespace ZoneServerLib::DungeonMapExtensions
