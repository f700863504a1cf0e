// The buffers of one path request, to be kept and used again: the polygons on the way,
// then the corners of the straight path through them.
#pragma once

#include <array>

#include "navigation/Meshwalk/Fwd.h"
#include "navigation/Meshwalk/PolyPath.h"

namespace PathFinder {

struct FindStraightPathParam {
  static constexpr int32_t PathSize = 256;

  Meshwalk::Pathfinding::PolyPath pathPolyIds{PathSize};
  std::array<Meshwalk::Geometry::Vector3, PathSize> pathVerts{};
  std::array<int32_t, PathSize> pathFlags{};
  std::array<Meshwalk::Pathfinding::PolyId, PathSize> pathRefs{};
  int32_t numOfVerts = 0;

  // The way from start to end, its corners kept off the walls. Where the end can't be reached, the last of the polygons
  // is another than the end's.
  bool Find(Meshwalk::NavMeshQuery& query, const Meshwalk::Pathfinding::NavPoint& start, const Meshwalk::Pathfinding::NavPoint& end);
  void Reset();
};

}  // namespace PathFinder
