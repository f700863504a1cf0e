/*
 * Checks the searches of NavMeshQuery against results worked out by hand: nearest polygons, paths
 * over polygons and their corners, rays, sliding along walls, and random points. Most tests run on
 * flat ground with a hole in the middle, once with its polygons anticlockwise and once clockwise,
 * and expect the same answers from both. The rest use the two floors of DefaultMesh, where height
 * matters, or a mesh made from a drawing. The Query helper first turns plain coordinates into a
 * point on the mesh and then passes it to the search under test.
 */
#include <gtest/gtest.h>

#include <array>
#include <cmath>

#include "base/Errors.h"
#include "navigation/Meshwalk/AgentParams.h"
#include "navigation/Meshwalk/DefaultMesh.h"
#include "navigation/Meshwalk/GridMesh.h"
#include "navigation/Meshwalk/Ground.h"
#include "navigation/Meshwalk/NavMeshJsonSerializer.h"
#include "navigation/Meshwalk/NavMeshQuery.h"
#include "navigation/Meshwalk/PathSearch.h"
#include "navigation/Meshwalk/PolyPath.h"

using namespace Meshwalk;
using namespace Meshwalk::Geometry;
using namespace Meshwalk::Pathfinding;

namespace {

// Extents of no width but great height: they take in whatever lies straight above or below a
// point.
constexpr Vector3 kAtPoint{0, 50000, 0};
using Corners = std::vector<Vector3>;

// The random numbers have a fixed seed, so the tests of random points give the same result on each
// run.
struct Query : NavMeshQuery {
  explicit Query(std::shared_ptr<const TiledNavMesh> mesh) : NavMeshQuery(mesh, mesh->maxPolys, Util::Random(1)) {}

  NavPoint At(double x, double z) const {
    NavPoint point;
    EXPECT_TRUE(FindNearestPolyWithOutY({x, 0, z}, kAtPoint, point));
    return point;
  }
  std::vector<int32_t> Path(const NavPoint& from, const NavPoint& to, size_t capacity = 256) {
    PolyPath path(capacity);
    EXPECT_TRUE(FindPath(from, to, path));
    std::vector<int32_t> ids;
    for (PolyId id : path) ids.push_back(id.Id);
    return ids;
  }
  Corners Straight(const Vector3& from, const Vector3& to, int32_t options = 0, size_t room = 16) {
    PolyPath path;
    EXPECT_TRUE(FindPath(At(from.X, from.Z), At(to.X, to.Z), path));
    Corners points(room);
    int32_t count;
    // Filled with values that no result has, so that an entry left unwritten can't pass for one.
    // Both lists keep their full length, while the points are cut to the count.
    flags.assign(room, -1);
    polygons.assign(room, PolyId(-1));
    EXPECT_TRUE(FindStraightPath(from, to, path, points, flags, polygons, count, options));
    points.resize(static_cast<size_t>(count));
    return points;
  }

