// Questions about one mesh: nearest polygons, heights, paths, straight ways and random
// points. A query keeps its search state between calls, so it serves one thread; any
// number of queries share a mesh.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "base/Ref.h"
#include "foundation/Util/RAND.h"
#include "navigation/Meshwalk/Fwd.h"
#include "navigation/Meshwalk/PolyId.h"

namespace Meshwalk {

class PathSearch;

// The kinds of corners of a straight path.
namespace StraightPathFlags {
inline constexpr int32_t Start = 1, End = 2, OffMeshConnection = 4;
}

struct RaycastHit {
  double t = 0;              // where the ray meets a wall, as a part of its length; the largest double if it meets none
  Geometry::Vector3 Normal;  // of the wall
  int32_t PathCount = 0;     // polygons visited, as far as the buffer held them
};

class NavMeshQuery : public base::Counted {
 public:
  using Vector3 = Geometry::Vector3;
  using PolyId = Pathfinding::PolyId;
  using NavPoint = Pathfinding::NavPoint;
  using PolyPath = Pathfinding::PolyPath;

  // The largest double stands for "no way" and "no hit".
  static constexpr double None = 1.7976931348623157e308;

  // A search takes in no more than `maxNodes` polygons. `random` is for the random points.
  NavMeshQuery(std::shared_ptr<const TiledNavMesh> mesh, int32_t maxNodes, Util::Random random = Util::RANDInstance());
  ~NavMeshQuery();

  const std::shared_ptr<const TiledNavMesh> NavMesh;

  // Boxes are given by their centre and half their size.
  bool QueryPolygons(const Vector3& center, const Vector3& extent, PolyPath& polys) const;
  // False, with the centre itself and no polygon, if the box holds none.
  bool FindNearestPoly(const Vector3& center, const Vector3& extents, NavPoint& nearestPt) const;
  NavPoint FindNearestPoly(const Vector3& center, const Vector3& extents) const;
  // The same by distance on the ground plane.
  bool FindNearestPolyWithOutY(const Vector3& center, const Vector3& extents, NavPoint& nearestPt) const;

  bool GetPolyHeight(PolyId polygon, const Vector3& pos, double& height) const;
  bool ClosestPointOnPoly(PolyId polygon, const Vector3& pos, Vector3& closest, bool& posOverPoly) const;

  // The polygons from start to end. A path that doesn't reach the end stops where it is
  // nearest to it; of one that is too long for the list the last polygons remain.
  bool FindPath(const NavPoint& startPt, const NavPoint& endPt, PolyPath& path);
  double GetPathDistance(const NavPoint& startPt, const NavPoint& endPt);
  // The corners of the shortest way through the polygons of a path, as many as the
  // smallest buffer holds. `options` are bits of PathBuildFlags.
  bool FindStraightPath(const Vector3& startPos, const Vector3& endPos, std::span<const PolyId> path, std::span<Vector3> straightPath,
                        std::span<int32_t> straightPathFlags, std::span<PolyId> straightPathRefs, int32_t& straightPathCount,
                        int32_t options) const;
  bool Raycast(const NavPoint& startPoint, const Vector3& endPos, std::span<PolyId> path, RaycastHit& hit) const;
  // Slides along the walls towards the end; the height stays that of the start.
  bool MoveAlongSurface(const NavPoint& startPoint, const Vector3& endPos, Vector3& resultPos, PolyPath& visited) const;

  // Anywhere on the mesh.
  NavPoint FindRandomPoint();
  // Within the radius, on ground that is reached without leaving the circle.
  NavPoint FindRandomPointAroundCircleOVK(const NavPoint& center, double radius);
  // The polygons reached without leaving the circle.
  bool FindLocalNeighbourhood(const NavPoint& center, double radius, PolyPath& result);

  // FindPath in pieces, over many calls; any other search of this query ends it.
  bool InitSlicedFindPath(const NavPoint& startPoint, const NavPoint& endPoint);
  // Takes up to so many steps, any number if it is -1. Fewer than the limit: it is done.
  int32_t UpdateSlicedFindPath(int32_t maxIter);
  // Of a path that is too long the first polygons remain.
  void FinalizeSlicedFindPath(PolyPath& path);
  // The same, but along an existing path as far as the search has followed it.
  void FinalizedSlicedPathPartial(std::span<const PolyId> existing, PolyPath& path);

 private:
  template <class Distance>
  bool FindNearest(const Vector3& center, const Vector3& extents, NavPoint& nearestPt, Distance distance) const;

  const std::unique_ptr<PathSearch> search_;
  std::vector<PolyId> way_;
  Util::Random random_;
};

}  // namespace Meshwalk
