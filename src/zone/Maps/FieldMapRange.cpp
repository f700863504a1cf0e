// Searches for objects near a point.
#include <algorithm>
#include <limits>

#include "foundation/Util/AreaDefiner.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

// Gives the sectors under the square around the circle, with both ends included.
void FieldMap::ConvertRangeToSectorRange(Vec2 center, double range, int32_t& bx, int32_t& by, int32_t& ex, int32_t& ey) {
  GetSectorCoordinate(center - Vec2(range, range), bx, by);
  GetSectorCoordinate(center + Vec2(range, range), ex, ey);
  bx = std::max(bx, 0);
  by = std::max(by, 0);
  // A square wholly outside the grid yields an end before its beginning, so loops over it do
  // nothing. With a grid 10 wide, columns 12 to 14 become 12 to 9.
  ex = std::min(ex, gridWidth_ - 1);
  ey = std::min(ey, gridHeight_ - 1);
}

namespace {

// Calls f for each object whose circle touches the circle: sector by sector, row by row, in each in order of arrival.
template <class F>
void ForEachInRange(FieldMap& map, Vec2 center, double range, const F& visit) {
  int32_t bx, by, ex, ey;
  map.ConvertRangeToSectorRange(center, range, bx, by, ex, ey);
  for (int32_t y = by; y <= ey; ++y) {
    for (int32_t x = bx; x <= ex; ++x) {
      for (FieldObject* fo : map.GetSector(x, y)->Objects()) {
        const double reach = fo->Radius() + range;
        // Comparing squares saves the root but loses the sign, hence the first check: a range of
        // -5 and a radius of 2 give a reach of -3, whose square 9 would accept objects up to 3
        // away. Circles that meet in just one point don't count.
        if (reach > 0 && center.SqrDistanceTo(fo->Position()) < reach * reach) visit(*fo);
      }
    }
  }
}

// The test is asked only about objects that have passed the distance check, and the result keeps
// the order of the search.
template <class T, class F>
Seq<Ptr<T>> Collect(FieldMap& map, Vec2 center, double range, const F& isWanted) {
  Seq<Ptr<T>> found{empty};
  ForEachInRange(map, center, range, [&](FieldObject& fo) {
    if (isWanted(fo)) found.Add(&fo);
  });
  return found;
}

// Adds up matches without building a list, which makes it cheaper than counting the result of a
// search.
int32_t Count(FieldMap& map, Vec2 center, double range, EFOTag tag) {
  int32_t count = 0;
  ForEachInRange(map, center, range, [&](FieldObject& fo) { count += fo.HasTag(tag); });
  return count;
}

auto Has(EFOTag tag) {
  return [tag](FieldObject& fo) { return fo.HasTag(tag); };
}
bool IsAnything(FieldObject&) { return true; }

}  // namespace

Seq<Ptr<FieldObject>> FieldMap::EnumerateObjectsInRange(Vec2 center, double range) {
  return Collect<FieldObject>(*this, center, range, IsAnything);
}
Seq<Ptr<FieldObject>> FieldMap::EnumerateFC(Vec2 center, double range) {
  return Collect<FieldObject>(*this, center, range, Has(EFOTag::FieldChar));
}
int32_t FieldMap::EnumerateFCCount(Vec2 center, double range) { return Count(*this, center, range, EFOTag::FieldChar); }
Seq<Ptr<FieldObject>> FieldMap::EnumeratePC(Vec2 center, double range) {
  return Collect<FieldObject>(*this, center, range, Has(EFOTag::PC));
}
int32_t FieldMap::EnumeratePCCount(Vec2 center, double range) { return Count(*this, center, range, EFOTag::PC); }
Seq<Ptr<FieldObject>> FieldMap::EnumerateNPC(Vec2 center, double range) { return Collect<FieldObject>(*this, center, range, IsAnything); }
Seq<Ptr<FieldObject>> FieldMap::EnumerateStaticNPC(Vec2 center, double range) {
  return Collect<FieldObject>(*this, center, range, Has(EFOTag::StaticNpc));
}
Seq<Ptr<FieldObject>> FieldMap::EnumerateFieldItem(Vec2 center, double range) {
  return Collect<FieldObject>(*this, center, range, Has(EFOTag::FieldItem));
}

// The list is complete before the first visit, so visit may move objects between sectors without
// disturbing the search.
void FieldMap::ForEachFieldObjectInRange(Vec2 center, double range, const Func<bool(FieldObject&)>& visit) {
  for (const auto fo : EnumerateObjectsInRange(center, range)) visit(*fo);
}

void FieldMap::ForEachFieldObjectInArea(const Util::AreaDefiner& area, const Func<void(FieldObject&)>& method) {
  // Goes by index and reads the size anew each time, so objects that method appends are visited
  // too. Only the position is tested; the radius plays no part.
  for (size_t i = 0; i < objects_.size(); ++i)
    if (area.Intersects(objects_[i]->Position())) method(*objects_[i]);
}

// Null if nothing qualifies. Distance is measured to the centres, not the edges: an object 4 away
// with radius 0.5 wins over one 5 away with radius 3.
Ptr<FieldObject> FieldMap::SelectNearestObject(Vec2 center, double range, const Func<bool(FieldObject&)>& condition,
                                               const Seq<int32_t>& excluded) {
  Ptr<FieldObject> nearest;
  double best = std::numeric_limits<double>::max();
  ForEachInRange(*this, center, range, [&](FieldObject& fo) {
    const double distance = center.SqrDistanceTo(fo.Position());
    // The cheap comparison comes first, so condition is asked only about objects nearer than the
    // best so far. At equal distance the one found first stays.
    if (distance >= best || excluded.Contains(fo.Handle()) || (condition && !condition(fo))) return;
    best = distance;
    nearest = &fo;
  });
  return nearest;
}

Ptr<FieldObject> FieldMap::GetOccupyingObjectAt(Vec2 pos) {
  const auto sector = GetSector(pos);
  if (!sector) return nullptr;
  // The comparison is strict, so an object with radius 0 occupies nothing, not even its own
  // position. If several cover the point, the first in the sector's list is returned.
  for (FieldObject* fo : sector->Objects())
    if (fo->Position().SqrDistanceTo(pos) < fo->Radius() * fo->Radius()) return fo;
  return nullptr;
}

}  // namespace ZoneServerLib
