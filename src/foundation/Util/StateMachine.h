// At most one state of an owner is current. Entering one asks it first, tells the listeners,
// ends the old state and starts the new one. The caller who adds the states owns them.
#pragma once

#include "base/Event.h"
#include "base/Format.h"
#include "base/OrderedMap.h"
#include "base/Ptr.h"

namespace Util {

template <class O, class K>
class StateMachine {
 public:
  class StateBase {
   public:
    K Key{};
    // Seconds since the state started.
    double ElapsedTime = 0;
    Ptr<Util::StateMachine<O, K>> StateMachine;

    virtual void ResetElapsedTime() { ElapsedTime = 0; }
    // Whether the state may be entered now.
    virtual bool OnCheckChangeStateCondition(O&, const K& /*previous*/) { return true; }
    virtual void OnStart(O&, const K& /*previous*/) {}
    // Before the step counts in ElapsedTime.
    virtual void OnUpdate(O&, double /*step*/) {}
    virtual void OnEnd(O&, const K& /*next*/) {}

    virtual ~StateBase() = default;
  };

  struct StateMachineEventArgs {
    K Prev, Next;
    Str ToString() const { return base::Format("{0} -> {1}", Prev, Next); }
  };
  using StateEvent = base::Event<const StateMachine&, const StateMachineEventArgs&>;

  O& Owner;
  // While no state is current.
  const K DefaultValue;
  // Raised while the old state is still current, and once the new one has started.
  StateEvent OnStateChangeEvent, OnStateStartedEvent;

  explicit StateMachine(O& owner, K defaultValue = K(), size_t stateCount = 0) : Owner(owner), DefaultValue(defaultValue) {
    states_.reserve(stateCount);
  }
  StateMachine(const StateMachine&) = delete;

  // Takes the place of a state under the same key, which stays current if it is.
  void AddState(const K& key, StateBase& state) {
    state.StateMachine = this;
    state.Key = key;
    states_.Remove(key);
    states_.Add(key, &state);
  }

  // False, and nothing happens, if there is no such state or it refuses.
  bool ChangeState(const K& newKey) {
    StateBase* const* found = states_.Find(newKey);
    if (!found) return false;
    StateBase* next = *found;
    const StateMachineEventArgs change{current_ ? current_->Key : K(), newKey};
    if (!next->OnCheckChangeStateCondition(Owner, change.Prev)) return false;
    OnStateChangeEvent(*this, change);
    if (current_) current_->OnEnd(Owner, change.Next);
    current_ = next;
    next->ElapsedTime = 0;
    next->OnStart(Owner, change.Prev);
    OnStateStartedEvent(*this, change);
    return true;
  }

  void Update(double step) {
    if (StateBase* state = current_) {
      state->OnUpdate(Owner, step);
      state->ElapsedTime += step;
    }
  }

  const K& StateKey() const { return current_ ? current_->Key : DefaultValue; }
  double StateElapsedTime() const { return current_ ? current_->ElapsedTime : 0; }
  void ResetElapsed() {
    if (current_) current_->ResetElapsedTime();
  }

 private:
  OrderedMap<K, StateBase*> states_;
  StateBase* current_ = nullptr;
};

}  // namespace Util
