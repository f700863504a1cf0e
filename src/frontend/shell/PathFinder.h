// Ways over a small grid of tiles, such as the floor of a room.
#pragma once

#include <optional>
#include <vector>

#include "base/Str.h"

namespace AStar {

struct Coordinate {
  int32_t X = 0, Y = 0;
  friend constexpr bool operator==(Coordinate, Coordinate) = default;
};

struct Grid {
  int32_t Width = 0, Height = 0;
  std::vector<int32_t> tilesState;  // column by column; 0 for a free tile

  bool Contains(Coordinate at) const { return at.X >= 0 && at.X < Width && at.Y >= 0 && at.Y < Height; }
  bool IsFree(Coordinate at) const { return Contains(at) && tilesState[static_cast<size_t>(at.X * Height + at.Y)] == 0; }
};

namespace PathFinder {

// The tiles behind the start up to the target, or nothing if there is no way. A diagonal step cuts no corner.
std::optional<std::vector<Coordinate>> FindPath(const Grid& grid, Coordinate start, Coordinate target, bool diagonally);
// A guess at the cost: 10 for each tile.
int32_t ComputeH(Coordinate at, Coordinate target);

}  // namespace PathFinder
}  // namespace AStar
