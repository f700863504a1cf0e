#include <benchmark/benchmark.h>

#include "engine/Drawing/Camera.h"
#include "frontend/effects/DamageText.h"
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

// So many numbers rise at once; what they cost beyond the idle screens.
static void NumbersRise(benchmark::State& state) {
  Tests::Play play;
  play.Enter();
  UIGlobal::ZoneUIInit();
  engine::GameObject::Create("Eye").AddComponent<engine::Camera>().IsMain = true;
  for (int frames = 0; frames < 100; ++frames) engine::Scene::RunFrame(.016f);
  for (auto _ : state) {
    for (int64_t i = 0; i < state.range(0) && ShowNumber({.Value = -20, .Place = {1, 0, 2}}); ++i) continue;
    engine::Scene::RunFrame(.001f);
  }
  engine::Scene::Clear();
}
BENCHMARK(NumbersRise)->Arg(0)->Arg(50)->Unit(benchmark::kMicrosecond);
