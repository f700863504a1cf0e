/*
 * Keeps open waits in a list that Update walks by index, handing each to State::Look, which runs
 * the predicate and settles the promise. Predicates and handlers may call back into the timer or
 * destroy it, so an entry that is over only loses its promise, and is erased once the outermost
 * Update is done.
 */
#include "base/PromiseTimer.h"

#include <vector>

namespace base {

struct PromiseTimer::State {
  struct Wait {
    Promise<> promise;  // null when the wait is over
    Predicate predicate;
    double elapsed = 0;
    int32_t updates = 0;
  };
  std::vector<Wait> waits;
  int updating = 0;

  void Look(size_t at, double deltaTime) {
    Wait& wait = waits[at];
    if (wait.promise.IsNull() || !wait.predicate) return;  // over, or running further up
    wait.elapsed += deltaTime;
    const TimeData time{static_cast<float>(wait.elapsed), ++wait.updates};
    // The predicate may change the list, so nothing in it is touched meanwhile.
    Predicate predicate = std::move(wait.predicate);
    bool over = false;
    std::exception_ptr error;
    try {
      over = predicate(time);
    } catch (...) {
      error = std::current_exception();
    }
    // The timer's destructor may have emptied the list meanwhile. The entry is indexed anew below,
    // because a wait added by the predicate can move the vector's storage and leave `wait`
    // dangling.
    if (at >= waits.size()) return;
    if (!over && !error) {
      waits[at].predicate = std::move(predicate);
      return;
    }
    const Promise<> promise = std::move(waits[at].promise);
    if (promise.IsNull()) return;  // cancelled by its own predicate
    if (error) {
      promise.Reject(error);
    } else {
      promise.Resolve();
    }
  }
};

PromiseTimer::PromiseTimer() : state_(Ref<State>::New()) {}

PromiseTimer::~PromiseTimer() { auto dropped = std::move(state_->waits); }

Promise<> PromiseTimer::WaitFor(float seconds) {
  // With 0.5 seconds and updates of 0.2, the sums are 0.2, 0.4 and 0.6, so the third update ends
  // it. Zero seconds still take one update.
  return WaitUntil([seconds](const TimeData& time) { return !(time.ElapsedTime < seconds); });
}

Promise<> PromiseTimer::WaitWhile(Predicate predicate) {
  return WaitUntil([predicate = std::move(predicate)](const TimeData& time) { return !predicate(time); });
}

Promise<> PromiseTimer::WaitUntil(Predicate predicate) {
  if (!predicate) throw ArgumentNullError("predicate");
  Promise<> promise;
  state_->waits.push_back({promise, std::move(predicate)});
  return promise;
}

void PromiseTimer::Update(double deltaTime) {
  const Ref<State> state = state_;  // a handler may destroy the timer
  const size_t count = state->waits.size();
  ++state->updating;
  for (size_t i = 0; i < count && i < state->waits.size(); ++i) state->Look(i, deltaTime);
  // A nested Update must not erase, or the indexes of the loops further up would point at other
  // waits.
  if (--state->updating == 0) {
    std::erase_if(state->waits, [](const State::Wait& wait) { return wait.promise.IsNull(); });
  }
}

bool PromiseTimer::Cancel(const Promise<>& wait) {
  for (State::Wait& each : state_->waits) {
    if (each.promise.IsNull() || each.promise.Id() != wait.Id()) continue;
    // Taken out first, so that the entry already counts as over if a handler calls back in.
    const Promise<> promise = std::move(each.promise);
    promise.Reject(PromiseCancelledError());
    return true;
  }
  return false;
}

}  // namespace base
