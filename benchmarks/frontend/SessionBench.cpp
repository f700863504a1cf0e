// The whole client with its zone, as one player runs it.
#include <benchmark/benchmark.h>

#include "frontend/terminal/Evening.h"
#include "tests/support/FrameTimes.h"
#include "tests/support/Play.h"

// A frame among so many monsters that walk about.
static void SessionFrame(benchmark::State& state) {
  Tests::Play play;
  Tests::Play::Populate(static_cast<int32_t>(state.range(0)), false);
  play.Enter();
  play->Run(static_cast<double>(state.range(0)) / 2 + 10);  // two come each second
  Tests::FrameTimes times;
  for (auto _ : state) {
    times.Begin();
    play->Frame();
    times.End();
  }
  times.Report(state.counters);
  state.counters["in_sight"] = static_cast<double>(play->Client.GetFieldObjectList().size());
}
BENCHMARK(SessionFrame)->Arg(10)->Arg(200)->Arg(1000)->Unit(benchmark::kMicrosecond)->Iterations(3600);

// All frames of an evening of play, from the login on.
static void AnEvening(benchmark::State& state) {
  Tests::FrameTimes times;
  Tests::Play play([&](bool isOver) { isOver ? times.End() : times.Begin(); });
  for (auto _ : state) {
    play.Enter();
    for (const auto& step : Terminal::Evening()) step.Play(*play);
  }
  times.Report(state.counters);
}
BENCHMARK(AnEvening)->Unit(benchmark::kMillisecond)->Iterations(1);
