/*
 * Answers spatial questions in two ways. The const methods look polygons up in the mesh and walk
 * from face to face over portals and neighbours, with their state in local variables. The path
 * methods run search_ and collect its result in way_, which holds the polygons from the far end
 * back to the start. A sliced search needs InitSlicedFindPath to succeed first, then calls of
 * UpdateSlicedFindPath, then one of the finalizing methods; FindPath and GetPathDistance begin a
 * search of their own on the same state.
 */
#include "navigation/Meshwalk/NavMeshQuery.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/Errors.h"
#include "foundation/ChromeProfileAspect/ChromeProfileManager.h"
#include "navigation/Meshwalk/Ground.h"
#include "navigation/Meshwalk/PathSearch.h"
#include "navigation/Meshwalk/PolyPath.h"
#include "navigation/Meshwalk/TiledNavMesh.h"

namespace Meshwalk {

using namespace Geometry;
using namespace Pathfinding;

namespace {

using Profile = ChromeProfileAspect::ChromeProfileAttribute;

// Lets the constructor reject a null mesh before PathSearch gets a reference to it.
const TiledNavMesh& Existing(const std::shared_ptr<const TiledNavMesh>& mesh) {
  if (!mesh) throw ArgumentNullError("mesh");
  return *mesh;
}

}  // namespace

// The member NavMesh is declared before search_ and so is initialized first. Existing reads that
// member, as the parameter `mesh` has been moved from by then.
NavMeshQuery::NavMeshQuery(std::shared_ptr<const TiledNavMesh> mesh, int32_t maxNodes, Util::Random random)
    : NavMesh(std::move(mesh)), search_(std::make_unique<PathSearch>(Existing(NavMesh), maxNodes)), random_(random) {}

// Defined here, where PathSearch is a complete type, which the unique_ptr needs to delete it. The
// header only declares the class.
NavMeshQuery::~NavMeshQuery() = default;

bool NavMeshQuery::QueryPolygons(const Vector3& center, const Vector3& extent, PolyPath& polys) const {
  const Profile profile("NavMeshQuery", "QueryPolygons");
  polys.Clear();
  NavMesh->ForEachFace(center - extent, center + extent, [&](const Face& face) { return polys.Add(face.Id) && !polys.IsFull(); });
  return !polys.empty();
}

// The polygon of the smallest distance(face, closest point on the ground), which sets the
// point's height; the first of equals.
template <class Distance>
bool NavMeshQuery::FindNearest(const Vector3& center, const Vector3& extents, NavPoint& nearestPt, Distance distance) const {
  const Profile profile("NavMeshQuery", "FindNearest");
  nearestPt = {PolyId::Null, center};
  double best = INFINITY;
  const Face* nearest = nullptr;
  NavMesh->ForEachFace(center - extents, center + extents, [&](const Face& face) {
    // Not const, since `distance` may take the point by reference and correct its height before it
    // is stored.
    Vector3 closest = TiledNavMesh::ClosestOnGround(face, center);
    const double d = distance(face, closest);
    if (d < best) best = d, nearest = &face, nearestPt.Position = closest;
    // Nothing can beat a distance of 0, so the callback then asks for no more faces.
    return best > 0;
  });
  if (!nearest) return false;
  nearestPt.Polygon = nearest->Id;
  // The height is set again for the winner, because a `distance` that looks only at the ground
  // plane leaves it alone.
  NavMesh->ClosestHeight(*nearest, nearestPt.Position, nearestPt.Position.Y);
  return true;
}

bool NavMeshQuery::FindNearestPolyWithOutY(const Vector3& center, const Vector3& extents, NavPoint& nearestPt) const {
  return FindNearest(center, extents, nearestPt, [&](const Face&, const Vector3& closest) { return DistanceSquared2D(center, closest); });
}

bool NavMeshQuery::FindNearestPoly(const Vector3& center, const Vector3& extents, NavPoint& nearestPt) const {
  return FindNearest(center, extents, nearestPt, [&](const Face& face, Vector3& closest) {
    NavMesh->ClosestHeight(face, closest, closest.Y);
    if (!TiledNavMesh::IsOver(face, center)) return (closest - center).LengthSquared();
    // A height difference that the agent can climb doesn't count as a distance.
    const double drop = std::max(0.0, std::abs(center.Y - closest.Y) - NavMesh->WalkableClimb(face));
    return drop * drop;
  });
}

NavPoint NavMeshQuery::FindNearestPoly(const Vector3& center, const Vector3& extents) const {
  NavPoint nearest;
  FindNearestPoly(center, extents, nearest);
  return nearest;
}

bool NavMeshQuery::GetPolyHeight(PolyId polygon, const Vector3& pos, double& height) const {
  const Profile profile("NavMeshQuery", "GetPolyHeight");
  const Face* face = NavMesh->Find(polygon);
  if (!face) return false;
  if (face->Type != PolygonType::OffMeshConnection) return NavMesh->ClosestHeight(*face, pos, height);
  // For a connection the height is that of its point closest to `pos`, and the call succeeds
  // wherever `pos` lies.
  height = TiledNavMesh::ClosestOnGround(*face, pos).Y;
  return true;
}

bool NavMeshQuery::ClosestPointOnPoly(PolyId polygon, const Vector3& pos, Vector3& closest, bool& posOverPoly) const {
  const Profile profile("NavMeshQuery", "ClosestPointOnPoly");
  const Face* face = NavMesh->Find(polygon);
  // A polygon that the mesh doesn't have leaves both results untouched.
  if (!face) return false;
  closest = NavMesh->ClosestPoint(*face, pos);
  posOverPoly = TiledNavMesh::IsOver(*face, pos);
  return true;
}

bool NavMeshQuery::InitSlicedFindPath(const NavPoint& startPoint, const NavPoint& endPoint) {
  const Profile profile("NavMeshQuery", "InitSlicedFindPath");
  const Face *start = NavMesh->Find(startPoint.Polygon), *end = NavMesh->Find(endPoint.Polygon);
  // Search state from an earlier call stays as it was here, so a caller must look at the result
  // before it goes on with the sliced search.
  if (!start || !end) return false;
  search_->Begin(*start, startPoint.Position, *end, endPoint.Position);
  return true;
}

int32_t NavMeshQuery::UpdateSlicedFindPath(int32_t maxIter) {
  const Profile profile("NavMeshQuery", "UpdateSlicedFindPath");
  return search_->Run(maxIter);
}

void NavMeshQuery::FinalizeSlicedFindPath(PolyPath& path) { FinalizedSlicedPathPartial({}, path); }

void NavMeshQuery::FinalizedSlicedPathPartial(std::span<const PolyId> existing, PolyPath& path) {
  const Profile profile("NavMeshQuery", "FinalizedSlicedPathPartial");
  search_->Walk(way_);
  // Tries the existing path from its far end, so the first polygon that the search can walk to is
  // the furthest one it has reached. With no existing path the loop is skipped and the result of
  // Walk stands.
  for (size_t i = existing.size(); i-- > 0;) {
    const Face* face = NavMesh->Find(existing[i]);
    if (face && search_->WalkTo(*face, way_)) break;
  }
  path.Clear();
  // way_ runs backwards, so this adds from the start and stops when the list is full. Of A B C D E
  // a list for three gets A B C.
  for (auto id = way_.rbegin(); id != way_.rend() && path.Add(*id); ++id) continue;
}

bool NavMeshQuery::FindPath(const NavPoint& startPt, const NavPoint& endPt, PolyPath& path) {
  const Profile profile("NavMeshQuery", "FindPath");
  path.Clear();
  if (!InitSlicedFindPath(startPt, endPt)) return false;
  search_->Run(-1);
  search_->Walk(way_);
  // Starting the index at the capacity skips the polygons nearest the start, yet the rest is still
  // added in walking order. Of A B C D E a list for three gets C D E.
  for (size_t i = std::min(way_.size(), path.Capacity()); i-- > 0;) path.Add(way_[i]);
  return true;
}

// Runs a whole search for the length alone. None is returned if either polygon doesn't exist.
double NavMeshQuery::GetPathDistance(const NavPoint& startPt, const NavPoint& endPt) {
  const Profile profile("NavMeshQuery", "GetPathDistance");
  if (!InitSlicedFindPath(startPt, endPt)) return None;
  search_->Run(-1);
  return search_->Length();
}

// Follows the ray from polygon to polygon: find the edge it leaves through, then the portal at
// that spot, until the end lies within the polygon or no portal opens. hit.t doubles as the
// progress so far. A full `path` buffer stops the recording, not the ray.
bool NavMeshQuery::Raycast(const NavPoint& startPoint, const Vector3& endPos, std::span<PolyId> path, RaycastHit& hit) const {
  const Profile profile("NavMeshQuery", "Raycast");
  hit = {};
  const Face* face = NavMesh->Find(startPoint.Polygon);
  if (!face) return false;
  const Vector3 &start = startPoint.Position, way = endPos - start;
  // No straight way meets a face twice; a mesh that was built badly must not hold us either.
  for (size_t steps = NavMesh->Faces().size(); steps > 0; --steps) {
    if (static_cast<size_t>(hit.PathCount) < path.size()) path[hit.PathCount++] = face->Id;

    // The first edge that the ray leaves through. Where it came in doesn't matter, so a
    // start that lies beside its polygon by a rounding error is none the worse.
    double exit = None;
    int edge = -1;
    Vector3 outward;
    for (int k = 0; k < face->CornerCount; ++k) {
      const Vector3 &a = face->Corners[k], &b = face->Corners[(k + 1) % face->CornerCount];
      // Points out of the polygon: for corners that turn left this is the right-hand side of the
      // edge, and a negative Turn flips it. Its length is that of the edge, which cancels out in
      // the division for t.
      const Vector3 normal = Vector3{b.Z - a.Z, 0, a.X - b.X} * (face->Turn < 0 ? -1 : 1);
      const double speed = way.X * normal.X + way.Z * normal.Z;
      // The ray runs along this edge or inwards through it, so it can't leave here. If start and
      // end coincide, that holds for every edge, `exit` stays None and no hit is reported.
      if (speed <= 0) continue;
      // The part of the way at which the ray crosses the edge's line. With the edge at X = 4, a
      // start at X = 1 and a way of 10 along X, it is 3 / 10 = 0.3.
      const double t = ((a.X - start.X) * normal.X + (a.Z - start.Z) * normal.Z) / speed;
      if (t < exit) exit = t, edge = k, outward = normal;
    }
    if (exit >= 1) {
      hit.t = None;
      return true;
    }
    // Rounding may put an exit slightly before the previous one; the maximum keeps the ray from
    // going backwards.
    hit.t = std::max(hit.t, exit);

    const Vector3 crossing = Lerp(start, endPos, hit.t);
    const Face* next = nullptr;
    for (const Portal& portal : NavMesh->Portals(*face)) {
      if (portal.Edge != edge || portal.To < 0) continue;
      const Vector3 &right = portal.Right, along = portal.Left - right;
      // The crossing projected onto the portal, scaled by the portal's length, so it is compared
      // with the squared length and needs no root. On a portal of length 2, a crossing 1.5 from
      // its right end gives 3, within 0 to 4.
      const double place = (crossing.X - right.X) * along.X + (crossing.Z - right.Z) * along.Z;
      if (!portal.IsWhole && !(place >= 0 && place <= DistanceSquared2D(right, portal.Left))) continue;
      next = &NavMesh->Faces()[portal.To];
      break;
    }
    if (!next) {
      // Reversed and brought to length 1, so the normal points from the wall back to the side of
      // the ray.
      hit.Normal = outward * (-1 / std::hypot(outward.X, outward.Z));
      return true;
    }
    face = next;
  }
  return true;
}

// Searches outwards from the start polygon, breadth first, for the one that holds the end. Failing
// that, it takes the point nearest to the end on any wall it came across. Each step remembers its
// predecessor, from which the list of visited polygons is rebuilt.
bool NavMeshQuery::MoveAlongSurface(const NavPoint& startPoint, const Vector3& endPos, Vector3& resultPos, PolyPath& visited) const {
  const Profile profile("NavMeshQuery", "MoveAlongSurface");
  visited.Clear();
  const Face* start = NavMesh->Find(startPoint.Polygon);
  if (!start) return false;

  struct Step {
    const Face* At;
    int Before;
  };
  constexpr int kSteps = 48;
  std::array<Step, kSteps> steps;
  int count = 0, last = 0;
  steps[count++] = {start, -1};

  // Stands if the search finds neither the end nor a wall.
  resultPos = startPoint.Position;
  double best = INFINITY;
  // Only what touches the circle around the way can matter.
  const Vector3 middle = Lerp(startPoint.Position, endPos, 0.5);
  const double reach = Distance2D(startPoint.Position, endPos) / 2 + 0.001f;
  for (int i = 0; i < count; ++i) {
    const Face& face = *steps[i].At;
    if (TiledNavMesh::IsOver(face, endPos)) {
      resultPos = endPos;
      last = i;
      break;
    }
    for (int k = 0; k < face.CornerCount; ++k) {
      const Vector3 &a = face.Corners[k], &b = face.Corners[(k + 1) % face.CornerCount];
      bool isWall = true;
      const auto enter = [&](int32_t index) {
        // Set before the tests below: an edge with a polygon behind it is no wall even if that
        // polygon is known, too far away or beyond the room in `steps`.
        isWall = false;
        const Face* to = &NavMesh->Faces()[index];
        const bool isKnown = std::any_of(steps.begin(), steps.begin() + count, [to](const Step& step) { return step.At == to; });
        if (isKnown || count == kSteps || SegmentDistanceSquared2D(a, b, middle) > reach * reach) return;
        steps[count++] = {to, i};
      };
      if (face.Neighbours[k] >= 0) {
        enter(face.Neighbours[k]);
      } else if (face.Neighbours[k] == Face::Border) {
        // Several polygons of other tiles may share one border edge, so each of its portals is
        // entered. An edge without an open one remains a wall.
        for (const Portal& portal : NavMesh->Portals(face))
          if (portal.Edge == k && portal.To >= 0) enter(portal.To);
      }
      if (!isWall) continue;
      const Vector3 point = Lerp(a, b, NearestOnSegment2D(a, b, endPos));
      const double distance = DistanceSquared2D(point, endPos);
      // Only a strictly smaller distance counts, so of equally near points the one found first
      // stays.
      if (distance < best) best = distance, resultPos = point, last = i;
    }
  }
  resultPos.Y = startPoint.Position.Y;

  std::array<PolyId, kSteps> way;
  size_t length = 0;
  // Leads from the last step back to the start, whose Before is -1. The next loop adds them in
  // reverse, so `visited` begins with the start polygon and, if it is too small, lacks those at
  // the far end.
  for (int i = last; i >= 0; i = steps[i].Before) way[length++] = steps[i].At->Id;
  while (length > 0 && visited.Add(way[length - 1])) --length;
  return true;
}

}  // namespace Meshwalk
