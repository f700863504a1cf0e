// The whole client with its zone, as one player runs it.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "foundation/Logger/Log.h"
#include "tests/support/Play.h"

// A frame among so many monsters that walk about; "worst" is the slowest one.
static void SessionFrame(benchmark::State& state) {
  using std::chrono::steady_clock;
  Tests::Play play;
  Tests::Play::Populate(static_cast<int32_t>(state.range(0)), false);
  play.Enter();
  play->Run(30);  // until all are there
  std::chrono::duration<double, std::milli> worst{};
  for (auto _ : state) {
    const auto start = steady_clock::now();
    play->Frame();
    worst = std::max<decltype(worst)>(worst, steady_clock::now() - start);
  }
  state.counters["worst_ms"] = worst.count();
  state.counters["objects"] = static_cast<double>(play->Client.GetFieldObjectList().size());
}
BENCHMARK(SessionFrame)->Arg(10)->Arg(200)->Arg(1000)->Unit(benchmark::kMicrosecond)->Iterations(3600);
