// The navigation mesh of one map as the rest of the system sees it: questions about the
// ground, and the crowd of path agents that move over it. Heights don't matter to any
// question: a polygon is found by its footprint. One thread per info.
#pragma once

#include <memory>

#include "base/Ref.h"
#include "navigation/Meshwalk/Fwd.h"
#include "navigation/PathFinder/NavigationPoint.h"

namespace PathFinder {

class PathAgent;

class NavInfo : public base::Counted {
 public:
  static constexpr int32_t MaxFieldObjectCount = 512;

  // The map's extent in whole units, and what to add to a position to make it positive.
  int32_t Width = 4000, Height = 4000;
  int32_t XOffset = 2000, YOffset = 2000;

  // Null before Initialize and after Exit.
  Ref<Meshwalk::NavMeshQuery> navMeshQuery;
  Ref<Meshwalk::Crowds::Crowd> crowd;

  NavInfo();
  ~NavInfo();

  // Loads the mesh, or takes it from those loaded before. False, and a log line, if that fails.
  bool Initialize(const Str& fileName, int32_t maxFieldObjectCount);
  bool Initialize(std::shared_ptr<const Meshwalk::TiledNavMesh> navMesh, int32_t maxFieldObjectCount);
  void Update(double deltatime_sec);
  // Without its mesh every question gets the answer for a place that isn't there.
  void Exit();

  bool IsWalkableAt(Util::Vec2 pos) const;
  bool IsWalkableAt(Util::Vec3 pos) const { return IsWalkableAt(pos.XZ()); }
  // The place on the mesh at the point, else the nearest one up to 5 units off on each
  // axis. False, with the point itself in `nearest`, if there is none.
  bool CalcNearNavPoint(const NavigationPoint& centerPos, NavigationPoint& nearest, bool suppressWarning = false) const;
  // The same without the search around the point.
  bool CalcNearNavPointUnsafe(const NavigationPoint& centerPos, NavigationPoint& nearest, bool suppressWarning = false) const;
  // Whether the nearest polygon belongs to an off-mesh link.
  bool CheckOffMeshPoint(const NavigationPoint& centerPos) const;
  // A place that can be reached without leaving the circle.
  bool FindRandomPointAroundCircle(const NavigationPoint& centerPos, double radius, NavigationPoint& resultPos,
                                   bool suppressWarning = false) const;
  // Anywhere on the mesh. Throws if there is none.
  void FindRandomPoint(NavigationPoint& randomPointInNavMesh) const;

  // How long the way is, to compare places with each other: it leads through the middle of each edge, so it is longer than a walk, and
  // may grow along it. The largest double if there is none.
  double GetPathDistance(Util::Vec2 start, Util::Vec2 dest) const;
  double GetPathDistance(const Meshwalk::Pathfinding::NavPoint& startpt, Util::Vec2 dest) const;
  double GetPathDistance(const Meshwalk::Pathfinding::NavPoint& start, const Meshwalk::Pathfinding::NavPoint& dest) const;
  // How much of the straight way can be walked before the first wall: 0 to 1.
  double SafetyDirectMove(Util::Vec2 startPos, Util::Vec2 endPos) const;

  // Null if the crowd is full.
  Ref<PathAgent> CreatePathAgent(const NavigationPoint& pos, const Meshwalk::Crowds::AgentParams& param);
  static Meshwalk::Crowds::AgentParams GetDefaultAgentParam();
  // A circle that pushes agents out during the next Update.
  void AddExternalObstacleCircle(int32_t handle, Util::Vec2 pos, double radius);

 private:
  bool FindNearest(const Meshwalk::Geometry::Vector3& center, const Meshwalk::Geometry::Vector3& extents,
                   Meshwalk::Pathfinding::NavPoint& nearest) const;
};

}  // namespace PathFinder
