// An object's agent on the navigation mesh.
#pragma once

#include "zone/Contracts/INavigator.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocNavigator : public FOComponent, public INavigator {
 public:
  // Hands the velocity that was asked for since the last call to the agent.
  void UpdateRequestMoveVelocity() {}
};

}  // namespace ZoneServerLib::Components::Basic
