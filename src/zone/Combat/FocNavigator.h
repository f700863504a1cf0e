// An object's agent on the navigation mesh of its map. Velocities are asked for and reach
// the agent once a frame.
#pragma once

#include <optional>

#include "base/Ref.h"
#include "base/Str.h"
#include "foundation/Util/Vec3.h"
#include "zone/Contracts/INavigator.h"
#include "zone/Contracts/ISteeringAgent.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocNavigator : public FOComponent, public INavigator, public ISteeringAgent {
 public:
  FocNavigator();
  ~FocNavigator();

  // Off a map there is no agent: all that is asked gives zero then, and nothing moves.
  Vec3 AgentDest() const;
  void SetMaxSpeed(float speed);
  // The target as the agent uses it, on the mesh. Drops a velocity that waits.
  PathFinder::NavigationPoint RequestMoveTarget(const PathFinder::NavigationPoint& targetPos, std::string_view debugMsg);
  bool IsArrived(double range) const;
  void ResetMove(std::string_view debugMsg);
  Vec2 MoveVelocity() const { return moveVelocity_; }
  void SetMoveVelocity(Vec2 velocity, std::string_view debugMsg);
  // Hands the velocity that was asked for since the last call to the agent.
  void UpdateRequestMoveVelocity();
  // The place that was used: that very one without an agent.
  PathFinder::NavigationPoint SetPosition(const PathFinder::NavigationPoint& posToSet);
  PathFinder::NavigationPoint SetPositionWithoutReset(const PathFinder::NavigationPoint& posToSet);
  void RemoveAgent();

  Ptr<PathFinder::PathAgent> PathAgent() override;
  int32_t PolyId() override;
  Vec2 AgentVel() override;
  Vec3 AgentPos() override;
  PathFinder::NavigationPoint CurrentNavigationPoint() override;
  Meshwalk::Pathfinding::NavPoint CurrentNavPoint() override;
  void MoveBy(Vec2 by) override;
  void Enabled(bool enabled) override;
  void SetSeparation(double s) override;
  void SetMaxAccel(double a) override;
  void SetObstacleAvoidance(bool b) override;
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