  std::vector<int32_t> flags;
  std::vector<PolyId> polygons;
};

// Ground from -14 to 14 with a hole from -4 to 4. Each cell has two polygons, the first
// at its lower right; ids begin at 16:
//
//   26 27 | 28 29 | 30 31     z
//   22 23 |  hole | 24 25     |
//   16 17 | 18 19 | 20 21     +-- x
const std::array<double, 4> kLines{-14, -4, 4, 14};
// The eight cells left have 16 polygons, so the ids run from 16 to 31 and 32 already has another
// salt.
const std::array<std::pair<int32_t, int32_t>, 1> kMiddle{{{1, 1}}};

// The same with all polygons turned round.
std::shared_ptr<const TiledNavMesh> Clockwise(const TiledNavMesh& mesh) {
  MeshTile tile = mesh.tiles()[0];
  // Corners a, b, c become a, c, b. The edges ab, bc, ca turn into ac, cb, ba: the first and the
  // last change places and the middle one stays. So neighbours 0 and 2 are swapped, and a link on
  // edge 0 moves to edge 2 - 0 = 2. If one of the three steps were left out, neighbours and links
  // would belong to the wrong edges.
  for (Poly& polygon : tile.Polys.Edit()) {
    std::swap(polygon.Verts.At(1), polygon.Verts.At(2));
    std::swap(polygon.Neis.At(0), polygon.Neis.At(2));
    for (int32_t i = polygon.FirstLink; i != -1; i = tile.Links[i].Next) {
      int32_t& edge = tile.Links.At(static_cast<size_t>(i)).Edge;
      edge = 2 - edge;
    }
  }
  auto turned = std::make_shared<TiledNavMesh>(mesh.origin, mesh.tileWidth, mesh.tileHeight, 1, mesh.maxPolys);
  turned->AddTile(std::move(tile));
  return turned;
}

class EitherWinding : public testing::TestWithParam<bool> {
 protected:
  // Has to be declared before the query, which is built from it.
  const std::shared_ptr<const TiledNavMesh> mesh = MakeGridMesh(kLines, kLines, kMiddle);
  Query query{GetParam() ? Clockwise(*mesh) : mesh};
};
INSTANTIATE_TEST_SUITE_P(Mesh, EitherWinding, testing::Bool());

TEST_P(EitherWinding, FindsTheNearestPolygon) {
  EXPECT_EQ(query.At(0, -10).Polygon, PolyId(18));
  EXPECT_EQ(query.At(13, 13).Polygon, PolyId(30));
  // On the edge of two the first one wins.
  EXPECT_EQ(query.At(-9, -9).Polygon, PolyId(16));
  EXPECT_EQ(query.At(-4, -14).Polygon, PolyId(16));

  NavPoint point;
  EXPECT_TRUE(query.FindNearestPolyWithOutY({17, 900, 0}, {5, 50000, 5}, point));
  // The box around x = 17 begins at 12 and reaches the ground, whose nearest point is on the
  // border at 14. Around 21 it begins at 16, past the bounds.
  EXPECT_EQ(point, (NavPoint{PolyId(24), {14, 0, 0}}));
  // The box touches the tile's bounds, which end at 15, or it doesn't: the same on all sides.
  for (const Vector3& far : {Vector3{21, 0, 0}, Vector3{-21, 0, 0}, Vector3{0, 0, 21}, Vector3{0, 0, -21}, Vector3{NAN, 0, 0}}) {
    EXPECT_FALSE(query.FindNearestPolyWithOutY(far, {5, 50000, 5}, point)) << far.X << ' ' << far.Z;
    // The point still held polygon 24 from the call before, so a failed search has to clear it.
    EXPECT_TRUE(point.Polygon.IsNull());
  }
}

TEST_P(EitherWinding, ListsPolygons) {
  const auto ids = [](const PolyPath& path) { return std::vector<PolyId>(path.begin(), path.end()); };
  PolyPath polygons(3);
  EXPECT_TRUE(query.QueryPolygons({-9, 0, 9}, {2, 1, 2}, polygons));
  EXPECT_EQ(ids(polygons), (std::vector{PolyId(26), PolyId(27)}));
  EXPECT_TRUE(query.QueryPolygons({}, {50, 1, 50}, polygons));
  EXPECT_EQ(ids(polygons), (std::vector{PolyId(16), PolyId(17), PolyId(18)})) << "as many as it holds";
  // The box from -1 to 1 lies wholly in the hole.
  EXPECT_FALSE(query.QueryPolygons({}, {1, 1, 1}, polygons));
  // Reached over the edges that the circle touches.
  EXPECT_TRUE(query.FindLocalNeighbourhood(query.At(0, 12), 3, polygons));
  EXPECT_EQ(ids(polygons), (std::vector{PolyId(29), PolyId(28)}));
}

TEST_P(EitherWinding, WalksAroundTheHole) {
  EXPECT_EQ(query.Path(query.At(-10, -12), query.At(10, 12)), (std::vector{16, 17, 22, 23, 26, 29, 28, 31}));
  EXPECT_EQ(query.Path(query.At(-10, -12), query.At(10, 12), 3), (std::vector{29, 28, 31})) << "the end of a long path remains";
  EXPECT_EQ(query.Path(query.At(-10, -12), query.At(-9, -12)), (std::vector{16}));
  PolyPath path;
  EXPECT_FALSE(query.FindPath(query.At(0, 9), NavPoint::Null, path));
  // An id that isn't in the mesh fails like a null one.
  EXPECT_FALSE(query.FindPath({PolyId(32), {}}, query.At(0, 9), path));

  EXPECT_EQ(query.Straight({-10, 0, -12}, {10, 0, 12}), (Corners{{-10, 0, -12}, {-4, 0, 4}, {10, 0, 12}}));
  EXPECT_EQ(query.flags[0], StraightPathFlags::Start);
  EXPECT_EQ(query.flags[1], 0);
  EXPECT_EQ(query.flags[2], StraightPathFlags::End);
  // The end has no polygon to go on to.
  EXPECT_EQ(query.polygons[2], PolyId::Null);
  EXPECT_EQ(query.Straight({10, 0, 12}, {-10, 0, -12}), (Corners{{10, 0, 12}, {4, 0, -4}, {-10, 0, -12}}));
  // The line passes x = -4 at z = 9, above the hole's corner at z = 4, so no corner is needed.
  EXPECT_EQ(query.Straight({-13, 0, 0}, {0, 0, 13}), (Corners{{-13, 0, 0}, {0, 0, 13}})) << "just past the corner";
  EXPECT_EQ(query.Straight({-10, 0, -12}, {10, 0, 12}, 0, 2).size(), 2u);

  // Away from the wall: the middle of the last edge at the corner.
  EXPECT_EQ(query.Straight({-10, 0, -12}, {10, 0, 12}, PathBuildFlags::Roundabout), (Corners{{-10, 0, -12}, {0, 0, 9}, {10, 0, 12}}));
  // Each edge on the way; all areas are the same.
  EXPECT_EQ(query.Straight({-10, 0, -12}, {10, 0, 12}, PathBuildFlags::AllCrossingVertices).size(), 6u);
  EXPECT_EQ(query.Straight({-10, 0, -12}, {10, 0, 12}, PathBuildFlags::AreaCrossingVertices).size(), 3u);
}

TEST_P(EitherWinding, CastsRays) {
  const auto cast = [&](Vector3 from, Vector3 to) {
    RaycastHit hit;
    EXPECT_TRUE(query.Raycast(query.At(from.X, from.Z), to, {}, hit));
    return hit;
  };
  EXPECT_EQ(cast({-10, 0, 0}, {-5, 0, 3}).t, NavMeshQuery::None);
  EXPECT_EQ(cast({-10, 0, 0}, {-4, 0, 0}).t, NavMeshQuery::None) << "up to the wall";
  const RaycastHit hit = cast({-10, 0, 0}, {10, 0, 0});
  // The wall at x = -4 is reached after 6 of 20 units.
  EXPECT_DOUBLE_EQ(hit.t, 0.3);
  EXPECT_EQ(hit.Normal, (Vector3{-1, 0, 0}));
  // z falls from -9 to -19 and meets the border at -14 halfway.
  EXPECT_DOUBLE_EQ(cast({-9, 0, -9}, {9, 0, -19}).t, 0.5) << "through three cells to the border";
  // Along walls, from corners, and exactly through them.
  EXPECT_EQ(cast({-4, 0, -4}, {-4, 0, 14}).t, NavMeshQuery::None);
  EXPECT_EQ(cast({-14, 0, -14}, {-4, 0, 14}).t, NavMeshQuery::None);
  EXPECT_EQ(cast({-14, 0, 0}, {0, 0, 14}).t, NavMeshQuery::None);
  // A ray of no length, on the border itself, doesn't count as a hit.
  EXPECT_EQ(cast({0, 0, -14}, {0, 0, -14}).t, NavMeshQuery::None);
  RaycastHit none;
  EXPECT_FALSE(query.Raycast(NavPoint::Null, {1, 0, 0}, {}, none));

  std::array<PolyId, 2> path;
  // The ray along the border passes more polygons than the array has room for; the count stays
  // within the array.
  query.Raycast(query.At(-13, -14), {13, 0, -14}, path, none);
  EXPECT_EQ(none.PathCount, 2);
  EXPECT_EQ(path[1], PolyId(19));
}

TEST_P(EitherWinding, SlidesAlongWalls) {
  PolyPath visited;
  Vector3 result;
  const auto move = [&](Vector3 from, Vector3 to) {
    NavPoint start = query.At(from.X, from.Z);
    // A height unlike that of the ground, which is 0, shows whether the move touches it.
    start.Position.Y = 7;
    EXPECT_TRUE(query.MoveAlongSurface(start, to, result, visited));
    EXPECT_EQ(visited.front(), start.Polygon);
    EXPECT_EQ(result.Y, 7) << "the height is none of its business";
    return Vector3{result.X, 0, result.Z};
  };
  EXPECT_EQ(move({-10, 0, 0}, {-9, 0, 1}), (Vector3{-9, 0, 1}));
  // The wall stops x at -4, while z still reaches its target.
  EXPECT_EQ(move({-5, 0, 0}, {-1, 0, 2}), (Vector3{-4, 0, 2}));
  // The way leads exactly through the hole's corner at (-4, 4), which must not hold it up.
  EXPECT_EQ(move({-5, 0, 3}, {3, 0, 11}), (Vector3{3, 0, 11}));
  EXPECT_EQ(visited.back(), PolyId(28));
  // Both borders stop the move, which ends in the ground's corner.
  EXPECT_EQ(move({12, 0, 12}, {20, 0, 20}), (Vector3{14, 0, 14}));
}

TEST_P(EitherWinding, RandomPointsStayInTheCircle) {
  // The ground is 5 wide on either side of this point, so a circle of 6 loses equal parts left and
  // right, and half of the points should fall on each side.
  const NavPoint center = query.At(-9, 0);
  int beyond = 0;
  for (int i = 0; i < 1000; ++i) {
    const NavPoint point = query.FindRandomPointAroundCircleOVK(center, 6);
    ASSERT_LE(Distance2D(point.Position, center.Position), 6);
    ASSERT_TRUE(TiledNavMesh::IsOver(*query.NavMesh->Find(point.Polygon), point.Position));
    beyond += point.Position.X < -9;
  }
  EXPECT_NEAR(beyond, 500, 60);  // a wall takes as much from either side

  // Wholly inside a polygon, at its very edge, and off it.
  EXPECT_NE(query.FindRandomPointAroundCircleOVK(query.At(-6, -12), 0.5).Position, query.At(-6, -12).Position);
  EXPECT_LE(Distance2D(query.FindRandomPointAroundCircleOVK(query.At(-14, -14), 1e-9).Position, {-14, 0, -14}), 1e-9);
  // The position is 6 away from its polygon and the circle reaches only 1, so the nearest point of
  // the polygon is returned.
  EXPECT_EQ(query.FindRandomPointAroundCircleOVK({PolyId(16), {-9, 0, -20}}, 1).Position, (Vector3{-9, 0, -14}));
  // A null polygon and an id that isn't in the mesh raise different errors.
  EXPECT_THROW(query.FindRandomPointAroundCircleOVK(NavPoint::Null, 1), ArgumentNullError);
  EXPECT_THROW(query.FindRandomPointAroundCircleOVK({PolyId(5), {}}, 1), ArgumentError);
}

TEST_P(EitherWinding, RandomPointsAreSpreadEvenly) {
  int left = 0;
  for (int i = 0; i < 1000; ++i) {
    const NavPoint point = query.FindRandomPoint();
    ASSERT_TRUE(TiledNavMesh::IsOver(*query.NavMesh->Find(point.Polygon), point.Position));
    left += point.Position.X < -4;
  }
  // The strip left of the hole is 10 x 28 = 280, and the whole ground 28 x 28 - 8 x 8 = 720, so
  // about 388 of 1000 points belong there.
  EXPECT_NEAR(left, 1000 * 280 / 720, 60);
}

TEST(Floors, PathsEndWhereTheyAreNearestToTheTarget) {
  Query query(IO::Json::NavMeshJsonSerializer::DeserializeFromJSONAsString(DefaultMesh));
  const NavPoint below{PolyId(4), {5, -1, -5}}, beside{PolyId(5), {-5, -1, 5}}, above{PolyId(7), {-5, 1, 5}};
  EXPECT_EQ(query.Path(below, beside), (std::vector{4, 5}));
  // Nothing connects the floors, yet a path is found: it ends at 5, right below the target. Only
  // the distance, in the next check, tells that the target isn't reached.
  EXPECT_EQ(query.Path(below, above), (std::vector{4, 5}));
  EXPECT_EQ(query.GetPathDistance(below, above), NavMeshQuery::None);
  EXPECT_EQ(query.GetPathDistance(below, NavPoint::Null), NavMeshQuery::None);
  // By the middle of the shared edge.
  EXPECT_DOUBLE_EQ(query.GetPathDistance(below, beside), 2 * std::sqrt(50.0));
  // Within one polygon the distance of 3 comes scaled, unlike the one across an edge above.
  EXPECT_DOUBLE_EQ(query.GetPathDistance(below, {PolyId(4), {5, -1, -2}}), 3 * PathSearch::H_SCALE);
}

TEST(Floors, HeightsTellFloorsApart) {
  Query query(IO::Json::NavMeshJsonSerializer::DeserializeFromJSONAsString(DefaultMesh));
  // Who stands over a floor can climb 5: both are as near, the first one wins.
  EXPECT_EQ(query.FindNearestPoly({5, 1, -5}, {1, 2, 1}).Position, (Vector3{5, -1, -5}));
  // The box now spans heights from 0.5 to 1.5 and leaves the lower floor out.
  EXPECT_EQ(query.FindNearestPoly({5, 1, -5}, {1, 0.5, 1}).Position, (Vector3{5, 1, -5}));
  // Beside the floors, which end at 12, the height does count: the upper one is 0.3 away, the
  // lower one more than 2.
  EXPECT_EQ(query.FindNearestPoly({12.3, 1, -5}, {1, 2, 1}).Position, (Vector3{12, 1, -5}));
  double height;
  // The height given with the point plays no part; it only has to lie over the polygon.
  ASSERT_TRUE(query.GetPolyHeight(PolyId(6), {5, 0, -5}, height));
  EXPECT_EQ(height, 1);
  EXPECT_FALSE(query.GetPolyHeight(PolyId(6), {-5, 0, 5}, height));
  EXPECT_FALSE(query.GetPolyHeight(PolyId(9), {5, 0, -5}, height));
}

TEST(DrawnMesh, HasSlopesWhereTheDrawingHasSteps) {
  Query query(
      MakeDrawnMesh("......\n"
                    "..##..\n"
                    "..##..\n"
                    "......\n",
                    2));
  // Around the rock, which has lost its corners.
  EXPECT_EQ(query.Straight({-5, 0, 0.5}, {5, 0, 0.5}).at(1), Vector3(0, 0, 2));
  // So has the ground.
  const Vector3 corner = query.At(-6, -4).Position;
  EXPECT_NEAR(corner.X, -5, 1e-6);
  EXPECT_NEAR(corner.Z, -3, 1e-6);
  // A drawing without any free cell is refused, just like an empty one.
  EXPECT_THROW(MakeDrawnMesh("###\n", 2), ArgumentError);
  EXPECT_THROW(MakeDrawnMesh("", 2), ArgumentError);
}

}  // namespace
