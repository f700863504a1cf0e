// An hour of the game, in which 500 monsters, 20 players and their fellows fight all the time.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "tests/support/Battle.h"
#include "tests/support/FrameTimes.h"
#include "tests/support/LogLines.h"

static void AnHourOfBattle(benchmark::State& state) {
  constexpr int64_t kTenMinutes = static_cast<int64_t>(600 / Tests::Battle::kFrame);
  LogLines log;
  Tests::Battle battle(1);
  Tests::FrameTimes times;
  size_t memory = 0;
  int64_t frame = 0;
  for (auto _ : state) {
    times.Begin();
    battle.Frame();
    times.End();
    // Taken once, so that what the battle allocates in its first ten minutes does not count as
    // growth.
    if (++frame == kTenMinutes) memory = mallinfo2().uordblks;
  }
  times.Report(state.counters);
  state.counters["MB_more_since_minute_10"] = (static_cast<double>(mallinfo2().uordblks) - static_cast<double>(memory)) / 1e6;
  const std::string lines = log.Take();
  // One reported line that starts with E or W fails the run, however good its times are.
  if (lines.find("\nE ") != lines.npos || lines.find("\nW ") != lines.npos) state.SkipWithError("something was reported");
}
// The count is fixed because the memory sample needs the run to get past minute ten.
BENCHMARK(AnHourOfBattle)->Unit(benchmark::kMicrosecond)->Iterations(static_cast<int64_t>(3600 / Tests::Battle::kFrame));
