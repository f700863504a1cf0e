// Promises that are settled by time or by a condition. The timer's owner calls Update
// once a frame; all waits are looked at there and nowhere else, in the order in
// which they were made. A wait made during an Update is first looked at in the
// next one. Waits still open when the timer dies are dropped unsettled.
#pragma once

#include "base/Func.h"
#include "base/Promise.h"

namespace base {

// How long a wait has lasted: the sum of the updates' times, and their number.
struct TimeData {
  float ElapsedTime = 0;  // seconds
  int32_t ElapsedUpdates = 0;
};

class PromiseTimer {
 public:
  using Predicate = Func<bool(const TimeData&)>;

  PromiseTimer();
  PromiseTimer(const PromiseTimer&) = delete;
  PromiseTimer& operator=(const PromiseTimer&) = delete;
  ~PromiseTimer();

  Promise<> WaitFor(float seconds);
  // A predicate that throws ends its wait and rejects the promise.
  Promise<> WaitUntil(Predicate predicate);
  Promise<> WaitWhile(Predicate predicate);

  void Update(double deltaTime);

  // Ends a wait: its promise is rejected with PromiseCancelledError. False when
  // this isn't an open wait of the timer.
  bool Cancel(const Promise<>& wait);

 private:
  struct State;
  Ref<State> state_;
};

}  // namespace base

using namespace base;
