// One agent of a crowd. The crowd keeps them in slots and moves them; the operations here
// only write down what the next update shall do.
#pragma once

#include <array>

#include "navigation/Meshwalk/AgentParams.h"
#include "navigation/Meshwalk/PathCorridor.h"

namespace Meshwalk::Crowds {

enum class AgentState : uint8_t {
  Invalid,  // not on the mesh
  Walking,
  Offmesh,  // on its way over an off-mesh connection
};

enum class TargetState : uint8_t {
  None,
  Failed,
  Valid,
  Requesting,
  WaitingForQueue,  // the first search didn't reach the target
  WaitingForPath,   // the next one has its turn coming
  Velocity,
};

struct Agent {
  using Vector3 = Geometry::Vector3;
  using PolyId = Pathfinding::PolyId;

  static constexpr int32_t AgentMaxNeighbors = 6, AgentMaxCorners = 4;

  int32_t agentId = 0;      // the slot
  uint32_t generation = 0;  // counts the agents that have had the slot
  bool active = false, Sleep = false;
  AgentState state = AgentState::Invalid;
  Crowds::TargetState TargetState = Crowds::TargetState::None;
  bool partial = false;  // the path ends before the target

  Vector3 Position;
  Vector3 DesiredVel, NVel, Vel;  // what it wants, what avoids others, what it has
  double DesiredSpeed = 0;
  AgentParams Parameters;

  PolyId TargetRef;
  Vector3 TargetPosition;            // or the velocity asked for
  int32_t TargetPathQueryIndex = 0;  // the request for a path that it waits for, 0 for none
  bool TargetReplan = false;
  double TargetReplanTime = 0, topologyOptTime = 0;  // seconds since the last

  PathCorridor corridor;
  int32_t CornerCount = 0;
  std::array<Vector3, AgentMaxCorners> CornerVerts;
  std::array<int32_t, AgentMaxCorners> CornerFlags;  // StraightPathFlags
  std::array<PolyId, AgentMaxCorners> CornerPolys;
  Vector3 CornersFrom;       // where the agent was when they were found
  uint32_t CornersWay = 0;   // and the corridor's way
  bool KeepsCourse = false;  // no wall stopped its last step, and it passed no corner

  int32_t NeighborCount = 0;
  std::array<int32_t, AgentMaxNeighbors> Neighbors;  // slots, the nearest first

  // The traverse of an off-mesh connection: to its start, then to its end.
  struct {
    Vector3 Initial, Start, End;
    double T, TMax;
  } Animation{};

  // Puts it elsewhere, standing. Its target stays known but is no longer walked to.
  void Reset(PolyId polygon, const Vector3& position);
  bool RequestMoveTarget(PolyId polygon, const Vector3& position);
  void RequestMoveVelocity(const Vector3& velocity);
  void ResetMoveTarget();
  // Gains speed towards NVel and moves.
  void Integrate(double seconds);

 private:
  void SetTarget(Crowds::TargetState state, PolyId polygon, const Vector3& position);
};

}  // namespace Meshwalk::Crowds
