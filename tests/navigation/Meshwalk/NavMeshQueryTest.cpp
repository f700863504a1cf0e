#include "navigation/Meshwalk/NavMeshQuery.h"

#include <gtest/gtest.h>

#include <array>

#include "base/Errors.h"
#include "navigation/Meshwalk/AgentParams.h"
#include "navigation/Meshwalk/GridMesh.h"
#include "navigation/Meshwalk/Ground.h"
#include "navigation/Meshwalk/PolyPath.h"

using namespace Meshwalk;
using namespace Meshwalk::Geometry;
using namespace Meshwalk::Pathfinding;

namespace {

// Ground from -14 to 14 with a hole from -4 to 4. Cell (i, j) has the polygons 16 + 2n
// (lower right) and 17 + 2n (upper left); the hole is not counted:
//
//   10 11 | 12 13 | 14 15      z
//    6  7 |  hole |  8  9      |
//    0  1 |  2  3 |  4  5      +-- x
class Hole : public testing::Test {
 protected:
  static PolyId Id(int polygon) { return PolyId(16 + polygon); }
  NavPoint At(double x, double z) {
    NavPoint point;
    EXPECT_TRUE(query.FindNearestPolyWithOutY({x, 0, z}, {0, 50000, 0}, point));
    return point;
  }
  std::vector<Vector3> Corners(Vector3 from, Vector3 to, int32_t options = 0) {
    PolyPath path;
    EXPECT_TRUE(query.FindPath(At(from.X, from.Z), At(to.X, to.Z), path));
    std::array<Vector3, 16> points;
    std::array<int32_t, 16> flags;
    std::array<PolyId, 16> polygons;
    int32_t count;
    EXPECT_TRUE(query.FindStraightPath(from, to, path, points, flags, polygons, count, options));
    return {points.begin(), points.begin() + count};
  }

  const std::array<double, 4> lines{-14, -4, 4, 14};
  const std::array<std::pair<int32_t, int32_t>, 1> blocked{{{1, 1}}};
  NavMeshQuery query{MakeGridMesh(lines, lines, blocked), 16, Util::Random(1)};
};

TEST_F(Hole, FindsTheNearestPolygon) {
  EXPECT_EQ(At(0, -10).Polygon, Id(2));
  EXPECT_EQ(At(13, 13).Polygon, Id(14));
  PolyPath path;
  query.FindPath(At(-10, -12), At(10, 12), path);
  for (auto id : path) std::cout << id.Id - 16 << ' ';
  std::cout << "\n";
  for (auto c : Corners({-10, 0, -12}, {10, 0, 12})) std::cout << c.X << ',' << c.Z << ' ';
  std::cout << "\n";
  for (auto c : Corners({-10, 0, -12}, {10, 0, 12}, 8)) std::cout << c.X << ',' << c.Z << ' ';
  std::cout << "\n";
}

}  // namespace
