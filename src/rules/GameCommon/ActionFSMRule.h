// Which action state may follow which. A state machine collects the states that are asked
// for during a frame and enters the one that is named here.
#pragma once

#include "rules/GameCommon/Enums.h"

namespace GameCommon {

class TransitionRequests;

namespace ActionFSMRule {
bool IsAbleToChangeState(ACTIONFSMSTATE currentState, ACTIONFSMSTATE changeState);
// NONE if no requested state may follow.
ACTIONFSMSTATE NextStateRequest(ACTIONFSMSTATE currentState, const TransitionRequests& requestTransition);
}  // namespace ActionFSMRule

// The requested states, the weightiest first. A state that was asked for before the first
// Reset keeps the place that it got then.
class TransitionRequests {
 public:
  void Request(ACTIONFSMSTATE state) {
    Place(state);
    requested_ |= Bit(state);
  }
  bool IsRequested(ACTIONFSMSTATE state) const { return requested_ & Bit(state); }
  bool IsAny() const { return requested_; }
  // After each frame in which a state was asked for.
  void Reset();

 private:
  friend ACTIONFSMSTATE ActionFSMRule::NextStateRequest(ACTIONFSMSTATE, const TransitionRequests&);
  static constexpr uint32_t Bit(ACTIONFSMSTATE state) { return 1u << static_cast<uint32_t>(state); }
  void Place(ACTIONFSMSTATE state);

  uint32_t requested_ = 0, placed_ = 0;
  uint8_t count_ = 0;
  ACTIONFSMSTATE order_[static_cast<int>(ACTIONFSMSTATE::NONE) + 1];
};

}  // namespace GameCommon
