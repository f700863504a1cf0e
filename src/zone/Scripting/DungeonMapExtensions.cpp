#include "zone/Scripting/DungeonMapExtensions.h"

#include "zone/Contracts/IDungeonMap.h"

namespace ZoneServerLib::DungeonMapExtensions {

static const Sym kDungeonPhase{"DungeonPhase"}, kCountPerPhase{"CountPerPhase"}, kEventEndCount{"EventEndCount"}, kBossPoint{"BossPoint"};

bool IsDungeonMap(Ptr<IFieldMap> map) { return map && map->IsInstanceZone(); }

void NextAction(Ptr<IDungeonMap> map, const IPropertyView& propView, IES::Key key) {
  if (map && propView.ContainsKey(key)) map->NextAction(propView.GetString(key));
}

int32_t GetDungeonPhase(const IFieldMap& map) { return map.GetIntOrDefault(kDungeonPhase); }
void SetDungeonPhase(IFieldMap& map, int32_t phase) { map.Set(kDungeonPhase, phase); }
void IncreaseDungeonPhase(IFieldMap& map) { SetDungeonPhase(map, GetDungeonPhase(map) + 1); }

int32_t GetDungeonCountPerPhase(const IDungeonMap& map) { return map.GetIntOrDefault(kCountPerPhase); }
void SetDungeonCountPerPhase(IDungeonMap& map, int32_t count) { map.Set(kCountPerPhase, count); }
void IncreaseDungeonCountPerPhase(IDungeonMap& map) { SetDungeonCountPerPhase(map, map.GetInt(kCountPerPhase) + 1); }

void RankDungeon_SetEndCount(IFieldMap& map, int32_t count) { map.Set(kEventEndCount, count); }
void RankDungeon_IncreaseEndCount(IFieldMap& map) { RankDungeon_SetEndCount(map, map.GetIntOrDefault(kEventEndCount) + 1); }

void RaidDungeon_InitBossPoint(IDungeonMap& map) {
  map.Set(kBossPoint, 0);
  map.AddPacketProperty(kBossPoint.view());
}
void RaidDungeon_AddBossPoint(IFieldMap& map, double point) { map.Set(kBossPoint, point); }

}  // namespace ZoneServerLib::DungeonMapExtensions
