// Makes the meshes of maps and tests: flat ground at height 0 with holes, from rectangles
// or from a drawing.
#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <utility>

#include "navigation/Meshwalk/TiledNavMesh.h"

namespace Meshwalk {

struct GroundRect {
  double MinX, MinZ, MaxX, MaxZ;
};

// Ground with obstacles, each grown by the agents' radius. `walkable` is where their
// centres may stand.
std::shared_ptr<const TiledNavMesh> MakeGroundMesh(const GroundRect& walkable, std::span<const GroundRect> obstacles);

// The lines of a grid along X and Z, and the cells (along X, along Z) that are holes.
// Each other cell becomes two triangles.
std::shared_ptr<const TiledNavMesh> MakeGridMesh(std::span<const double> xs, std::span<const double> zs,
                                                 std::span<const std::pair<int32_t, int32_t>> blocked);

// A text in which each character is a square of `cellSize` metres, north above, its middle
// at (0, 0). "#" and " " are closed, all else is open; steps of the border become slopes.
std::shared_ptr<const TiledNavMesh> MakeDrawnMesh(std::string_view drawing, double cellSize);

}  // namespace Meshwalk
