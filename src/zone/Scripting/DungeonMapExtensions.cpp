/*
 * Keeps a dungeon's progress in named properties of the map itself, so these functions hold no
 * state of their own. The increasing functions read a value, add one and write it back through the
 * matching setter. Separately, an action named in a property view can be passed on to the map.
 */
#include "zone/Scripting/DungeonMapExtensions.h"

#include "zone/Maps/FieldMap_Dungeon.h"

namespace ZoneServerLib::DungeonMapExtensions {

static const Sym kDungeonPhase{"DungeonPhase"}, kCountPerPhase{"CountPerPhase"}, kEventEndCount{"EventEndCount"}, kBossPoint{"BossPoint"};

// Goes by the instance-zone flag, not by the map's C++ type.
bool IsDungeonMap(Ptr<FieldMap> map) { return map && map->IsInstanceZone(); }

// A null map or an absent key leaves the dungeon as it is.
void NextAction(Ptr<FieldMap_Dungeon> map, const IPropertyView& propView, IES::Key key) {
  if (map && propView.ContainsKey(key)) map->NextAction(propView.GetString(key));
}

int32_t GetDungeonPhase(const FieldMap& map) { return map.GetIntOrDefault(kDungeonPhase); }
void SetDungeonPhase(FieldMap& map, int32_t phase) { map.Set(kDungeonPhase, phase); }
// Phase 2 becomes 3.
void IncreaseDungeonPhase(FieldMap& map) { SetDungeonPhase(map, GetDungeonPhase(map) + 1); }

int32_t GetDungeonCountPerPhase(const FieldMap_Dungeon& map) { return map.GetIntOrDefault(kCountPerPhase); }
void SetDungeonCountPerPhase(FieldMap_Dungeon& map, int32_t count) { map.Set(kCountPerPhase, count); }
void IncreaseDungeonCountPerPhase(FieldMap_Dungeon& map) { SetDungeonCountPerPhase(map, map.GetInt(kCountPerPhase) + 1); }

void RankDungeon_SetEndCount(FieldMap& map, int32_t count) { map.Set(kEventEndCount, count); }
void RankDungeon_IncreaseEndCount(FieldMap& map) { RankDungeon_SetEndCount(map, map.GetIntOrDefault(kEventEndCount) + 1); }

void RaidDungeon_InitBossPoint(FieldMap_Dungeon& map) {
  map.Set(kBossPoint, 0);
  // Registers the property by name for packets, after it has been given its starting value of 0.
  map.AddPacketProperty(kBossPoint.view());
}
void RaidDungeon_AddBossPoint(FieldMap& map, double point) { map.Set(kBossPoint, point); }

}  // namespace ZoneServerLib::DungeonMapExtensions
