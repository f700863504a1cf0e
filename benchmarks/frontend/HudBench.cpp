#include <benchmark/benchmark.h>

#include "engine/Scene.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Play.h"

// All that lies over the field, while nothing happens there.
static void FieldScreensIdle(benchmark::State& state) {
  Tests::Play play;
  play.Enter();
  UIGlobal::ZoneUIInit();
  for (int frames = 0; frames < 100; ++frames) engine::Scene::RunFrame(.016f);
  for (auto _ : state) engine::Scene::RunFrame(.016f);
  engine::Scene::Clear();
}
BENCHMARK(FieldScreensIdle)->Unit(benchmark::kMicrosecond);
