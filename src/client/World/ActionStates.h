// The action states of a field object, one of which is current.
#pragma once

#include "client/World/FieldObject.h"
#include "foundation/Util/StateMachine.h"

namespace ClientLib {

class FieldObject::ActionStates : public Counted, public Util::StateMachine<FieldObject, ACTIONFSMSTATE> {
 public:
  static constexpr size_t Count = 14;

  static Ref<ActionStates> New(FieldObject& owner);

 protected:
  explicit ActionStates(FieldObject& owner) : StateMachine(owner, ACTIONFSMSTATE::IDLE, Count) {}
};

}  // namespace ClientLib
