#include "frontend/shell/PathFinder.h"

#include <algorithm>
#include <cstdlib>

namespace AStar {
namespace {

constexpr int32_t kStraight = 10, kDiagonal = 14;
constexpr Coordinate kSides[] = {{0, -1}, {0, 1}, {-1, 0}, {1, 0}}, kCorners[] = {{-1, -1}, {1, -1}, {-1, 1}, {1, 1}};

struct Location {
  Coordinate at;
  int32_t G = 0, F = 0;  // the cost so far, and the guess at the whole
  int32_t parent = -1;
  bool isOpen = true;
};

}  // namespace

int32_t PathFinder::ComputeH(Coordinate at, Coordinate target) {
  return (std::abs(target.X - at.X) + std::abs(target.Y - at.Y)) * kStraight;
}

std::optional<std::vector<Coordinate>> PathFinder::FindPath(const Grid& grid, Coordinate start, Coordinate target, bool diagonally) {
  if (!grid.Contains(start) || !grid.Contains(target)) return {};
  std::vector<Location> nodes{{start}};
  const auto step = [&](int32_t from, Coordinate by, int32_t cost) {
    const Coordinate at{nodes[static_cast<size_t>(from)].at.X + by.X, nodes[static_cast<size_t>(from)].at.Y + by.Y};
    if (!grid.IsFree(at) || std::ranges::find(nodes, at, &Location::at) != nodes.end()) return;
    const int32_t g = nodes[static_cast<size_t>(from)].G + cost;
    nodes.push_back({at, g, g + ComputeH(at, target), from});
  };

  while (true) {
    // Of equally good ones the latest.
    int32_t current = -1;
    for (int32_t i = 0; i < static_cast<int32_t>(nodes.size()); ++i)
      if (nodes[static_cast<size_t>(i)].isOpen && (current < 0 || nodes[static_cast<size_t>(i)].F <= nodes[static_cast<size_t>(current)].F))
        current = i;
    if (current < 0) return {};
    Location& location = nodes[static_cast<size_t>(current)];
    location.isOpen = false;
    const Coordinate at = location.at;
    if (at == target) {
      std::vector<Coordinate> path;
      for (int32_t i = current; i > 0; i = nodes[static_cast<size_t>(i)].parent) path.push_back(nodes[static_cast<size_t>(i)].at);
      std::ranges::reverse(path);
      return path;
    }
    for (const Coordinate by : kSides) step(current, by, kStraight);
    if (!diagonally) continue;
    for (const Coordinate by : kCorners)
      if (grid.IsFree({at.X + by.X, at.Y}) && grid.IsFree({at.X, at.Y + by.Y})) step(current, by, kDiagonal);
  }
}

}  // namespace AStar
