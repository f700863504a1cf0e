#include "frontend/effects/ClientUtil.h"

using engine::Hit, engine::Vector3;

namespace ClientUtil {

Hit GetGroundHitInfo(Vector3 point) { return engine::CastDown({point.x, 100, point.z}, 500); }
Vector3 GetGroundPosition(Vector3 point) {
  GetGroundPosition(point, point);
  return point;
}
bool GetGroundPosition(Vector3 point, Vector3& ground) {
  const Hit hit = GetGroundHitInfo(point);
  ground = hit ? hit.Point : point;
  return static_cast<bool>(hit);
}
Vector3 GetGroundPosition(Util::Vec2 point) {
  const Vector3 above{static_cast<float>(point.X), 100, static_cast<float>(point.Y)};
  const Hit hit = engine::CastDown(above, 200);
  return hit ? hit.Point : above;
}

}  // namespace ClientUtil
