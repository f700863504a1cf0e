#include "foundation/Util/Vec3.h"
#include "navigation/PathFinder/NavInfo.h"
#include "zone/Maps/FieldMap.h"

namespace ZoneServerLib {

bool FieldMap::UnregisterCollider(ICollider& collider) { return std::erase(colliders_, &collider) > 0; }
void FieldMap::UpdateCollision(double elapsedTime) {}
Vec2 FieldMap::IsInCollisionArea(Ptr<IFieldChar> user, Ptr<IFieldObject> skill) { return {}; }
Vec2 FieldMap::IsInCollisionArea(Vec2 startPos, double maxRange) { return {}; }
Vec2 FieldMap::RecalcPosition(FieldObject& owner, Vec2 start, Vec2 movement) { return {}; }
bool FieldMap::IsWalkableAt(Vec3 pos) { return navInfo_->IsWalkableAt(pos); }
bool FieldMap::IsWalkableAt(Vec2 pos) { return navInfo_->IsWalkableAt(pos); }
bool FieldMap::CalcNearNavPoint(const PathFinder::NavigationPoint& centerPos, PathFinder::NavigationPoint& nearest, bool suppressWarning) {
  return navInfo_->CalcNearNavPoint(centerPos, nearest, suppressWarning);
}
bool FieldMap::CalcNearNavPointUnsafe(const PathFinder::NavigationPoint& centerPos, PathFinder::NavigationPoint& nearest,
                                      bool suppressWarning) {
  return navInfo_->CalcNearNavPointUnsafe(centerPos, nearest, suppressWarning);
}
bool FieldMap::FindRandomPointAroundCircle(const PathFinder::NavigationPoint& centerPos, double radius,
                                           PathFinder::NavigationPoint& resultPos, bool suppressWarning) {
  return navInfo_->FindRandomPointAroundCircle(centerPos, radius, resultPos, suppressWarning);
}
Vec2 FieldMap::GetRandomPointAroundCircle(Vec2 centerPos, double min, double max) { return {}; }
PathFinder::NavigationPoint FieldMap::GetRandPos(Vec2 centerPos, double min, double max) { return {}; }

}  // namespace ZoneServerLib
