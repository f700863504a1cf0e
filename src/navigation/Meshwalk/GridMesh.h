// Makes the meshes of the sample maps and tests: flat ground at height 0 with
// rectangular holes.
#pragma once

#include <memory>
#include <span>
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

}  // namespace Meshwalk
