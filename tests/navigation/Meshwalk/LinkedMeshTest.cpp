// Meshes whose parts hang together in other ways than by common edges.
#include <gtest/gtest.h>

#include <array>

#include "navigation/Meshwalk/Crowd.h"
#include "navigation/Meshwalk/GridMesh.h"
#include "navigation/Meshwalk/Ground.h"
#include "navigation/Meshwalk/TiledNavMesh.h"
#include "navigation/PathFinder/NavInfo.h"

using namespace Meshwalk;
using namespace Meshwalk::Geometry;
using namespace Meshwalk::Pathfinding;

namespace {

// Puts the link at the head of the polygon's list. The old head has to go into Next before
// FirstLink is overwritten, and the size of Links is read before the link is added, since that is
// the index it will get.
void AddLink(MeshTile& tile, size_t polygon, Link link) {
  link.Next = tile.Polys[polygon].FirstLink;
  tile.Polys.At(polygon).FirstLink = static_cast<int32_t>(tile.Links.size());
  tile.Links.Add(link);
}

// Searches with zero extents, so both points have to lie on the mesh, and returns the plain ids
// for comparison.
std::vector<int32_t> Path(NavMeshQuery& query, const Vector3& from, const Vector3& to) {
  PolyPath path;
  query.FindPath(query.FindNearestPoly(from, {}), query.FindNearestPoly(to, {}), path);
  std::vector<int32_t> ids;
  for (PolyId id : path) ids.push_back(id.Id);
  return ids;
}

// Two tiles of 10 x 10 side by side, two polygons each: 4 and 5, then 6 and 7. The edge
// between them is open in its upper half.
class TwoTiles : public testing::Test {
 protected:
  static MeshTile Tile(int32_t number) {
    const std::array<double, 2> xs{number * 10.0, number * 10.0 + 10}, zs{0, 10};
    MeshTile tile = MakeGridMesh(xs, zs, {})->tiles()[0];
    tile.Header.X = number;
    tile.Header.Bounds = {{xs[0], -1, 0}, {xs[1], 1, 10}};
    tile.BVTree.reset();
    // An id is salt 1, then one bit for the tile and one for the polygon. Of the reference made
    // for a lone tile only the polygon's bit is kept: in tile 1 a link to the second polygon
    // becomes 4 | 2 | 1 = 7.
    for (Link& link : tile.Links.Edit()) link.Reference.Id = 4 | number << 1 | (link.Reference.Id & 1);
    // Edges run anticlockwise: upwards on the right side, downwards on the left.
    if (number == 0) {
      tile.Polys.At(0).Neis.At(1) = INT32_MIN;
      // 128 to 255 is the second half of the edge. This edge runs upwards, so that is z from 5 to
      // 10.
      AddLink(tile, 0, {PolyId(7), -1, 1, BoundarySide::PlusX, 128, 255});
    } else {
      tile.Polys.At(1).Neis.At(2) = INT32_MIN;
      // The same opening from the other side: this edge starts at z = 10 and runs down, so its
      // first half, 0 to 127, is z from 10 to 5.
      AddLink(tile, 1, {PolyId(4), -1, 2, BoundarySide::MinusX, 0, 127});
    }
    return tile;
  }
  TwoTiles() {
    auto both = std::make_shared<TiledNavMesh>(Vector3{0, -1, 0}, 10, 10, 2, 2);
    for (int32_t number : {0, 1}) both->AddTile(Tile(number));
    mesh = both;
  }
  std::shared_ptr<const TiledNavMesh> mesh;
};

TEST_F(TwoTiles, AreOneGround) {
  EXPECT_EQ(mesh->GetPolyRefBase(mesh->GetTileAt(1, 0, 0)), PolyId(6));
  EXPECT_FALSE(mesh->GetTileAt(2, 0, 0));
  NavMeshQuery query(mesh, 4);
  EXPECT_EQ(Path(query, {1, 0, 8}, {19, 0, 1}), (std::vector{5, 4, 7, 6}));

  PolyPath visited;
  Vector3 result;
  // The step crosses x = 10 at z = 8, within the opening, so it arrives unchanged.
  query.MoveAlongSurface(query.FindNearestPoly({9, 0, 8}, {}), {11, 0, 8}, result, visited);
  EXPECT_EQ(result, (Vector3{11, 0, 8}));
  EXPECT_EQ(visited.back(), PolyId(7));

  RaycastHit hit;
  query.Raycast(query.FindNearestPoly({5, 0, 8}, {}), {15, 0, 8}, {}, hit);
  EXPECT_EQ(hit.t, NavMeshQuery::None);
  // At z = 2 the ray stops at x = 10, after 5 of its 10 units.
  query.Raycast(query.FindNearestPoly({5, 0, 2}, {}), {15, 0, 2}, {}, hit);
  EXPECT_EQ(hit.t, 0.5) << "the lower half is closed";
}

TEST(OffMeshConnection, IsCrossedInOneLeap) {
  // Ground, a gap from 20 to 24, and ground again; over the gap leads polygon 14.
  const std::array<double, 5> xs{0, 10, 20, 24, 34};
  const std::array<double, 2> zs{0, 10};
  const std::array<std::pair<int32_t, int32_t>, 1> gap{{{2, 0}}};
  const auto ground = MakeGridMesh(xs, zs, gap);
  MeshTile tile = ground->tiles()[0];
  const auto corners = static_cast<int32_t>(tile.Verts.size());
  tile.Verts.Add({19, 0, 2});
  tile.Verts.Add({25, 0, 2});
  // The six ground polygons have the ids 8 to 13, so this one, at index 6, gets 8 + 6 = 14.
  tile.Polys.Add({PolygonType::OffMeshConnection, -1, {corners, corners + 1}, {}, 1, 2, {255}});
  tile.Header.PolyCount = 7;
  constexpr int32_t kNoEdge = 255;
  // The links run both ways, so the leap can be made in either direction. Those of the ground name
  // no edge; those of the connection name its corner, 0 for the one at x = 19 and 1 for the one at
  // x = 25.
  AddLink(tile, 2, {PolyId(14), -1, kNoEdge});
  AddLink(tile, 4, {PolyId(14), -1, kNoEdge});
  AddLink(tile, 6, {PolyId(10), -1, 0});
  AddLink(tile, 6, {PolyId(12), -1, 1});
  auto mesh = std::make_shared<TiledNavMesh>(ground->origin, ground->tileWidth, ground->tileHeight, 1, 7);
  mesh->AddTile(tile);

  NavMeshQuery query(mesh, 7);
  const Vector3 from{5, 0, 2}, to{33, 0, 2};
  EXPECT_EQ(Path(query, from, to), (std::vector{8, 11, 10, 14, 12}));
  EXPECT_EQ(Path(query, to, from), (std::vector{12, 14, 10, 11, 8}));

  Crowds::Crowd crowd(1, 5, mesh);
  auto parameters = PathFinder::NavInfo::GetDefaultAgentParam();
  parameters.MaxSpeed = 6;
  Crowds::Agent& agent = *crowd.GetAgent(crowd.AddAgent(query.FindNearestPoly(from, {}), parameters));
  // The second trip starts where the first one ended. 300 frames are 5 seconds, and the 28 units
  // take about 4.2: 22 at speed 6 and 6 at speed 12.
  for (const Vector3& target : {to, from}) {
    agent.RequestMoveTarget(query.FindNearestPoly(target, {}).Polygon, target);
    int inTheAir = 0;
    for (int frame = 0; frame < 300; ++frame) {
      crowd.Update(1.0 / 60);
      // The leap should last half a second, which is 30 frames.
      inTheAir += agent.state == Crowds::AgentState::Offmesh;
    }
    // 6 units at twice the speed.
    EXPECT_NEAR(inTheAir, 30, 1);
    EXPECT_LT(Distance2D(agent.Position, target), 0.01);
  }
}

}  // namespace
