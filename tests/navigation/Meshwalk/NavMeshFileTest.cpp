/*
 * Loads meshes from JSON, BSON and files, and checks that nothing is lost on the way, that damaged
 * input ends in an Error, and that whatever is accepted can be searched. The input is either the
 * text of DefaultMesh, edited as a string before it is read, or a mesh from MakeGridMesh that is
 * written out first. The edits look for exact pieces of text, so they depend on how DefaultMesh is
 * laid out. Results are compared as text again or probed through a NavMeshQuery.
 */
#include <gtest/gtest.h>

#include <array>
#include <filesystem>
#include <fstream>

#include "base/Errors.h"
#include "base/Json.h"
#include "base/Text.h"
#include "navigation/Meshwalk/AgentParams.h"
#include "navigation/Meshwalk/DefaultMesh.h"
#include "navigation/Meshwalk/GridMesh.h"
#include "navigation/Meshwalk/NavMeshJsonSerializer.h"
#include "navigation/Meshwalk/NavMeshQuery.h"
#include "navigation/Meshwalk/PolyPath.h"
#include "navigation/Meshwalk/TiledNavMesh.h"

using namespace Meshwalk;
using namespace Meshwalk::Pathfinding;
using Meshwalk::Geometry::Vector3;
using namespace Meshwalk::IO::Json::NavMeshJsonSerializer;

