#include <benchmark/benchmark.h>

#include "frontend/effects/EffectSystem.h"
#include "frontend/sound/EffectSound.h"
#include "tests/support/Tables.h"

using engine::GameObject;

static std::vector<Ref<EffectSystem::EffectInstance>> ShowEffects(int64_t count) {
  AssetBundleManager::ShowLog(AssetBundleManager::LogMode::JustErrors);
  AssetBundleManager::Initialize();
  EffectSystem::Reserve("region");
  while (EffectSystem::IsReserveLoading()) engine::Scene::RunFrame(0);
  std::vector<Ref<EffectSystem::EffectInstance>> effects;
  for (int64_t i = 0; i < count; ++i) effects.push_back(EffectSystem::Create("region", {}));
  return effects;
}

// Among as many as are shown.
static void TakeAndReturnEffect(benchmark::State& state) {
  const auto effects = ShowEffects(state.range(0));
  for (auto _ : state) EffectSystem::Return(EffectSystem::Create("region", {.Position = {1, 0, 1}}), true);
  EffectSystem::Clear();
}
BENCHMARK(TakeAndReturnEffect)->Arg(100);

// A frame of effects that sound now and then.
static void SoundSchedules(benchmark::State& state) {
  const Tests::Tables tables{R"(<idspace id="EffectSound"><category name="fire"><class Time="1" Sound="fire" Volume="1" Loop="3"/>
    <class Time="1000" Sound="fire" Volume="1" Loop="0"/></category></idspace>)"};
  GameObject& root = GameObject::Create("Effects");
  for (int64_t i = 0; i < state.range(0); ++i) GameObject::Create("Fire", &root).AddComponent<ovkEffect::EffectSound>().effectName = "fire";
  engine::Scene::RunFrame(10);
  for (auto _ : state) engine::Scene::RunFrame(0);
  root.Destroy();
}
BENCHMARK(SoundSchedules)->Arg(100);
