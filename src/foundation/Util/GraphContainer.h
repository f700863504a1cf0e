// Rectangular grids whose cells hold a value each. A connection rule says which cells are
// neighbours, so that a grid is a graph, too. Real grids also map ground positions to cells.
#pragma once

#include <algorithm>
#include <array>
#include <vector>

#include "base/Errors.h"
#include "base/Format.h"
#include "foundation/Util/Vec2.h"

namespace Util::GraphContainer {

struct XY {
  int32_t x = 0, y = 0;

  static const XY Invalid;
  friend constexpr bool operator==(XY, XY) noexcept = default;
  // The eight cells around it, also those outside of a grid.
  std::array<XY, 8> OctagonalAdjacents() const noexcept;
};
inline constexpr XY XY::Invalid{-1, -1};

// The size of a grid, and its neighbourhoods. The cells are stored row after row.
class IGrid {
 public:
  // The neighbours of a cell that lie in the grid.
  using ConnectionRule = std::vector<XY> (*)(const IGrid& grid, XY cell);

  const int32_t GridWidth, GridHeight;
  ConnectionRule Rule;

  bool IsValidXY(int32_t x, int32_t y) const noexcept { return 0 <= x && x < GridWidth && 0 <= y && y < GridHeight; }
  // ArgumentError for a cell outside.
  int32_t XYToIndex(int32_t x, int32_t y) const;
  XY IndexToXY(int32_t index) const noexcept { return {index % GridWidth, index / GridWidth}; }

 protected:
  IGrid(int32_t gridWidth, int32_t gridHeight);
};

namespace ConnectionRules {
std::vector<XY> FourWayCross(const IGrid& grid, XY cell);
std::vector<XY> EightWayStar(const IGrid& grid, XY cell);
}  // namespace ConnectionRules

template <class T>
class Grid : public IGrid {
 public:
  std::vector<T> Cells;

  Grid(int32_t gridWidth, int32_t gridHeight) : IGrid(gridWidth, gridHeight), Cells(static_cast<size_t>(gridWidth) * gridHeight) {}

  auto begin() const noexcept { return Cells.begin(); }
  auto end() const noexcept { return Cells.end(); }
  int32_t Length() const noexcept { return static_cast<int32_t>(Cells.size()); }
  // IndexError outside.
  auto& operator[](int32_t index) {
    if (index < 0 || index >= Length()) ThrowIndex();
    return Cells[static_cast<size_t>(index)];
  }
  auto& operator()(int32_t x, int32_t y) { return Cells[static_cast<size_t>(XYToIndex(x, y))]; }
  bool TryGetCell(int32_t index, T& cell) const {
    const bool isThere = index >= 0 && index < Length();
    cell = isThere ? Cells[static_cast<size_t>(index)] : T();
    return isThere;
  }
  bool TryGetCell(int32_t x, int32_t y, T& cell) const { return TryGetCell(IsValidXY(x, y) ? XYToIndex(x, y) : -1, cell); }
  void Clear(const T& value) { std::fill(Cells.begin(), Cells.end(), value); }

  // The values of the neighbours of the first cell with that value.
  std::vector<T> GetConnectedNodes(const T& node) const {
    const auto place = std::find(Cells.begin(), Cells.end(), node);
    if (place == Cells.end()) throw InvalidOperationError(Format("given node '{0}' is not part of this graph.", node));
    std::vector<T> nodes;
    for (XY cell : Rule(*this, IndexToXY(static_cast<int32_t>(place - Cells.begin()))))
      nodes.push_back(Cells[static_cast<size_t>(XYToIndex(cell.x, cell.y))]);
    return nodes;
  }
};

// Where square cells lie on the ground.
class IRealGrid {
 public:
  const Vec2 Origin;  // the smallest corner of the cell (0, 0)
  const double CellSize;

  // Cut off towards 0: what lies just below the origin is in column or row 0.
  XY PosToXY(Vec2 position) const noexcept;
  Vec2 XYToMinCorner(int32_t x, int32_t y) const noexcept { return At(x, y); }
  Vec2 XYToMaxCorner(int32_t x, int32_t y) const noexcept { return At(x + 1.0, y + 1.0); }
  Vec2 XYToCenter(int32_t x, int32_t y) const noexcept { return At(x + 0.5, y + 0.5); }

 protected:
  IRealGrid(Vec2 origin, double cellSize) noexcept : Origin(origin), CellSize(cellSize) {}

 private:
  Vec2 At(double x, double y) const noexcept { return Origin + Vec2(CellSize * x, CellSize * y); }
};

template <class T>
class RealGrid : public Grid<T>, public IRealGrid {
 public:
  RealGrid(Vec2 origin, int32_t gridWidth, int32_t gridHeight, double cellSize)
      : Grid<T>(gridWidth, gridHeight), IRealGrid(origin, cellSize) {}

  int32_t PosToIndex(Vec2 position) const {
    const XY cell = PosToXY(position);
    return this->XYToIndex(cell.x, cell.y);
  }
  using Grid<T>::operator[];
  auto& operator[](Vec2 position) { return this->Cells[static_cast<size_t>(PosToIndex(position))]; }
};

// The cells that a circle overlaps, row by row, also those outside of the grid.
std::vector<XY> EnumerateCellsOnCircle(const IRealGrid& grid, Vec2 center, double radius);

}  // namespace Util::GraphContainer
