/*
 * Runs a path request in two stages on the same buffers: the query collects the polygons, and only
 * if that succeeds draws the corners from them.
 */
#include "navigation/PathFinder/FindStraightPathParam.h"

#include "navigation/Meshwalk/AgentParams.h"
#include "navigation/Meshwalk/NavMeshQuery.h"

namespace PathFinder {

using Meshwalk::Pathfinding::NavPoint;
namespace PathBuildFlags = Meshwalk::Pathfinding::PathBuildFlags;

bool FindStraightPathParam::Find(Meshwalk::NavMeshQuery& query, const NavPoint& start, const NavPoint& end) {
  // Cleared first, so a failed polygon search doesn't leave the previous path's count.
  numOfVerts = 0;
  return query.FindPath(start, end, pathPolyIds) && query.FindStraightPath(start.Position, end.Position, pathPolyIds, pathVerts, pathFlags,
                                                                           pathRefs, numOfVerts, PathBuildFlags::Roundabout);
}

void FindStraightPathParam::Reset() {
  pathPolyIds.Clear();
  pathVerts.fill({});
  pathFlags.fill(0);
  pathRefs.fill({});
  numOfVerts = 0;
}

}  // namespace PathFinder
