#include <benchmark/benchmark.h>

#include "zone/Contracts/IPersistencyProvider.h"
#include "zone/Engine/GameEngine.h"

using namespace ZoneServerLib;

namespace {
struct Persistency : IServerModule, IPersistencyProvider {};
}  // namespace

// A frame with this many waits that don't end in it.
static void EngineFrame(benchmark::State& state) {
  GameEngine engine(0, {std::make_shared<Persistency>()});
  for (int64_t i = 0; i < state.range(0); ++i) {
    if (i % 2)
      engine.PromiseTimer.WaitFor(1e9f).Done();
    else
      engine.PromiseTimer.WaitUntil([](const TimeData&) { return false; }).Done();
  }
  for (auto _ : state) engine.UpdateFrame(1 / 60.0);
}
BENCHMARK(EngineFrame)->Arg(0)->Arg(1000);
