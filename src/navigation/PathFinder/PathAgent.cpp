/*
 * Steers one agent of a crowd through a slot number and the generation that the slot had when the
 * handle was made. Nearly all methods go through Agent(), which looks the slot up anew on each
 * call, so no pointer is kept between calls. Positions and targets without a polygon are first
 * placed on the mesh by the NavInfo, then handed to the agent. The requests only record what is
 * wanted; the agent walks when the crowd is updated, and IsStop and IsArrived read the state that
 * results.
 */
#include "navigation/PathFinder/PathAgent.h"

#include "base/Errors.h"
#include "foundation/Logger/Log.h"
#include "navigation/Meshwalk/Crowd.h"
#include "navigation/Meshwalk/Ground.h"
#include "navigation/PathFinder/Helper.h"
#include "navigation/PathFinder/NavInfo.h"

namespace PathFinder {

using Helper::ToVec2, Helper::ToVec3, Helper::ToVector3;
using Meshwalk::Geometry::Vector3;
using Meshwalk::Pathfinding::NavPoint, Meshwalk::Pathfinding::PolyId, Meshwalk::Pathfinding::PolyPath;
namespace Crowds = Meshwalk::Crowds;
namespace UpdateFlags = Crowds::UpdateFlags;

// The slot must already hold the new agent, since its generation is read here. That read goes
// through crowd_, which therefore has to stay declared before generation_ in the class.
PathAgent::PathAgent(Ref<PathFinder::NavInfo> info, int32_t agentId)
    : NavInfo(info), crowd_(info->crowd), agentId_(agentId), generation_(crowd_->GetAgent(agentId)->generation) {}

PathAgent::~PathAgent() { RemoveAgent(); }

// A slot is reused after its agent has left. The generation tells the two apart: a handle made at
// generation 3 gets null once the slot is at 4, even though an active agent is in it.
Ptr<Crowds::Agent> PathAgent::Agent() const {
  const Ptr<Crowds::Agent> agent = crowd_->GetAgent(agentId_);
  return agent->active && agent->generation == generation_ ? agent : nullptr;
}

NavigationPoint PathAgent::CurrentNavigationPoint() const { return {AgentPosToVec3(), FirstPolyId()}; }
NavigationPoint PathAgent::DestNavigationPoint() const { return {AgentDest(), DestPolyId()}; }
NavPoint PathAgent::CurrentNavPoint() const { return {Agent()->corridor.First(), Agent()->Position}; }
NavPoint PathAgent::DestNavPoint() const { return {Agent()->TargetRef, Agent()->TargetPosition}; }
Util::Vec3 PathAgent::AgentPosToVec3() const { return ToVec3(Agent()->Position); }
Util::Vec2 PathAgent::AgentVel() const { return ToVec2(Agent()->Vel); }
Util::Vec3 PathAgent::AgentDest() const { return ToVec3(Agent()->TargetPosition); }
int32_t PathAgent::FirstPolyId() const { return Agent()->corridor.First().Id; }
int32_t PathAgent::DestPolyId() const { return Agent()->TargetRef.Id; }

// What counts as standing still depends on the target state. With no target, a failed one or a
// valid one, it is enough that the agent wants no speed, is exactly at its target or has no target
// polygon. While a path is still being asked for, the agent counts as moving although it may not
// have started yet.
bool PathAgent::IsStop() const {
  const Crowds::Agent& agent = *Agent();
  switch (agent.TargetState) {
    case Crowds::TargetState::None:
    case Crowds::TargetState::Failed:
    case Crowds::TargetState::Valid:
      return agent.DesiredVel == Vector3() || agent.TargetPosition == agent.Position || agent.TargetRef.IsNull();
    case Crowds::TargetState::Velocity:
      // In this state TargetPosition holds the velocity asked for, not a place, so zero means that
      // the agent was told to stand.
      return agent.TargetPosition == Vector3();
    case Crowds::TargetState::Requesting:
    case Crowds::TargetState::WaitingForQueue:
    case Crowds::TargetState::WaitingForPath:
      break;
  }
  return false;
}

// With several bits in `flag`, one that is set is enough.
bool PathAgent::HasFlag(int32_t flag) const { return (Agent()->Parameters.UpdateFlags & flag) != 0; }
void PathAgent::SetFlags(int32_t flags) { Agent()->Parameters.UpdateFlags |= flags; }
void PathAgent::UnsetFlags(int32_t flags) { Agent()->Parameters.UpdateFlags &= ~flags; }

bool PathAgent::EnableAnticipateTurns() const { return HasFlag(UpdateFlags::AnticipateTurns); }
void PathAgent::EnableAnticipateTurns(bool enable) { SetFlag(UpdateFlags::AnticipateTurns, enable); }
bool PathAgent::EnableObstacleAvoidance() const { return HasFlag(UpdateFlags::ObstacleAvoidance); }
void PathAgent::EnableObstacleAvoidance(bool enable) { SetFlag(UpdateFlags::ObstacleAvoidance, enable); }
bool PathAgent::EnableSeparation() const { return HasFlag(UpdateFlags::Separation); }
void PathAgent::EnableSeparation(bool enable) { SetFlag(UpdateFlags::Separation, enable); }
bool PathAgent::EnableCollisionResponse() const { return HasFlag(UpdateFlags::CollisionResponse); }
void PathAgent::EnableCollisionResponse(bool enable) { SetFlag(UpdateFlags::CollisionResponse, enable); }

void PathAgent::SetMaxSpeed(double speed) { Agent()->Parameters.MaxSpeed = speed; }

// A target that already has a polygon is used as it is, without a search. If the search finds
// nothing, the error is logged and the request still goes to the agent with the point that was
// given. The search's own warning is suppressed because the line logged here also names the zone.
NavigationPoint PathAgent::RequestMoveTarget(const NavigationPoint& targetPos, std::string_view zone_name) {
  NavigationPoint target = targetPos;
  if (target.HasInvalidPolyId() && !NavInfo->CalcNearNavPoint(targetPos, target, true))
    Logger::Log::Error("PathFinder", "Not found near position. Invalid PolyId - {0}({1})", zone_name, target.Point2D());
  Agent()->RequestMoveTarget(PolyId(target.PolyId), ToVector3(target.Point));
  return target;
}

void PathAgent::RequestMoveVelocity(Util::Vec2 vel) {
  // Zero drops the target altogether, whereas ResetMove keeps the agent under a requested velocity
  // of zero.
  if (vel == Util::Vec2()) {
    Agent()->ResetMoveTarget();
  } else {
    Agent()->RequestMoveVelocity(ToVector3(vel));
  }
}

void PathAgent::ResetMove() { Agent()->RequestMoveVelocity({}); }

NavigationPoint PathAgent::SetPosition(const NavigationPoint& posToSet) {
  NavigationPoint place = posToSet;
  // If no place is found, the agent's own place is used, so it stays there but still goes through
  // the Reset below. A polygon given by the caller is not checked against the point.
  if (place.HasInvalidPolyId() && !NavInfo->CalcNearNavPoint(posToSet, place)) place = CurrentNavigationPoint();
  SetPosition(place.Point, place.PolyId);
  return CurrentNavigationPoint();
}

Util::Vec2 PathAgent::SetPosition(Util::Vec3 posToSet, int32_t polyId) {
  Agent()->Reset(PolyId(polyId), ToVector3(posToSet));
  return AgentPos();
}

// The agent goes through Reset here too, by way of SetPosition. The difference is the zero
// velocity requested afterwards, which must come second because it applies to the agent as Reset
// leaves it.
NavigationPoint PathAgent::SetPositionWithoutReset(const NavigationPoint& posToSet) {
  SetPosition(posToSet);
  ResetMove();
  return CurrentNavigationPoint();
}

// Only the position changes: the target, the corridor and the velocity stay, which is why this
// doesn't go through SetPosition.
void PathAgent::MoveBy(Util::Vec2 way) {
  Crowds::Agent& agent = *Agent();
  agent.Position = agent.Position + ToVector3(way);  // its next step keeps it on the ground
}

void PathAgent::RemoveAgent() {
  // Makes a second call, or the destructor after an explicit removal, do nothing, and keeps an old
  // handle from removing the agent that took over its slot.
  if (Agent()) crowd_->RemoveAgent(agentId_);
}

bool PathAgent::IsArrived(double range) const {
  const Crowds::Agent& agent = *Agent();
  if (agent.TargetState != Crowds::TargetState::Valid && agent.TargetState != Crowds::TargetState::None) return false;
  // An agent that wants no speed is reported as not arrived, even at its target; IsStop covers
  // that case. The check for corners also keeps the index below from becoming -1.
  if (agent.TargetRef.IsNull() || agent.DesiredVel == Vector3() || agent.CornerCount == 0) return false;
  const int32_t last = agent.CornerCount - 1;
  // The last known corner may be just a bend on a longer way, so it counts only if it is flagged
  // as the end of the path. A range of 4 accepts distances up to 2.
  return (agent.CornerFlags[last] & Meshwalk::StraightPathFlags::End) &&
         range >= DistanceSquared2D(agent.CornerVerts[last], agent.Position);
}

// Leaves the polygons of the way in `path`, which is emptied first so that an early false doesn't
// leave an older way in it.
bool PathAgent::IsPointReachable(const NavigationPoint& dest, PolyPath* path) const {
  if (!path) return false;
  path->Clear();
  NavigationPoint target = dest;
  if (FirstPolyId() == 0 || (target.HasInvalidPolyId() && !NavInfo->CalcNearNavPoint(dest, target))) return false;
  const PolyId end(target.PolyId);
  // The search can succeed with a way that stops short of the target, so the last polygon has to
  // be the target's. The query is null after the info's Exit.
  return NavInfo->navMeshQuery && NavInfo->navMeshQuery->FindPath(CurrentNavPoint(), {end, ToVector3(target.Point)}, *path) &&
         !path->empty() && path->back() == end;
}

double PathAgent::SafetyDirectMove(Util::Vec2 startPos, Util::Vec2 endPos) const { return NavInfo->SafetyDirectMove(startPos, endPos); }

}  // namespace PathFinder
