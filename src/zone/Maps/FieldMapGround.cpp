// FieldMap: questions about the ground, from the map's navigation mesh.
#include "foundation/Util/Vec3.h"
#include "navigation/PathFinder/NavInfo.h"
#include "zone/Maps/FieldMap.h"

namespace ZoneServerLib {

using PathFinder::NavigationPoint;

bool FieldMap::IsWalkableAt(Vec3 pos) { return navInfo_->IsWalkableAt(pos); }
bool FieldMap::IsWalkableAt(Vec2 pos) { return navInfo_->IsWalkableAt(pos); }
bool FieldMap::CalcNearNavPoint(const NavigationPoint& centerPos, NavigationPoint& nearest, bool suppressWarning) {
  return navInfo_->CalcNearNavPoint(centerPos, nearest, suppressWarning);
}
bool FieldMap::CalcNearNavPointUnsafe(const NavigationPoint& centerPos, NavigationPoint& nearest, bool suppressWarning) {
  return navInfo_->CalcNearNavPointUnsafe(centerPos, nearest, suppressWarning);
}
bool FieldMap::FindRandomPointAroundCircle(const NavigationPoint& centerPos, double radius, NavigationPoint& resultPos,
                                           bool suppressWarning) {
  return navInfo_->FindRandomPointAroundCircle(centerPos, radius, resultPos, suppressWarning);
}

// Picks a point in a ring around the centre in two steps: a mesh search within the ring's width,
// then a push outwards by min.
Vec2 FieldMap::GetRandomPointAroundCircle(Vec2 centerPos, double min, double max) {
  NavigationPoint point;
  // The search radius is only max - min because min is added below. With min at or above max the
  // width is taken as 1.
  navInfo_->FindRandomPointAroundCircle({centerPos, 0}, min >= max ? 1 : max - min, point, true);
  const Vec2 within = point.Point2D() - centerPos;
  // The push keeps the direction. With min 3 and max 5 the radius is 2, and a point found 1.5 from
  // the centre ends up 4.5 from it.
  const Vec2 offset = within + within.Normalize() * min;
  // The pushed point was not part of the mesh search, so the offset is scaled by the result of
  // SafetyDirectMove.
  return centerPos + offset * navInfo_->SafetyDirectMove(centerPos, centerPos + offset);
}

NavigationPoint FieldMap::GetRandPos(Vec2 centerPos, double min, double max) {
  NavigationPoint point;
  navInfo_->FindRandomPointAroundCircle({centerPos, 0}, max, point);
  return point;
}

}  // namespace ZoneServerLib
