#include "zone/Maps/FieldMap.h"

namespace ZoneServerLib {

void FieldMap::ConvertRangeToSectorRange(Vec2 center, double range, int32_t& bx, int32_t& by, int32_t& ex, int32_t& ey) {}
Seq<Ptr<IFieldObject>> FieldMap::EnumerateObjectsInRange(Vec2 center, double range) { return {}; }
Seq<Ptr<IFieldChar>> FieldMap::EnumerateFC(Vec2 center, double range) { return {}; }
int32_t FieldMap::EnumerateFCCount(Vec2 center, double range) { return {}; }
Seq<Ptr<IPC>> FieldMap::EnumeratePC(Vec2 center, double range) { return {}; }
int32_t FieldMap::EnumeratePCCount(Vec2 center, double range) { return {}; }
Seq<Ptr<IFieldChar>> FieldMap::EnumerateNPC(Vec2 center, double range) { return {}; }
Seq<Ptr<IStaticNpc>> FieldMap::EnumerateStaticNPC(Vec2 center, double range) { return {}; }
Seq<Ptr<IFieldObject>> FieldMap::EnumerateFieldItem(Vec2 center, double range) { return {}; }
void FieldMap::ForEachFieldObjectInRange(Vec2 center, double range, const Func<bool(IFieldObject&)>& visit) {}
void FieldMap::ForEachFieldObjectInArea(const Util::AreaDefiner& area, const Func<void(IFieldObject&)>& method) {}
Ptr<FieldObject> FieldMap::SelectNearestObject(Vec2 center, double range, const Func<bool(FieldObject&)>& condition,
                                               const Seq<int32_t>& excluded) {
  return {};
}
Ptr<IFieldObject> FieldMap::GetOccupyingObjectAt(Vec2 pos) { return {}; }

}  // namespace ZoneServerLib
