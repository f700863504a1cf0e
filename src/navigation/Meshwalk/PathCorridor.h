// The way that an agent is on: the polygons from where it stands to where it goes. It
// follows the agent's moves, so that the way is searched only once.
#pragma once

#include <span>
#include <vector>

#include "navigation/Meshwalk/Fwd.h"
#include "navigation/Meshwalk/PolyId.h"

namespace Meshwalk::Crowds {

class PathCorridor {
 public:
  using Vector3 = Geometry::Vector3;
  using PolyId = Pathfinding::PolyId;
  using PolyPath = Pathfinding::PolyPath;

  static constexpr size_t MAX_PATH_RESULT = 256;

  PathCorridor() { path_.reserve(MAX_PATH_RESULT); }

  const Vector3& Position() const noexcept { return position_; }
  const Vector3& Target() const noexcept { return target_; }
  std::span<const PolyId> Path() const noexcept { return path_; }
  PolyId First() const noexcept { return path_.empty() ? PolyId::Null : path_.front(); }
  PolyId Last() const noexcept { return path_.empty() ? PolyId::Null : path_.back(); }
  // Another number for each way that it has held.
  uint32_t Way() const noexcept { return way_; }

  // Starts anew on one polygon; on none the corridor is empty.
  void Reset(PolyId polygon, const Vector3& position);
  // Another way from the same place.
  void Set(std::span<const PolyId> path, const Vector3& target);
  // Goes on behind its end, whose last polygon is the first of these.
  void Extend(std::span<const PolyId> path, const Vector3& target);
  // Forgets the way behind the polygon that the agent is on.
  void Truncate();

  // Slides over the surface towards the place and takes its height. False if it didn't get
  // all the way. `visited` is scratch space.
  bool MovePosition(const NavMeshQuery& query, const Vector3& position, PolyPath& visited);
  // Straight on to a point of the way, if nothing is between; looks ahead as far as `range`.
  void OptimizePathVisibility(const NavMeshQuery& query, const Vector3& next, double range);
  // Searches the next stretch again: the agent may have been pushed to where a shorter way begins.
  void OptimizePathTopology(NavMeshQuery& query, PolyPath& found);
  // Jumps to the far end of the first off-mesh connection on the way. False if there is none.
  bool MoveOverOffmeshConnection(const TiledNavMesh& mesh, Vector3& start, Vector3& end);

 private:
  void StepOnto(const TiledNavMesh& mesh, std::span<const PolyId> visited);
  void ReplaceStart(size_t count, std::span<const PolyId> with);
  void TakeShortcut(std::span<const PolyId> shortcut);

  Vector3 position_, target_;
  uint32_t way_ = 0;
  bool isOnSurface_ = false;  // the position has its height
  std::vector<PolyId> path_;
};

}  // namespace Meshwalk::Crowds
