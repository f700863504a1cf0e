// An object's agent on the navigation mesh.
#pragma once

#include "navigation/Meshwalk/PolyId.h"
#include "navigation/PathFinder/NavigationPoint.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

// Exposes an agent's position and velocity and takes movement calls; the defaults return empty
// values or do nothing, so an implementation overrides what it supports.
class INavigator {
 public:
  virtual Ptr<PathFinder::PathAgent> PathAgent() { return {}; }
  virtual int32_t PolyId() { return {}; }
  virtual Vec2 AgentVel() { return {}; }
  // Zero without an agent.
  virtual Vec3 AgentPos() { return {}; }
  virtual PathFinder::NavigationPoint CurrentNavigationPoint() { return {}; }
  virtual Meshwalk::Pathfinding::NavPoint CurrentNavPoint() { return {}; }

  virtual void MoveBy(Vec2 by) {}
  virtual void Enabled(bool enabled) {}
  virtual void SetObstacleAvoidance(bool b) {}

 protected:
  // Protected and not virtual, so outside code cannot delete an object through this interface.
  ~INavigator() = default;
};

}  // namespace ZoneServerLib::Contracts
