/*
 * Resolves a handle through the given object's current map, with handle 0 meaning no object.
 */
#include "zone/Combat/FindOnMap.h"

#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

Ptr<FieldObject> FindOnMap(const FieldObject& fo, int32_t handle) {
  const auto map = fo.CurrentMap();
  return map && handle ? map->GetFieldObject(handle) : nullptr;
}

}  // namespace ZoneServerLib
