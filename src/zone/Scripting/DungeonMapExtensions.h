// What the scripts of dungeons count, kept in the map's properties.
#pragma once

#include "data/IES/Key.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::DungeonMapExtensions {

bool IsDungeonMap(Ptr<IFieldMap> map);
// The step of the dungeon's sequence that the property names, if there is one.
void NextAction(Ptr<IDungeonMap> map, const IPropertyView& propView, IES::Key key);

int32_t GetDungeonPhase(const IFieldMap& map);
void SetDungeonPhase(IFieldMap& map, int32_t phase);
void IncreaseDungeonPhase(IFieldMap& map);
// What the phase counts, such as kills.
int32_t GetDungeonCountPerPhase(const IDungeonMap& map);
void SetDungeonCountPerPhase(IDungeonMap& map, int32_t count);
// Throws if it was never set.
void IncreaseDungeonCountPerPhase(IDungeonMap& map);

void RankDungeon_SetEndCount(IFieldMap& map, int32_t count);
void RankDungeon_IncreaseEndCount(IFieldMap& map);
// Clients are told of the boss's points.
void RaidDungeon_InitBossPoint(IDungeonMap& map);
// The new total.
void RaidDungeon_AddBossPoint(IFieldMap& map, double point);

}  // namespace ZoneServerLib::DungeonMapExtensions
