// The destinations of a map's objects, so that objects that are sent to one place spread
// out around it.
#pragma once

#include "base/OrderedMap.h"
#include "foundation/Util/Vec2.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

class FieldMoveInfo {
 public:
  // The destinations by handle.
  OrderedMap<int32_t, Vec2> CurrentlyActiveDests;

  explicit FieldMoveInfo(FieldMap& map) : map_(map) {}

  void SetDest(int32_t handle, Vec2 dest) { CurrentlyActiveDests[handle] = dest; }
  void UnsetDest(int32_t handle) { CurrentlyActiveDests.Remove(handle); }
  // The nearest place around it that can be walked on, where no object stands and to which none is moving; the place
  // itself if there is none.
  Vec2 GetNearestPossibleDest(Vec2 destination) const;

 private:
  FieldMap& map_;
};

}  // namespace ZoneServerLib
