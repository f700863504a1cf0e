#include <benchmark/benchmark.h>

#include "tests/support/Stage.h"
#include "zone/Console/CommandHandler.h"

// What the operator's console costs in a frame in which nobody uses it.
static void ConsoleWithoutALine(benchmark::State& state) {
  const Tests::Stage stage;
  auto& console = stage.Engine.CommandHandler();
  for (auto _ : state) console.ProcessInput();
}
BENCHMARK(ConsoleWithoutALine);
