/*
 * Converts between cells, indices and ground positions, and finds neighbouring or overlapped
 * cells. The rules build on each other: EightWayStar drops the adjacents outside of the grid, and
 * FourWayCross, which a new grid starts with, thins out its result.
 */
#include "foundation/Util/GraphContainer.h"

#include "base/Numbers.h"
#include "foundation/Util/MATH.h"

namespace Util::GraphContainer {

std::array<XY, 8> XY::OctagonalAdjacents() const noexcept {
  return {{{x - 1, y - 1}, {x, y - 1}, {x + 1, y - 1}, {x - 1, y}, {x + 1, y}, {x - 1, y + 1}, {x, y + 1}, {x + 1, y + 1}}};
}

IGrid::IGrid(int32_t gridWidth, int32_t gridHeight) : GridWidth(gridWidth), GridHeight(gridHeight), Rule(ConnectionRules::FourWayCross) {
  // Runs before Grid sizes its Cells, so a negative size doesn't turn into a huge one there.
  if (gridWidth < 0 || gridHeight < 0) throw OverflowError();
}

int32_t IGrid::XYToIndex(int32_t x, int32_t y) const {
  if (x < 0 || x >= GridWidth) throw ArgumentError("x");
  if (y < 0 || y >= GridHeight) throw ArgumentError("y");
  // In a grid 10 wide, cell (3, 2) has index 3 + 2 * 10 = 23.
  return x + y * GridWidth;
}

std::vector<XY> ConnectionRules::FourWayCross(const IGrid& grid, XY cell) {
  std::vector<XY> neighbours = EightWayStar(grid, cell);
  // A diagonal neighbour differs in both coordinates. The order of the others stays.
  std::erase_if(neighbours, [&](XY other) { return other.x != cell.x && other.y != cell.y; });
  return neighbours;
}

std::vector<XY> ConnectionRules::EightWayStar(const IGrid& grid, XY cell) {
  std::vector<XY> neighbours;
  for (XY other : cell.OctagonalAdjacents())
    if (grid.IsValidXY(other.x, other.y)) neighbours.push_back(other);
  return neighbours;
}

XY IRealGrid::PosToXY(Vec2 position) const noexcept {
  return {ToInt((position.X - Origin.X) / CellSize), ToInt((position.Y - Origin.Y) / CellSize)};
}

std::vector<XY> EnumerateCellsOnCircle(const IRealGrid& grid, Vec2 center, double radius) {
  const XY first = grid.PosToXY(center - Vec2(radius, radius)), last = grid.PosToXY(center + Vec2(radius, radius));
  std::vector<XY> cells;
  for (int32_t y = first.y; y <= last.y; ++y)
    for (int32_t x = first.x; x <= last.x; ++x) {
      const Vec2 min = grid.XYToMinCorner(x, y), max = grid.XYToMaxCorner(x, y);
      // The cell's point nearest to the centre; it is the centre itself if that lies in the cell.
      const Vec2 nearest(MATH::Clamp(center.X, min.X, max.X), MATH::Clamp(center.Y, min.Y, max.Y));
      // A cell that the circle merely touches doesn't count, so a radius of 0 gives no cells.
      if (nearest.SqrDistanceTo(center) < radius * radius) cells.push_back({x, y});
    }
  return cells;
}

}  // namespace Util::GraphContainer
