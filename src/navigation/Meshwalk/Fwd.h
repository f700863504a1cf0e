/*
 * Names the navigation types without defining them, for headers that need no more than pointers or
 * references.
 */
#pragma once

namespace Meshwalk {

class TiledNavMesh;
class NavMeshQuery;

namespace Geometry {
struct Vector3;
}

namespace Pathfinding {
struct PolyId;
struct NavPoint;
struct MeshTile;
class PolyPath;
}  // namespace Pathfinding

namespace Crowds {
class Crowd;
struct Agent;
struct AgentParams;
}  // namespace Crowds

}  // namespace Meshwalk
