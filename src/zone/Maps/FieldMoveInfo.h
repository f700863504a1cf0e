// Where the objects of a map are heading, so that those who are sent to one place spread
// out around it.
#pragma once

#include "base/OrderedMap.h"
#include "foundation/Util/Vec2.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

class FieldMoveInfo {
 public:
  // By handle.
  OrderedMap<int32_t, Vec2> CurrentlyActiveDests;

  explicit FieldMoveInfo(FieldMap& map) : map_(map) {}

  void SetDest(int32_t handle, Vec2 dest) { CurrentlyActiveDests[handle] = dest; }
  void UnsetDest(int32_t handle) { CurrentlyActiveDests.Remove(handle); }
  // The nearest of some places around it that can be walked on and that nobody stands on or heads for; the place
  // itself if there is none.
  Vec2 GetNearestPossibleDest(Vec2 destination) const;

 private:
  FieldMap& map_;
};

}  // namespace ZoneServerLib
