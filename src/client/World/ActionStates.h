// What a field object does: its action states, one of which is current.
#pragma once

#include "client/World/FieldObject.h"

namespace ClientLib {

class FieldObject::ActionStates {
 public:
  static constexpr int32_t Count = 14;

  void Update(double deltaTime) {}
  bool ChangeState(ACTIONFSMSTATE state) { return true; }
};

}  // namespace ClientLib
