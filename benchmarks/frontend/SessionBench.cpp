// The whole client with its zone, as one player runs it.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

#include "tests/support/Play.h"

// Of this thread, whatever else the machine is doing.
static double ProcessorTime() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

// A frame among so many monsters that walk about; "worst" is the slowest one.
static void SessionFrame(benchmark::State& state) {
  Tests::Play play;
  Tests::Play::Populate(static_cast<int32_t>(state.range(0)), false);
  play.Enter();
  play->Run(static_cast<double>(state.range(0)) / 2 + 10);  // two come each second
  double worst = 0;
  for (auto _ : state) {
    const double start = ProcessorTime();
    play->Frame();
    worst = std::max(worst, ProcessorTime() - start);
  }
  state.counters["worst_us"] = worst * 1e6;
  state.counters["in_sight"] = static_cast<double>(play->Client.GetFieldObjectList().size());
}
BENCHMARK(SessionFrame)->Arg(10)->Arg(200)->Arg(1000)->Unit(benchmark::kMicrosecond)->Iterations(3600);
