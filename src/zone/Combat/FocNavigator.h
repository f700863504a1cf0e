// An object's agent on the navigation mesh of its map. Requested velocities reach
// the agent once a frame.
#pragma once

#include <optional>

#include "base/Ref.h"
#include "base/Str.h"
#include "foundation/Util/Vec3.h"
#include "navigation/Meshwalk/PolyId.h"
#include "navigation/PathFinder/NavigationPoint.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocNavigator : public FOComponent {
 public:
  FocNavigator();
  ~FocNavigator();

  // Off a map there is no agent: all values are zero then, and nothing moves.
  Vec3 AgentDest() const;
  void SetMaxSpeed(float speed);
  // Returns the target as the agent uses it, on the mesh. Drops a velocity that waits.
  PathFinder::NavigationPoint RequestMoveTarget(const PathFinder::NavigationPoint& targetPos, std::string_view debugMsg);
  bool IsArrived(double range) const;
  void ResetMove(std::string_view debugMsg);
  Vec2 MoveVelocity() const { return moveVelocity_; }
  void SetMoveVelocity(Vec2 velocity, std::string_view debugMsg);
  // Passes the velocity requested since the last call to the agent.
  void UpdateRequestMoveVelocity();
  // Returns the place that was used; without an agent, the same one.
  PathFinder::NavigationPoint SetPosition(const PathFinder::NavigationPoint& posToSet);
  PathFinder::NavigationPoint SetPositionWithoutReset(const PathFinder::NavigationPoint& posToSet);
  void RemoveAgent();

  Ptr<PathFinder::PathAgent> PathAgent();
  int32_t PolyId();
  Vec2 AgentVel();
  // Zero without an agent.
  Vec3 AgentPos();
  PathFinder::NavigationPoint CurrentNavigationPoint();
  Meshwalk::Pathfinding::NavPoint CurrentNavPoint();
  void MoveBy(Vec2 by);
  void Enabled(bool enabled);
  void SetSeparation(double s);
  void SetMaxAccel(double a);
  void SetObstacleAvoidance(bool b);
  void OnReceiveMsg(Ptr<IMessageTarget> sender, std::string_view msgId, Ptr<MessageBase> msgBody) override;

 private:
  void OnEnteredMap(Ptr<const EnteredMapMessage> message);

  Ref<PathFinder::PathAgent> pathAgent_;
  Str mapName_, reqMoveVelocityDebugMsg_;
  std::optional<bool> isEnabled_;  // as the agent was told
  Vec2 moveVelocity_;
  bool isRequest_ = false;
};

}  // namespace ZoneServerLib::Components::Basic
