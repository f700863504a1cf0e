// From a path of polygons to its corners: a string pulled tight through the portals.
#include <algorithm>

#include "navigation/Meshwalk/AgentParams.h"
#include "navigation/Meshwalk/Ground.h"
#include "navigation/Meshwalk/NavMeshQuery.h"
#include "navigation/Meshwalk/TiledNavMesh.h"

namespace Meshwalk {

using namespace Geometry;
using namespace Pathfinding;

bool NavMeshQuery::FindStraightPath(const Vector3& startPos, const Vector3& endPos, std::span<const PolyId> path,
                                    std::span<Vector3> straightPath, std::span<int32_t> straightPathFlags,
                                    std::span<PolyId> straightPathRefs, int32_t& straightPathCount, int32_t options) const {
  straightPathCount = 0;
  const Face* first = path.empty() ? nullptr : NavMesh->Find(path.front());
  if (!first) return false;

  size_t count = 0, length = path.size();
  const size_t room = std::min({straightPath.size(), straightPathFlags.size(), straightPathRefs.size()});
  // False if there is no room.
  const auto add = [&](const Vector3& point, int32_t flags, PolyId polygon) {
    if (count == 0 || straightPath[count - 1] != point) {
      if (count == room) return false;
      straightPath[count++] = point;
      straightPathCount = static_cast<int32_t>(count);
    }
    straightPathFlags[count - 1] = flags;
    straightPathRefs[count - 1] = polygon;
    return true;
  };
  // Mostly called for one place after the other.
  size_t lastPlace = 0;
  const Face* last = first;
  const auto portalAt = [&](size_t place) {
    const Face* from = place == lastPlace ? last : NavMesh->Find(path[place]);
    last = NavMesh->Find(path[place + 1]);
    lastPlace = place + 1;
    return from && last ? NavMesh->PortalTo(*from, *last) : nullptr;
  };

  // A side of the funnel: a point, and the place in the path of the portal that it is on.
  struct Side {
    Vector3 Point;
    size_t Place;
  };
  const Vector3 start = TiledNavMesh::ClosestOnGround(*first, startPos);
  Side apex{start, 0}, left = apex, right = apex;
  size_t crossed = 0;  // portals before the last corner

  // Where the way to the next corner crosses the portals before it, if that is asked for.
  const auto addCrossings = [&](const Vector3& to, size_t end) {
    if (!(options & (PathBuildFlags::AreaCrossingVertices | PathBuildFlags::AllCrossingVertices))) return true;
    const Vector3 from = straightPath[count - 1], way = to - from;
    for (; crossed < end; ++crossed) {
      const Portal* portal = portalAt(crossed);
      const Face& next = *NavMesh->Find(path[crossed + 1]);
      if (!(options & PathBuildFlags::AllCrossingVertices) && next.Area == NavMesh->Find(path[crossed])->Area) continue;
      const double slope = Cross2D(way, portal->Left - portal->Right);
      if (slope == 0) continue;
      const double t = std::clamp(Cross2D(way, from - portal->Right) / slope, 0.0, 1.0);
      if (!add(Lerp(portal->Right, portal->Left, t), 0, next.Id)) return false;
    }
    return true;
  };
  const auto turnAt = [&](Side corner) {
    const bool isEnd = corner.Place + 1 >= length;
    const PolyId next = isEnd ? PolyId::Null : path[corner.Place + 1];
    const bool isOffMesh = !isEnd && NavMesh->Find(next)->Type == PolygonType::OffMeshConnection;
    const int32_t flags = isEnd ? StraightPathFlags::End : isOffMesh ? StraightPathFlags::OffMeshConnection : 0;
    if (!addCrossings(corner.Point, corner.Place)) return false;
    apex = left = right = corner;
    crossed = corner.Place + 1;
    if (!(options & PathBuildFlags::Roundabout)) return add(corner.Point, flags, next);
    return isEnd || add(portalAt(corner.Place)->Middle(), flags, path[corner.Place]);
  };

  if (!add(start, StraightPathFlags::Start, first->Id)) return true;
  Vector3 end;
  for (size_t i = 0; i < length; ++i) {
    const Portal* portal = i + 1 < length ? portalAt(i) : nullptr;
    if (!portal) {
      // The last polygon, or the last that hangs together with those before it.
      length = i + 1;
      end = TiledNavMesh::ClosestOnGround(*NavMesh->Find(path[i]), endPos);
    } else if (i == crossed && apex.Place == 0 && SegmentDistanceSquared2D(portal->Right, portal->Left, start) < 1e-6) {
      // It starts on this portal, or at a corner that several have in common.
      ++crossed;
      continue;
    }
    const Vector3 &toRight = portal ? portal->Right : end, &toLeft = portal ? portal->Left : end;

    if (Turn2D(apex.Point, right.Point, toRight) >= 0) {
      if (apex.Point == right.Point || Turn2D(apex.Point, left.Point, toRight) < 0) {
        right = {toRight, i};
      } else {
        if (!turnAt(left)) return true;
        i = apex.Place;
        continue;
      }
    }
    if (Turn2D(apex.Point, left.Point, toLeft) <= 0) {
      if (apex.Point == left.Point || Turn2D(apex.Point, right.Point, toLeft) > 0) {
        left = {toLeft, i};
      } else {
        if (!turnAt(right)) return true;
        i = apex.Place;
      }
    }
  }
  if (addCrossings(end, length - 1)) add(end, StraightPathFlags::End, PolyId::Null);
  return true;
}

}  // namespace Meshwalk
