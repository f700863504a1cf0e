// The room in numbers.
#include <gtest/gtest.h>

#include "base/Format.h"
#include "engine/Drawing/Camera.h"
#include "foundation/Util/RAND.h"
#include "frontend/house/RoomGrid.h"
#include "frontend/house/RoomItem.h"

using engine::Vector3;

namespace {

// A wall of -1 puts the piece on the floor, and a wall number hangs it on that wall. On the floor
// x and y are the tile's column and row; on a wall y is the height, as the expected ranges further
// down show.
Placement Piece(int32_t width, int32_t height, int32_t depth, int32_t x, int32_t y, int32_t wall = -1, int32_t rotation = 0) {
  return {.target = wall == -1 ? DeployTarget::Floor : DeployTarget::Wall,
          .width = width,
          .height = height,
          .depth = depth,
          .x = x,
          .y = y,
          .wall = wall,
          .rotationIndex = rotation};
}

TEST(RoomGridTest, SizesStayWithinWhatARoomCanBe) {
  RoomGrid grid;
  // A tile is .625 wide and the default room has 16 by 16 of them around the origin, so its corner
  // lies at -5. On the floor (wall -1) tile (2, 1) begins at x = -5 + 2 * .625 = -3.75 and z = -5
  // + .625 = -4.375. Wall 0 runs along x at z = -5, wall 1 along z at x = -5, and on both the
  // second number becomes the height.
  EXPECT_EQ(grid.GetWorldPosition(2, 1, 0), (Vector3{-3.75f, .625f, -5}));
  EXPECT_EQ(grid.GetWorldPosition(2, 1, -1), (Vector3{-3.75f, 0, -4.375f}));
  EXPECT_EQ(grid.GetWorldPosition(2, 1, 1), (Vector3{-5, .625f, -3.75f}));
  const auto change = [&](int32_t x, int32_t y, int32_t pillar) {
    grid.ChangeTileCount(x, y, pillar);
    return Format("{0}x{1} {2}", grid.tileCountX, grid.tileCountY, grid.pillarSize);
  };
  // Sides are held to 1 to 32 tiles, and the pillar to one less than the shorter side so that some
  // floor is left: for 1x32 that is 0, for 8x12 it is 7.
  EXPECT_EQ(change(0, 40, 3), "1x32 0");
  EXPECT_EQ(change(8, 12, 20), "8x12 7");
  // The size is already this one, and false says that nothing changed.
  EXPECT_FALSE(grid.ChangeTileCount(8, 12, 7));
  grid.ClearFloorTiles();
  // A pillar of 7 fills columns and rows 0 to 6, so (6, 6) is its last tile and (7, 6) the first
  // free one beside it.
  EXPECT_FALSE(grid.CheckMovable({6, 6}));
  EXPECT_TRUE(grid.CheckMovable({7, 6}));
}

TEST(RoomGridTest, FurnitureStaysInTheRoomAndOutOfThePillar) {
  RoomGrid grid;
  grid.pillarSize = 2;
  const struct {
    Placement Piece;
    const char* Stands;  // its place, and the tiles that it takes: x, y, z
  } cases[] = {
      {Piece(1, 1, 1, 0, 0), "2,2 2-2 0-0 2-2"},
      {Piece(1, 1, 1, 1, 0), "2,2 2-2 0-0 2-2"},
      {Piece(1, 1, 1, 0, 5), "0,5 0-0 0-0 5-5"},
      {Piece(2, 3, 1, 20, 20, -1, 1), "15,14 15-15 0-2 14-15"},  // turned: one column, two rows
      {Piece(3, 1, 1, 0, 3, 0), "4,3 2-4 3-3 0-0"},
      {Piece(3, 2, 1, 0, 0, 1), "2,1 0-0 0-1 2-4"},
      {Piece(40, 1, 1, 3, 3), "0,3 0-39 0-0 3-3"},
  };
  // Place writes the corrected position and range back into the piece, so each case is copied out
  // of the constant table. With a pillar of 2, a chair put at (0, 0) moves to (2, 2), while (0, 5)
  // is already clear of it. On wall 0 the x names the far end of the piece, hence 4 for columns 2
  // to 4. A piece of 40 tiles can't fit and starts at 0.
  for (auto [piece, stands] : cases) {
    grid.Place(piece);
    const RangeInfo& r = piece.rangeInfo;
    EXPECT_EQ(Format("{0},{1} {2}-{3} {4}-{5} {6}-{7}", piece.x, piece.y, r.minX, r.maxX, r.minY, r.maxY, r.minZ, r.maxZ), stands);
  }
}

TEST(RoomGridTest, CoveringsAreOnlyInTheWayOfOtherCoverings) {
  RoomGrid grid;
  Placement table = Piece(2, 2, 2, 0, 0), bed = Piece(3, 1, 3, 1, 1), rug = Piece(4, 1, 4, 0, 0), picture = Piece(2, 1, 1, 1, 1, 0),
            shelf = Piece(2, 1, 1, 1, 3, 0);
  // Layer 0 makes the rug a covering: it shares tiles with the table without being in its way, but
  // another piece of its own layer would be.
  rug.layer = 0;
  for (Placement* each : {&table, &bed, &rug, &picture, &shelf}) grid.Place(*each);
  EXPECT_TRUE(grid.AreInTheWay(table, bed));
  EXPECT_FALSE(grid.AreInTheWay(table, rug));
  EXPECT_TRUE(grid.AreInTheWay(rug, rug));
  // The table is two tiles high and takes rows 0 and 1 of the wall behind it. The picture hangs in
  // row 1 and collides, the shelf in row 3 doesn't.
  EXPECT_TRUE(grid.AreInTheWay(table, picture));
  EXPECT_TRUE(grid.AreInTheWay(picture, table));
  EXPECT_FALSE(grid.AreInTheWay(rug, picture));
  EXPECT_FALSE(grid.AreInTheWay(table, shelf));

  grid.ClearFloorTiles();
  // Neither a covering nor a piece high on the wall keeps anyone from walking on the tile; the
  // picture in row 1 does.
  for (const Placement* each : {&rug, &shelf}) grid.Block(*each);
  EXPECT_TRUE(grid.CheckMovable({0, 0}));
  grid.Block(picture);
  EXPECT_FALSE(grid.CheckMovable({0, 0}));
}

TEST(RoomGridTest, TurnsToTheOtherSideAndBack) {
  const auto turns = [](TurnMode mode, bool isLimited) {
    Placement piece = Piece(1, 1, 1, 0, 0);
    piece.turnMode = mode;
    Str all = "";
    // Four turns in a row show the whole cycle. A limited piece swaps between 0 and one other
    // side, 1 or 3 by its mode, and an unlimited one goes through all four.
    for (int i = 0; i < 4; ++i) piece.Rotate(isLimited), all = Format("{0}{1}", all, piece.rotationIndex);
    return all;
  };
  EXPECT_EQ(turns(TurnMode::Flip, true), "1010");
  EXPECT_EQ(turns(TurnMode::CCW, true), "3030");
  EXPECT_EQ(turns(TurnMode::CW, false), "1230");
  EXPECT_EQ(turns(TurnMode::CCW, false), "3210");
}

TEST(RoomGridTest, FindsFreeTiles) {
  RoomGrid grid;
  grid.ChangeTileCount(6, 6, 0);
  grid.ClearFloorTiles();
  // An empty answer has two meanings: here the tile itself is free and nobody has to leave it,
  // further down the whole floor is taken.
  EXPECT_FALSE(grid.FindNearestMovableTile({2, 2}));
  Placement block = Piece(1, 1, 1, 2, 2);
  grid.Place(block), grid.Block(block);
  EXPECT_EQ(*grid.FindNearestMovableTile({2, 2}), (AStar::Coordinate{2, 3}));

  Placement all = Piece(6, 1, 6, 0, 0);
  grid.Place(all), grid.Block(all);
  EXPECT_FALSE(grid.FindNearestMovableTile({2, 2}));
  EXPECT_EQ(grid.FindActorDeployableTile(), grid.Middle());
  // Tiles are stored column by column, so (4, 1) in a room six deep is at 4 * 6 + 1 = 25, and 0
  // marks it free. Until then, with no free tile, the middle of the room was the answer.
  grid.floorTilesState.tilesState[4 * 6 + 1] = 0;
  EXPECT_EQ(grid.FindActorDeployableTile(), (AStar::Coordinate{4, 1}));
}

TEST(RoomGridTest, OneLineDrawsAllEdgesAroundThePillar) {
  Str line = "";
  // Each pair of digits is a corner, and the line is drawn from one to the next without lifting.
  // It goes round the pillar (01 11 10 20), along the rows to and fro (21 01, 02 22, 23 03), then
  // along the columns, going over some edges twice to get there.
  for (const auto at : TileLines(2, 3, 1)) line = Format("{0}{1}{2} ", line, at.x, at.y);
  EXPECT_EQ(line, "01 11 10 20 21 01 02 22 23 03 01 11 13 23 20 ");
}

TEST(RoomGridTest, ARayMeetsTheSurfaceInFront) {
  RoomGrid grid;
  const auto towards = [](Vector3 place) {
    const Vector3 from{10, 8, 10}, way = place - from;
    return engine::Ray{from, way * (1 / way.Length())};
  };
  const auto floor = grid.Meet(towards({-2.5f, 0, 2.5f}), -1);
  ASSERT_TRUE(floor);
  // The answer is a share of the surface, not a tile: on a floor of 10 from -5 to 5, x = -2.5
  // gives .25 and z = 2.5 gives .75.
  EXPECT_NEAR(floor->x, .25f, 1e-4f);
  EXPECT_NEAR(floor->y, .75f, 1e-4f);
  const engine::Ray toLeft = towards({0, 1.25f, -5});
  ASSERT_TRUE(grid.Meet(toLeft, 0));
  EXPECT_NEAR(grid.Meet(toLeft, 0)->y, .5f, 1e-4f);
  EXPECT_FALSE(grid.Meet(towards({-5, 1, 3}), 0));  // the right wall stands before it
}

// From where one uses a piece of 2 x 1 tiles at (4, 4), and how one looks: from ahead, the right, behind and the left.
TEST(RoomGridTest, FurnitureIsUsedFromItsSidesHoweverItIsTurned) {
  const auto sides = [](TurnMode mode, int32_t rotation) {
    Placement piece = Piece(2, 1, 1, 4, 4, -1, rotation);
    piece.turnMode = mode;
    Str all = "";
    for (int32_t range = 0; range < 4; ++range)
      if (const auto side = SideOf(piece, range, 0)) all = Format("{0}{1},{2}:{3} ", all, side->Tile.X, side->Tile.Y, side->Facing);
    // A point is given in the piece's own tiles and turns with it: {1, 0} is (5, 4) unturned and
    // (4, 5) after a quarter turn.
    const auto point = PointOf(piece, {1, 0});
    return Format("{0}{1},{2}", all, point.x, point.y);
  };
  EXPECT_EQ(sides(TurnMode::Flip, 0), "4,5:180 6,4:270 4,3:0 3,4:90 5,4");
  EXPECT_EQ(sides(TurnMode::Flip, 1), "5,4:270 4,6:180 3,4:90 4,3:0 4,5");
  EXPECT_EQ(sides(TurnMode::CCW, 3), "3,4:90 4,6:180 5,4:270 4,3:0 4,5");
  // A piece with this mode has no sides to be used from, so only the point is left in the text.
  EXPECT_EQ(sides(TurnMode::CW, 1), "4,5");
}

}  // namespace
