/*
 * Checks neighbour rules, cell access and the mapping from ground positions to cells. Cells are
 * stored row by row, so an index is x + y * width, and the neighbour lists are expected in that
 * order too. The rule that a grid holds can be replaced, which changes its connected nodes.
 */
#include <gtest/gtest.h>

#include "foundation/Util/GraphContainer.h"

using namespace Util::GraphContainer;

namespace {

TEST(Grid, Neighbours) {
  Grid<int> grid(3, 3);
  // Each cell holds its own index, so the nodes found below can be read as places.
  for (int i = 0; i < grid.Length(); ++i) grid[i] = i;
  const auto four = ConnectionRules::FourWayCross, eight = ConnectionRules::EightWayStar;
  EXPECT_EQ(four(grid, {0, 0}), (std::vector<XY>{{1, 0}, {0, 1}}));
  EXPECT_EQ(four(grid, {1, 1}), (std::vector<XY>{{1, 0}, {0, 1}, {2, 1}, {1, 2}}));
  EXPECT_EQ(eight(grid, {2, 2}), (std::vector<XY>{{1, 1}, {2, 1}, {1, 2}}));
  EXPECT_TRUE(eight(Grid<int>(1, 1), {0, 0}).empty());

  EXPECT_EQ(grid.GetConnectedNodes(4), (std::vector{1, 3, 5, 7}));
  grid.Rule = eight;
  EXPECT_EQ(grid.GetConnectedNodes(8), (std::vector{4, 5, 7}));
  EXPECT_THROW(grid.GetConnectedNodes(9), InvalidOperationError);
}

TEST(Grid, Cells) {
  Grid<int> grid(3, 4);
  // 1 + 2 * 3 = 7.
  grid(1, 2) = 5;
  EXPECT_EQ(grid[7], 5);
  EXPECT_EQ(grid.IndexToXY(7), (XY{1, 2}));
  int cell;
  EXPECT_FALSE(grid.TryGetCell(3, 0, cell));
  EXPECT_TRUE(grid.TryGetCell(7, cell));
  EXPECT_EQ(cell, 5);
  EXPECT_THROW(grid[12], IndexError);
  // With both coordinates outside, x is reported first.
  const std::pair<XY, std::string> outside[] = {{{3, 0}, "x"}, {{0, 4}, "y"}, {{-1, 5}, "x"}};
  for (const auto& [place, message] : outside) {
    try {
      grid(place.x, place.y);
      ADD_FAILURE();
    } catch (const ArgumentError& e) {
      EXPECT_EQ(e.what(), message);
    }
  }
}

TEST(Grid, GroundPositions) {
  RealGrid<int> grid({10, 20}, 8, 8, 2);
  // (15.4 - 10) / 2 = 2.7 falls into column 2. At 9 the quotient is -0.5, which still gives column
  // 0.
  EXPECT_EQ(grid.PosToXY({15.4, 20.4}), (XY{2, 0}));
  EXPECT_EQ(grid.PosToXY({9, 20}), (XY{0, 0}));
  EXPECT_EQ(grid.XYToCenter(1, 2), Util::Vec2(13, 25));
  grid[Util::Vec2(13, 25)] = 7;
  EXPECT_EQ(grid(1, 2), 7);
  // The circle sits on the centre of cell (5, 5). A radius of 2 reaches into all eight cells
  // around it, whose nearest edges and corners are 1 and 1.41 away, but not to the next ring at 3.
  EXPECT_EQ(EnumerateCellsOnCircle(grid, {21, 31}, 2).size(), 9u);
  EXPECT_EQ(EnumerateCellsOnCircle(grid, {21, 31}, 0.4), (std::vector<XY>{{5, 5}}));
}

}  // namespace
