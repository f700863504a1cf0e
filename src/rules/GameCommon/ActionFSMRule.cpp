/*
 * Picks the next action state by intersecting two bit sets: the states that may follow the current
 * one and those requested. Followers is the whole rule table, used both for single questions and
 * for choosing among requests. When several requests are possible, the order kept in
 * TransitionRequests decides.
 */
#include "rules/GameCommon/ActionFSMRule.h"

namespace GameCommon {
namespace {

using enum ACTIONFSMSTATE;

// By weight.
constexpr ACTIONFSMSTATE kTransitionKeys[] = {BORN, DEAD, QUICKMOVE, ATTACHED, FREEZE, KNOCKBACK, STUN, FLINCH, ATTACK, JUMP, MOVE, IDLE};

template <class... States>
constexpr uint32_t Set(States... states) {
  // One bit per state, so state values must stay below 32.
  return ((1u << static_cast<uint32_t>(states)) | ...);
}

// ATTACK is the only state that may follow itself. A state without a case, such as NONE, has no
// followers.
constexpr uint32_t Followers(ACTIONFSMSTATE state) {
  switch (state) {
    case BORN:
      return Set(DEAD, IDLE);
    case DEAD:
      return Set(IDLE);
    case QUICKMOVE:
      return Set(DEAD, IDLE);
    case ATTACHED:
      return Set(DEAD, QUICKMOVE, IDLE);
    case FREEZE:
      return Set(DEAD, ATTACHED, IDLE);
    case KNOCKBACK:
      return Set(DEAD, FREEZE, IDLE);
    case STUN:
      return Set(DEAD, FREEZE, ATTACHED, KNOCKBACK, IDLE);
    case FLINCH:
      return Set(DEAD, FREEZE, ATTACHED, KNOCKBACK, STUN, IDLE);
    case ATTACK:
      return Set(DEAD, FREEZE, ATTACHED, KNOCKBACK, STUN, JUMP, ATTACK, MOVE, IDLE);
    case JUMP:
      return Set(FREEZE, ATTACHED, KNOCKBACK, MOVE, IDLE);
    case MOVE:
      return Set(DEAD, FREEZE, ATTACHED, KNOCKBACK, STUN, ATTACK, FLINCH, JUMP, IDLE);
    case IDLE:
      return Set(DEAD, FREEZE, ATTACHED, KNOCKBACK, STUN, ATTACK, FLINCH, JUMP, MOVE);
    default:
      return 0;
  }
}

}  // namespace

void TransitionRequests::Place(ACTIONFSMSTATE state) {
  // Each state gets one place at most, which keeps order_ from overflowing; values outside BORN to
  // NONE get none.
  if (state < BORN || state > NONE || (placed_ & Bit(state))) return;
  placed_ |= Bit(state);
  order_[count_++] = state;
}

void TransitionRequests::Reset() {
  requested_ = 0;
  // BORN's place marks the list as filled, so later calls only clear the requests.
  if (placed_ & Bit(BORN)) return;
  for (const ACTIONFSMSTATE state : kTransitionKeys) Place(state);
}

bool ActionFSMRule::IsAbleToChangeState(ACTIONFSMSTATE currentState, ACTIONFSMSTATE changeState) {
  return Followers(currentState) & Set(changeState);
}

// From IDLE with MOVE and ATTACK requested, both are able to follow; in the order by weight ATTACK
// comes first and is returned. From FREEZE the same requests give NONE.
ACTIONFSMSTATE ActionFSMRule::NextStateRequest(ACTIONFSMSTATE currentState, const TransitionRequests& requestTransition) {
  const uint32_t able = Followers(currentState) & requestTransition.requested_;
  for (int i = 0; able && i < requestTransition.count_; ++i)
    if (const ACTIONFSMSTATE state = requestTransition.order_[i]; able & Set(state)) return state;
  return NONE;
}

}  // namespace GameCommon
