// Where the ground is.
#pragma once

#include "engine/Drawing/Casts.h"
#include "foundation/Util/Vec2.h"

namespace ClientUtil {

// Below the point, from 100 above the sea on.
engine::Hit GetGroundHitInfo(engine::Vector3 point);
// The point itself, if there is none.
engine::Vector3 GetGroundPosition(engine::Vector3 point);
bool GetGroundPosition(engine::Vector3 point, engine::Vector3& ground);
// Of a point of the map. Where there is none, 100 above the sea.
engine::Vector3 GetGroundPosition(Util::Vec2 point);

}  // namespace ClientUtil
