// One moving object on a map's mesh: a handle on an agent of the map's crowd, made by
// NavInfo::CreatePathAgent and moved by NavInfo::Update. The agent leaves the crowd with
// RemoveAgent or with the last holder of the handle.
#pragma once

#include "base/Ref.h"
#include "navigation/Meshwalk/Fwd.h"
#include "navigation/PathFinder/NavigationPoint.h"

namespace PathFinder {

class NavInfo;

class PathAgent {
 public:
  PathAgent(Ref<PathFinder::NavInfo> info, int32_t agentId);
  PathAgent(const PathAgent&) = delete;
  ~PathAgent();

  const Ref<PathFinder::NavInfo> NavInfo;
  // Null once the agent was removed; all that reads or moves it throws NullError then.
  Ptr<Meshwalk::Crowds::Agent> Agent() const;

  NavigationPoint CurrentNavigationPoint() const;
  NavigationPoint DestNavigationPoint() const;
  Meshwalk::Pathfinding::NavPoint CurrentNavPoint() const;
  Meshwalk::Pathfinding::NavPoint DestNavPoint() const;
  Util::Vec2 AgentPos() const { return AgentPosToVec3().XZ(); }
  Util::Vec3 AgentPosToVec3() const;
  double AgentPosY() const { return AgentPosToVec3().Y; }
  Util::Vec2 AgentVel() const;
  // The target's position, or the velocity asked for.
  Util::Vec3 AgentDest() const;
  int32_t FirstPolyId() const;  // the polygon under the agent, 0 if there is none
  int32_t DestPolyId() const;
  bool IsInDestMove() const { return DestPolyId() != 0; }
  bool IsStop() const;

  bool EnableAnticipateTurns() const;
  void EnableAnticipateTurns(bool enable);
  bool EnableObstacleAvoidance() const;
  void EnableObstacleAvoidance(bool enable);
  bool EnableSeparation() const;
  void EnableSeparation(bool enable);
  bool EnableCollisionResponse() const;
  void EnableCollisionResponse(bool enable);
  // Bits of Meshwalk::Crowds::UpdateFlags.
  void SetFlags(int32_t flags);
  void UnsetFlags(int32_t flags);
  void SetMaxSpeed(double speed);

  // The target as the agent uses it: placed on the mesh if it had no polygon.
  NavigationPoint RequestMoveTarget(const NavigationPoint& targetPos, std::string_view zone_name);
  // Steers the agent by a velocity; zero drops its target.
  void RequestMoveVelocity(Util::Vec2 vel);
  void ResetMove();
  // Puts the agent elsewhere. An impossible place leaves it where it is.
  NavigationPoint SetPosition(const NavigationPoint& posToSet);
  Util::Vec2 SetPosition(Util::Vec3 posToSet, int32_t polyId);
  // Shifts the agent, which goes on as it goes.
  void MoveBy(Util::Vec2 way);
  NavigationPoint SetPositionWithoutReset(const NavigationPoint& posToSet);
  void RemoveAgent();

  // `range` is compared with the square of the distance to the end of the path.
  bool IsArrived(double range) const;
  // Null as `path` gives false.
  bool IsPointReachable(const NavigationPoint& dest, Meshwalk::Pathfinding::PolyPath* path) const;
  double SafetyDirectMove(Util::Vec2 startPos, Util::Vec2 endPos) const;
  double SafetyDirectMoveTo(Util::Vec2 endPos) const { return SafetyDirectMove(AgentPos(), endPos); }

 private:
  bool HasFlag(int32_t flag) const;
  void SetFlag(int32_t flag, bool enable) { enable ? SetFlags(flag) : UnsetFlags(flag); }

  const Ref<Meshwalk::Crowds::Crowd> crowd_;  // the info may get another one
  const int32_t agentId_;
  const uint32_t generation_;  // the slot's, which another agent may have by now
};

}  // namespace PathFinder
