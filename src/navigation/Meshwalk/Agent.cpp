#include "navigation/Meshwalk/Agent.h"

namespace Meshwalk::Crowds {

void Agent::Reset(PolyId polygon, const Vector3& position) {
  corridor.Reset(polygon, position);
  Position = position;
  DesiredVel = NVel = Vel = {};
  DesiredSpeed = 0;
  CornerCount = NeighborCount = 0;
  partial = false;
  topologyOptTime = TargetReplanTime = 0;
  TargetPathQueryIndex = 0;
  state = polygon.IsNull() ? AgentState::Invalid : AgentState::Walking;
  TargetState = Crowds::TargetState::None;
}

void Agent::SetTarget(Crowds::TargetState state, PolyId polygon, const Vector3& position) {
  TargetState = state;
  TargetRef = polygon;
  TargetPosition = position;
  TargetPathQueryIndex = 0;
  TargetReplan = false;
}

bool Agent::RequestMoveTarget(PolyId polygon, const Vector3& position) {
  if (polygon.IsNull()) return false;
  SetTarget(Crowds::TargetState::Requesting, polygon, position);
  return true;
}

void Agent::RequestMoveVelocity(const Vector3& velocity) { SetTarget(Crowds::TargetState::Velocity, PolyId::Null, velocity); }

void Agent::ResetMoveTarget() { SetTarget(Crowds::TargetState::None, PolyId::Null, {}); }

void Agent::Integrate(double seconds) {
  constexpr double kStanding = 0.0001f;
  Vector3 change = NVel - Vel;
  const double length = change.Length(), most = Parameters.MaxAcceleration * seconds;
  if (length > most) change = change * (most / length);
  Vel = Vel + change;
  if (Vel.Length() > kStanding) {
    Position = Position + Vel * seconds;
  } else {
    Vel = {};
  }
}

}  // namespace Meshwalk::Crowds
