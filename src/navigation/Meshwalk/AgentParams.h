// How a crowd agent moves and what it minds.
#pragma once

#include <cstdint>

namespace Meshwalk {

namespace Pathfinding::PathBuildFlags {
inline constexpr int32_t None = 0;
// Corners also where the straight path crosses into another area, or into any polygon.
inline constexpr int32_t AreaCrossingVertices = 1, AllCrossingVertices = 2;
inline constexpr int32_t MidPoint = 4;
// Each corner moves to the middle of the next portal: away from the walls.
inline constexpr int32_t Roundabout = 8;
}  // namespace Pathfinding::PathBuildFlags

namespace Crowds {

namespace UpdateFlags {
inline constexpr int32_t AnticipateTurns = 1, ObstacleAvoidance = 2, Separation = 4;
inline constexpr int32_t OptimizeVis = 8, OptimizeTopo = 16;  // shortcuts of the path
inline constexpr int32_t CollisionResponse = 32;              // is pushed out of others
inline constexpr int32_t Immune = 64;                         // is no obstacle to others
}  // namespace UpdateFlags

struct AgentParams {
  double Radius = 0, Height = 0;
  double MaxAcceleration = 0, MaxSpeed = 0;
  // Steps of the first path search, -1 for as many as it takes; what it doesn't finish waits for the queue.
  int32_t iterationLimit = 0;
  double CollisionQueryRange = 0, PathOptimizationRange = 0;
  double SeparationWeight = 0;
  int32_t UpdateFlags = 0;
  uint8_t ObstacleAvoidanceType = 0, QueryFilterType = 0;
  int32_t pathBuildOption = Pathfinding::PathBuildFlags::None;
};

}  // namespace Crowds
}  // namespace Meshwalk
