// The random points of NavMeshQuery.
#include <array>
#include <cmath>
#include <numbers>

#include "base/Errors.h"
#include "navigation/Meshwalk/Ground.h"
#include "navigation/Meshwalk/NavMeshQuery.h"
#include "navigation/Meshwalk/PathSearch.h"
#include "navigation/Meshwalk/PolyPath.h"

namespace Meshwalk {

using namespace Geometry;
using namespace Pathfinding;

namespace {

// A convex outline on the ground, anticlockwise.
struct Outline {
  // A cut along a line gives a convex outline at most one more point, so 16 points and the three
  // edges of a face need no more than 19.
  static constexpr int kCirclePoints = 16;
  std::array<Vector3, kCirclePoints + VERTS_PER_POLYGON> Points;
  int Count = 0;

  void Add(const Vector3& point) {
    if (static_cast<size_t>(Count) < Points.size()) Points[Count++] = point;
  }
  double Area() const {
    double area = 0;
    for (int i = 2; i < Count; ++i) area += Turn2D(Points[0], Points[i - 1], Points[i]) / 2;
    return area;
  }
};

// Swaps two corners of a face that turns the other way, so that Area doesn't come out negative.
Outline Whole(const Face& face) {
  Outline outline;
  outline.Add(face.Corners[0]);
  outline.Add(face.Corners[face.Turn > 0 ? 1 : 2]);
  outline.Add(face.Corners[face.Turn > 0 ? 2 : 1]);
  return outline;
}

Outline Circle(const Vector3& center, double radius) {
  Outline circle;
  for (int i = 0; i < Outline::kCirclePoints; ++i) {
    const double angle = i * 2 * std::numbers::pi / Outline::kCirclePoints;
    circle.Add(center + Vector3{std::cos(angle), 0, std::sin(angle)} * radius);
  }
  return circle;
}

// The part of the outline that lies over the face.
Outline Clip(Outline outline, const Face& face) {
  // Each edge of the face cuts away what lies on its outer side; Turn makes the inner side
  // positive for both directions. If nothing is left, the later edges have nothing to go through.
  for (int k = 0; k < VERTS_PER_POLYGON; ++k) {
    const Vector3 &a = face.Corners[k], &b = face.Corners[(k + 1) % VERTS_PER_POLYGON];
    Outline inside;
    for (int i = 0; i < outline.Count; ++i) {
      const Vector3 &p = outline.Points[i], &q = outline.Points[(i + 1) % outline.Count];
      const double atP = Turn2D(a, b, p) * face.Turn, atQ = Turn2D(a, b, q) * face.Turn;
      if (atP >= 0) inside.Add(p);
      // With 3 at p and -1 at q the edge is crossed at 3 / 4 of the way. A point right on the edge
      // is kept above and adds no second one here.
      if ((atP > 0 && atQ < 0) || (atP < 0 && atQ > 0)) inside.Add(Lerp(p, q, atP / (atP - atQ)));
    }
    outline = inside;
  }
  return outline;
}

// Picks a triangle of the fan by its area, then a point in it. With areas 1 and 3 and a rest of 2,
// the first is passed and the second remains. The last one isn't tested, so a rounding error can't
// lead past the end.
Vector3 PointIn(const Outline& outline, Util::Random& random) {
  double rest = random.NextDouble() * outline.Area();
  int i = 2;
  for (; i < outline.Count - 1; ++i) {
    const double area = Turn2D(outline.Points[0], outline.Points[i - 1], outline.Points[i]) / 2;
    if (rest < area) break;
    rest -= area;
  }
  // Folding the square over its diagonal spreads the points evenly.
  double s = random.NextDouble(), t = random.NextDouble();
  if (s + t > 1) s = 1 - s, t = 1 - t;
  const Vector3& a = outline.Points[0];
  return a + (outline.Points[i - 1] - a) * s + (outline.Points[i] - a) * t;
}

// Chooses one of many by weight, without a list of them.
struct Lottery {
  Util::Random& random;
  double Sum = 0;

  // With weights 1 and 3 the first is taken for certain and the second replaces it three times in
  // four, so each wins by its share. The caller must let a later hit replace the earlier one.
  bool Takes(double weight) {
    Sum += weight;
    return weight > 0 && random.NextDouble() * Sum <= weight;
  }
};

}  // namespace

// The tile is drawn first, without regard to its size, and only then a ground face in it by area.
// It throws if that tile has no ground with an area.
NavPoint NavMeshQuery::FindRandomPoint() {
  const std::vector<MeshTile>& tiles = NavMesh->tiles();
  if (tiles.empty()) throw InvalidOperationError("No tiles?");
  const Face* chosen = nullptr;
  Lottery lottery{random_};
  for (const Face& face : NavMesh->FacesOf(tiles[random_.Next(static_cast<int32_t>(tiles.size()))]))
    if (face.Type == PolygonType::Ground && lottery.Takes(Whole(face).Area())) chosen = &face;
  if (!chosen) throw InvalidOperationError("No polys?");

  NavPoint point{chosen->Id, PointIn(Whole(*chosen), random_)};
  // The point lies on the flat face; its height comes from the detail triangles and stays as it is
  // if none of them holds the point.
  NavMesh->ClosestHeight(*chosen, point.Position, point.Position.Y);
  return point;
}

NavPoint NavMeshQuery::FindRandomPointAroundCircleOVK(const NavPoint& center, double radius) {
  if (center.Polygon.IsNull()) throw ArgumentNullError("startRef", "Null poly reference");
  const Face* start = NavMesh->Find(center.Polygon);
  if (!start) throw ArgumentError("Poly reference is not valid for this navmesh", "startRef");

  const Outline circle = Circle(center.Position, radius);
  const Face* chosen = nullptr;
  Outline region;
  Lottery lottery{random_};
  // Around starts search_ anew, so a way that was being searched there is lost. It also passes
  // through faces that aren't ground, which are left out here.
  for (int32_t index : search_->Around(*start, center.Position, radius)) {
    const Face& face = NavMesh->Faces()[index];
    if (face.Type != PolygonType::Ground) continue;
    const Outline part = Clip(circle, face);
    if (lottery.Takes(part.Area())) chosen = &face, region = part;
  }
  // A circle too small to hold anything, or beside its polygon.
  if (!chosen) return {start->Id, NavMesh->ClosestPoint(*start, center.Position)};

  NavPoint point{chosen->Id, PointIn(region, random_)};
  NavMesh->ClosestHeight(*chosen, point.Position, point.Position.Y);
  return point;
}

// The start comes first in the result. What doesn't fit is dropped, and the answer is still true.
bool NavMeshQuery::FindLocalNeighbourhood(const NavPoint& center, double radius, PolyPath& result) {
  result.Clear();
  const Face* start = NavMesh->Find(center.Polygon);
  if (!start) return false;
  for (int32_t index : search_->Around(*start, center.Position, radius)) result.Add(NavMesh->Faces()[index].Id);
  return true;
}

}  // namespace Meshwalk
