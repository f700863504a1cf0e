/*
 * Keeps an agent's position, its target and the list of polygons between them. Reset or Set gives
 * the route, and MovePosition then moves the agent over the mesh and trims or extends the front of
 * the list so that its first polygon is the one the agent stands on. The other methods rely on
 * that, as they start their queries from First() and position_. Both optimizing methods find
 * another beginning and splice it in through TakeShortcut and ReplaceStart.
 */
#include "navigation/Meshwalk/PathCorridor.h"

#include <algorithm>
#include <array>

#include "navigation/Meshwalk/Ground.h"
#include "navigation/Meshwalk/NavMeshQuery.h"
#include "navigation/Meshwalk/PolyPath.h"
#include "navigation/Meshwalk/TiledNavMesh.h"

namespace Meshwalk::Crowds {

using namespace Geometry;
using namespace Pathfinding;

void PathCorridor::Reset(PolyId polygon, const Vector3& position) {
  path_.clear();
  if (!polygon.IsNull()) path_.push_back(polygon);
  position_ = target_ = position;
  // Makes the next MovePosition do its work even for an unchanged position, so that the height is
  // taken from the mesh.
  isOnSurface_ = false;
  ++way_;
}

void PathCorridor::Set(std::span<const PolyId> path, const Vector3& target) {
  path_.assign(path.begin(), path.end());
  target_ = target;
  ++way_;
}

// `path` must not be empty, and its first polygon is skipped because it should be the last one
// held already. Extending A B C by C B D first drops C, as B comes before it, and then adds D: A B
// D.
void PathCorridor::Extend(std::span<const PolyId> path, const Vector3& target) {
  for (PolyId next : path.subspan(1)) {
    // Where the way turns back on itself, both steps are saved.
    if (path_.size() > 1 && path_[path_.size() - 2] == next) {
      path_.pop_back();
    } else if (path_.size() < MAX_PATH_RESULT) {
      path_.push_back(next);
    } else {
      break;
    }
  }
  target_ = target;
  ++way_;
}

void PathCorridor::Truncate() {
  if (path_.size() > 1) path_.resize(1);
  target_ = position_;
}

// Swaps the first `count` polygons for `with` and cuts the far end if the total would pass
// MAX_PATH_RESULT. `count` may not exceed the path's size, nor `with` that maximum, or the
// unsigned differences wrap round. `with` must not point into path_, which changes before the
// copy. With 10 polygons, a count of 3 and 5 new ones, 7 remain and the result has 12.
void PathCorridor::ReplaceStart(size_t count, std::span<const PolyId> with) {
  const size_t rest = std::min(path_.size() - count, MAX_PATH_RESULT - with.size());
  path_.resize(count + rest);
  if (with.size() > count) path_.insert(path_.begin(), with.size() - count, PolyId());
  if (with.size() < count) path_.erase(path_.begin(), path_.begin() + static_cast<std::ptrdiff_t>(count - with.size()));
  std::copy(with.begin(), with.end(), path_.begin());
}

// The agent came over these polygons: from the last one it goes back only until it meets its
// way, which it joins as far ahead as possible. Otherwise an agent that walks on the line between two rows of
// polygons would be led back to where the way changes rows.
void PathCorridor::StepOnto(const TiledNavMesh& mesh, std::span<const PolyId> visited) {
  std::array<PolyId, 64> start;
  size_t count = 0;
  for (size_t i = visited.size(); i-- > 0 && count < start.size();) {
    const Face& face = *mesh.Find(start[count++] = visited[i]);
    for (size_t place = path_.size(); place-- > 0;) {
      const Face* ahead = mesh.Find(path_[place]);
      if (ahead != &face && !(ahead && mesh.PortalTo(face, *ahead))) continue;
      // A polygon that is on the way itself is already in `start`, so its old entry goes too; a
      // neighbour stays. With the way A B C D and an agent that went from A to X, which borders C,
      // the result is X C D.
      return ReplaceStart(ahead == &face ? place + 1 : place, {start.data(), count});
    }
  }
}

bool PathCorridor::MovePosition(const NavMeshQuery& query, const Vector3& position, PolyPath& visited) {
  // Leaves `visited` as it was.
  if (isOnSurface_ && position == position_) return true;
  Vector3 reached;
  if (!query.MoveAlongSurface({First(), position_}, position, reached, visited)) return false;
  if (visited.back() != First()) StepOnto(*query.NavMesh, visited);
  // Must follow StepOnto, as First() is only then the polygon under the agent. MoveAlongSurface
  // has kept the old height.
  query.GetPolyHeight(First(), reached, reached.Y);
  position_ = reached;
  isOnSurface_ = true;
  return reached.X == position.X && reached.Z == position.Z;
}

// With the way A B C D and the shortcut A X C, D isn't shared but C is, so A X replaces A B and
// the way becomes A X C D. Place 0 isn't tried, since nothing lies before it.
void PathCorridor::TakeShortcut(std::span<const PolyId> shortcut) {
  // Up to the last polygon of the way that both have.
  for (size_t place = path_.size(); place-- > 1;) {
    const auto common = std::find(shortcut.begin(), shortcut.end(), path_[place]);
    if (common == shortcut.end()) continue;
    ReplaceStart(place, shortcut.first(static_cast<size_t>(common - shortcut.begin())));
    ++way_;
    return;
  }
}

void PathCorridor::OptimizePathVisibility(const NavMeshQuery& query, const Vector3& next, double range) {
  const double distance = std::min(Distance2D(position_, next), range);
  // Also keeps the division below away from 0.
  if (distance < 0.01) return;
  // A little further, so that the polygon behind the corner is seen too.
  const Vector3 goal = Lerp(position_, next, std::min(distance + 0.01, range) / Distance2D(position_, next));
  std::array<PolyId, 32> seen;
  RaycastHit hit;
  // A wall in the last hundredth of the ray is tolerated, and a ray that meets none has the
  // largest double as t.
  if (query.Raycast({First(), position_}, goal, seen, hit) && hit.PathCount > 1 && hit.t > 0.99)
    TakeShortcut({seen.data(), static_cast<size_t>(hit.PathCount)});
}

void PathCorridor::OptimizePathTopology(NavMeshQuery& query, PolyPath& found) {
  constexpr int32_t kSteps = 32;
  if (path_.size() < 3 || !query.InitSlicedFindPath({First(), position_}, {Last(), target_})) return;
  query.UpdateSlicedFindPath(kSteps);
  // Following path_ makes the result end, where possible, in a polygon of the old way, which
  // TakeShortcut needs to join the two.
  query.FinalizedSlicedPathPartial(path_, found);
  TakeShortcut(found);
}

bool PathCorridor::MoveOverOffmeshConnection(const TiledNavMesh& mesh, Vector3& start, Vector3& end) {
  for (size_t i = 1; i + 1 < path_.size(); ++i) {
    const Face *before = mesh.Find(path_[i - 1]), *connection = mesh.Find(path_[i]);
    if (!before || !connection || connection->Type != PolygonType::OffMeshConnection) continue;
    const Portal* onto = mesh.PortalTo(*before, *connection);
    if (!onto) return false;
    start = onto->Left;
    // The agent leaves at the end opposite to the one it enters by.
    end = connection->Corners[start == connection->Corners[0] ? 1 : 0];
    // Drops everything up to and including the connection, so that the polygon behind it comes
    // first, to match the new position: A B O C with the connection O becomes C.
    path_.erase(path_.begin(), path_.begin() + static_cast<std::ptrdiff_t>(i) + 1);
    position_ = end;
    ++way_;
    return true;
  }
  return false;
}

}  // namespace Meshwalk::Crowds