namespace {

// Covers the tiles only; the origin and the size of a tile have to be compared separately.
std::string Text(const TiledNavMesh& mesh) { return base::Json::Encode(mesh.tiles()); }

TEST(NavMeshFile, TheDefaultMeshHasTwoFloors) {
  const auto mesh = DeserializeFromJSONAsString(DefaultMesh);
  ASSERT_TRUE(mesh);
  EXPECT_EQ(mesh->saltBits, 30);
  // Salt 1, then two bits for the polygon.
  for (int32_t id : {4, 5, 6, 7}) EXPECT_TRUE(mesh->IsValidPolyRef(PolyId(id))) << id;
  // 0, 1 and 3 have salt 0, and 8 is polygon 0 with salt 2, so the salt alone rules them out.
  for (int32_t id : {0, 1, 3, 8, -1}) EXPECT_FALSE(mesh->IsValidPolyRef(PolyId(id))) << id;
  EXPECT_EQ(mesh->GetPolyRefBase(mesh->GetTileAt(0, 0, 0)), PolyId(4));
  EXPECT_EQ(mesh->GetPolyRefBase(nullptr), PolyId::Null);

  const NavMeshQuery query(mesh, 4);
  NavPoint point;
  // The floors lie at -1 and 1. A height of 40 is nearer to the upper one, yet the lower polygon
  // is returned: the height asked for doesn't count, and the result carries that of the floor.
  ASSERT_TRUE(query.FindNearestPolyWithOutY({3, 40, -5}, {0, 50000, 0}, point));
  EXPECT_EQ(point, (NavPoint{PolyId(4), {3, -1, -5}}));
}

TEST(NavMeshFile, BothFormsKeepEverything) {
  // 4.3 has no exact binary form, so equal texts also show that such a number survives both forms.
  const std::array<double, 4> lines{-14, -4, 4.3, 14};
  const std::array<std::pair<int32_t, int32_t>, 1> hole{{{1, 1}}};
  const auto mesh = MakeGridMesh(lines, lines, hole);
  // The process id keeps test runs at the same time out of each other's folder.
  const std::string folder = testing::TempDir() + "NavMeshFile" + std::to_string(getpid()) + "/";
  std::filesystem::create_directory(folder);
  // Without an extension both files are written, map.json and map.bytes.
  Serialize(folder + "map", *mesh);
  for (const char* name : {"map.json", "map.bytes"}) {
    const auto read = Deserialize(folder + name);
    ASSERT_TRUE(read) << name;
    EXPECT_EQ(Text(*read), Text(*mesh)) << name;
    EXPECT_EQ(read->origin, mesh->origin);
    // The ground is 28 wide, from -14 to 14, and the tile reaches 1 further on each side.
    EXPECT_EQ(read->tileWidth, 30);
  }
  // Read by the first of the two names, written by the second.
  std::filesystem::copy(folder + "map.bytes", folder + "map.BYTES.json");
  // The content is binary in spite of the last extension, and the case of the first one doesn't
  // matter.
  EXPECT_TRUE(Deserialize(folder + "map.BYTES.json"));
  Serialize(folder + "new.bytes.json", *mesh);
  EXPECT_EQ(std::ifstream(folder + "new.bytes.json").get(), '{');

  // No map.txt exists either, but an unknown extension gives null, while a missing file with a
  // known one throws.
  EXPECT_FALSE(Deserialize(folder + "map.txt"));
  EXPECT_THROW(Deserialize(folder + "other.bytes"), FileNotFoundError);
  std::filesystem::remove_all(folder);
}

TEST(NavMeshFile, WithoutTilesNothingIsFound) {
  const auto mesh =
      DeserializeFromJSONAsString(R"({"origin":{"X":0,"Y":0,"Z":0},"tileWidth":25.3,"tileHeight":1,"maxTiles":1,"maxPolys":0})");
  // The number goes through single precision: this is the float nearest to 25.3, widened to
  // double.
  EXPECT_EQ(mesh->tileWidth, 25.299999237060547);
  NavMeshQuery query(mesh, 0);
  NavPoint point;
  EXPECT_FALSE(query.FindNearestPoly({}, {100, 100, 100}, point));
  EXPECT_THROW(query.FindRandomPoint(), InvalidOperationError);
  // Blank or empty input gives null and is not an error, unlike the damaged texts of the next
  // test.
  EXPECT_FALSE(DeserializeFromJSONAsString(" "));
  EXPECT_FALSE(DeserializeFromBSONAsString(""));
}

// Each case changes one spot of a sound file.
TEST(NavMeshFile, DamageIsAnErrorNotACrash) {
  // Most pairs keep the text well formed, so that the checks on the values have to catch them.
  // Renaming a key makes a field go missing, and "old" takes over the array that "tiles" loses.
  // Others step just over a limit: a triangle has the edges 0 to 2, so 3 is too many, and id 9 is
  // polygon 1 with salt 2. The last pair breaks the syntax itself.
  const struct {
    const char *from, *to;
  } cases[] = {
      {R"("maxPolys": 4)", R"("other": 4)"},
      {R"("maxPolys": 4)", R"("maxPolys": 2)"},
      {R"("maxPolys": 4)", R"("maxPolys": 2147483647)"},
      {R"("maxTiles": 1)", R"("maxTiles": 0)"},
      {R"("tileWidth": 25)", R"("tileWidth": 0)"},
      {R"("tiles": [)", R"("tiles": 5, "old": [)"},
      {R"("Links": [)", R"("Lines": [)"},
      {R"("Salt": 1)", R"("Salt": 0)"},
      {R"("PolyCount": 4)", R"("PolyCount": 5)"},
      {R"("Max": {"X": 12.5)", R"("Max": {"X": -99)"},
      {R"("Verts": [0, 1, 2])", R"("Verts": [0, 1, 8])"},
      {R"("Verts": [0, 1, 2])", R"("Verts": [0, 1])"},
      {R"("Verts": [0, 1, 2])", R"("Verts": [0, -1, 2])"},
      {R"("VertCount": 3)", R"("VertCount": 4)"},
      {R"("VertCount": 3)", R"("VertCount": 0)"},
      {R"("Neis": [0, 0, 2])", R"("Neis": [0, 0, 5])"},
      {R"("FirstLink": 0)", R"("FirstLink": 4)"},
      {R"("Reference": {"Id": 5}, "Next": -1)", R"("Reference": {"Id": 5}, "Next": 0)"},
      {R"("Reference": {"Id": 5}, "Next": -1)", R"("Reference": {"Id": 5}, "Next": -2)"},
      {R"("Reference": {"Id": 5})", R"("Reference": {"Id": 9})"},
      {R"("Edge": 2)", R"("Edge": 3)"},
      {R"("TriangleIndex": 3)", R"("TriangleIndex": 4)"},
      {R"("TriangleCount": 1)", R"("TriangleCount": -1)"},
      {R"("TriangleIndex": 0, "TriangleCount": 1)", R"("TriangleIndex": 0, "TriangleCount": 4)"},
      {R"("VertexHash1": 1)", R"("VertexHash1": 3)"},
      {R"("VertexHash1": 1)", R"("VertexHash1": -1)"},
      {R"("Index": 3)", R"("Index": 4)"},
      {R"("Index": -7)", R"("Index": -8)"},
      {R"("OffMeshConnections": [])", R"("OffMeshConnections": [)"},
  };
  const std::string whole(DefaultMesh);
  for (const auto& [from, to] : cases) {
    std::string damaged = whole;
    const size_t at = whole.find(from);
    // Without this a change to DefaultMesh could leave a case that damages nothing.
    ASSERT_NE(at, whole.npos) << from;
    damaged.replace(at, std::string_view(from).size(), to);
    EXPECT_THROW(DeserializeFromJSONAsString(damaged), Error) << to;
  }
  const std::string binary = base::Json::ToBson(whole);
  EXPECT_THROW(DeserializeFromBSONAsString(std::string_view(binary).substr(0, binary.size() / 2)), Error);
}

// What still passes for a mesh must be safe to use, however strange it is.
TEST(NavMeshFile, WhateverLoadsCanBeSearched) {
  const std::array<double, 4> lines{-14, -4, 4, 14};
  const std::array<std::pair<int32_t, int32_t>, 1> hole{{{1, 1}}};
  // With ".0" removed, each coordinate is one run of the characters in kDigits, and the loop below
  // can replace it as a whole.
  const std::string whole = Replace(base::Json::Encode(MakeGridMesh(lines, lines, hole)->tiles()[0]), ".0", "");
  constexpr std::string_view kDigits = "-0123456789";
  // Limits of the type, small numbers, and values around the ids, which run from 16 to 31 here.
  constexpr const char* kValues[] = {"-2147483648", "-33", "-2", "-1", "0", "1", "2", "3", "16", "31", "32", "255", "2147483647"};
  // The fixed seed gives the same thousand tiles on every run.
  Util::Random random(7);
  int loaded = 0;
  for (int i = 0; i < 1000; ++i) {
    std::string tile = whole;
    for (int changes = random.Next(1, 4); changes > 0; --changes) {
      // The search may start in the middle of a number or hit a digit in a key. The reader then
      // refuses the text or sees another value; both are welcome. The text ends in a brace, so a
      // run of digits has an end to be found.
      const size_t at = tile.find_first_of(kDigits, static_cast<size_t>(random.Next(static_cast<int32_t>(tile.size()))));
      if (at != tile.npos) tile.replace(at, tile.find_first_not_of(kDigits, at) - at, kValues[random.Next(std::size(kValues))]);
    }
    std::shared_ptr<const TiledNavMesh> mesh;
    try {
      mesh = DeserializeFromJSONAsString(
          R"({"origin":{"X":-15,"Y":-1,"Z":-15},"tileWidth":30,"tileHeight":30,"maxTiles":1,"maxPolys":16,"tiles":[)" + tile + "]}");
    } catch (const Error&) {
      continue;
    }
    ++loaded;
    // From here on nothing is caught, so an exception from a search fails the test. The results
    // themselves are not compared, since a changed mesh has no expected answer.
    NavMeshQuery query(mesh, mesh->maxPolys, Util::Random(1));
    PolyPath path;
    Vector3 point;
    RaycastHit hit;
    std::array<Vector3, 8> corners;
    std::array<int32_t, 8> flags;
    std::array<PolyId, 8> polygons;
    int32_t count;
    const NavPoint from = query.FindNearestPoly({-9, 0, -12}, {1, 1, 1}), to = query.FindNearestPoly({9, 0, 12}, {1, 1, 1});
    if (query.FindPath(from, to, path))
      query.FindStraightPath(from.Position, to.Position, path, corners, flags, polygons, count, PathBuildFlags::AllCrossingVertices);
    query.Raycast(from, to.Position, {}, hit);
    query.MoveAlongSurface(from, {-9, 0, -3}, point, path);
    // A null polygon is skipped because the call throws for it by design.
    if (!from.Polygon.IsNull()) query.FindRandomPointAroundCircleOVK(from, 8);
  }
  // Guards against a reader that refuses nearly everything, which would leave the searches
  // untested.
  EXPECT_GT(loaded, 50);
}

// A tile without a tree has the other one, or none; all find the same.
TEST(NavMeshFile, AnyTreeWillDo) {
  const std::string whole(DefaultMesh);
  const auto at = whole.find(R"("BVTree")");
  // The cut drops the tree and all that follows it, so the end has to close the tile, the list of
  // tiles and the mesh again.
  const std::string start = whole.substr(0, at), end = "}]}";
  for (const std::string& trees : {
           std::string(R"("BVTree": {}, "BVTreeVector": {"nodes": [
             {"Bounds": {"Min": {"X": -12, "Y": -1, "Z": -12}, "Max": {"X": 12, "Y": -1, "Z": 12}}, "Index": 1}]})"),
           std::string(R"("BVTree": null)"),
       }) {
    const NavMeshQuery query(DeserializeFromJSONAsString(start + trees + end), 4);
    // The only node of the first variant has index 1, and polygon 1 has the id 4 + 1 = 5.
    EXPECT_EQ(query.FindNearestPoly({-5, -1, 3}, {1, 0, 1}).Polygon, PolyId(5)) << trees;
    EXPECT_EQ(query.FindNearestPoly({20, -1, 3}, {1, 0, 1}).Polygon, PolyId::Null) << trees;
  }
}

TEST(NavMeshFile, ASecondTileOfTheSameCellIsDropped) {
  const std::string whole(DefaultMesh);
  // From the brace that opens the only tile to the bracket that closes the list, so that a copy
  // can be inserted after a comma.
  const size_t from = whole.find("[{") + 1, to = whole.rfind("]");
  const std::string tile = whole.substr(from, to - from);
  std::string twice = whole;
  twice.insert(to, "," + Replace(tile, R"("Id": 255)", R"("Id": 1)"));
  const auto mesh = DeserializeFromJSONAsString(twice);
  ASSERT_EQ(mesh->tiles().size(), 1u);
  // The copy has area 1, so 255 shows that the first tile was kept.
  EXPECT_EQ(mesh->tiles()[0].Polys[0].Area.Id, 255);
}

}  // namespace
