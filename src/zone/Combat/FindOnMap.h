#pragma once

#include "zone/Fwd.h"

namespace ZoneServerLib {

// An object on the same map. Null if there is none of that handle, or no map.
Ptr<FieldObject> FindOnMap(const FieldObject& fo, int32_t handle);

}  // namespace ZoneServerLib
