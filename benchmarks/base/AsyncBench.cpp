/*
 * Times events, promises, a timer with open waits, and a coroutine, each in a benchmark of its own
 * that shares no state with the others. What stands before the state loop is setup and isn't
 * timed, while whatever is built inside it, such as the promises, counts.
 */
#include <benchmark/benchmark.h>

#include <vector>

#include "base/Event.h"
#include "base/Promise.h"
#include "base/PromiseTimer.h"
#include "base/Routine.h"

namespace {

void EventRaise(benchmark::State& state) {
  Event<int> event;
  int sum = 0;
  std::vector<Subscription> tokens;
  // Locals die in reverse order, so the tokens go before sum, which the callbacks hold by
  // reference, and before the event.
  for (int64_t i = 0; i < state.range(); ++i) tokens.push_back(event.Subscribe([&](int n) { sum += n; }));
  for (auto _ : state) {
    event.Raise(1);
    benchmark::ClobberMemory();
  }
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(EventRaise)->Arg(0)->Arg(1)->Arg(10);

void PromiseSettle(benchmark::State& state) {
  int sum = 0;
  for (auto _ : state) {
    Promise<int> promise;
    promise.Done([&](int n) { sum += n; });
    promise.Resolve(1);
  }
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(PromiseSettle);

// Ten steps, each of which passes a number on.
void PromiseChain(benchmark::State& state) {
  for (auto _ : state) {
    Promise<int> promise, last = promise;
    // Each Then gives a further promise and last moves on to it, while promise stays the head. The
    // 0 resolved at the head arrives as 10 at the tail.
    for (int i = 0; i < 10; ++i) last = last.Then([](int n) { return n + 1; });
    promise.Resolve(0);
    benchmark::DoNotOptimize(last.Value());
  }
}
BENCHMARK(PromiseChain);

void PromiseRejectAndCatch(benchmark::State& state) {
  for (auto _ : state) {
    Promise<int> promise;
    promise.Catch([](const std::exception&) { return 1; });
    promise.Reject(Error("failed"));
  }
}
BENCHMARK(PromiseRejectAndCatch);

void PromiseTimerOpenWaits(benchmark::State& state) {
  PromiseTimer timer;
  // At 0.01 for each update a wait of 1e9 would take 100 billion updates, so the number of open
  // waits stays the same throughout.
  for (int64_t i = 0; i < state.range(); ++i) timer.WaitFor(1e9f);
  for (auto _ : state) timer.Update(0.01);
  state.SetItemsProcessed(state.iterations() * state.range());
}
BENCHMARK(PromiseTimerOpenWaits)->Arg(100);

Routine<int> CountUp() {
  // Without an end condition one routine can serve all iterations.
  for (int i = 0;; ++i) co_yield i;
}
void RoutineStep(benchmark::State& state) {
  auto routine = CountUp();
  for (auto _ : state) benchmark::DoNotOptimize(routine.Next());
}
BENCHMARK(RoutineStep);

}  // namespace
