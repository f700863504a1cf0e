// How an agent keeps its distance and speeds up.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class ISteeringAgent {
 public:
  virtual void SetSeparation(double s) {}
  virtual void SetMaxAccel(double a) {}
  virtual void SetObstacleAvoidance(bool b) {}

 protected:
  ~ISteeringAgent() = default;
};

}  // namespace ZoneServerLib::Contracts
