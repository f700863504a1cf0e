#include <benchmark/benchmark.h>

#include "base/Format.h"
#include "engine/Scene.h"
#include "frontend/assets/AssetBundleManager.h"

// So many things asked for in one frame, each of a bundle of its own, and given back.
static void AskForAssets(benchmark::State& state) {
  AssetBundleManager::ShowLog(AssetBundleManager::LogMode::JustErrors);
  AssetBundleManager::Initialize();
  engine::Scene::RunFrame(0);
  std::vector<Str> bundles;
  for (int64_t i = 0; i < state.range(0); ++i) bundles.push_back(Format("ui/icon/goods/item{0}", i));
  for (auto _ : state) {
    for (const Str& bundle : bundles) AssetBundleManager::LoadAssetAsync(bundle, "item", AssetKind::Picture);
    engine::Scene::RunFrame(0);
    for (const Str& bundle : bundles) AssetBundleManager::UnloadAssetBundle(bundle);
  }
  AssetBundleManager::Clear();
}
BENCHMARK(AskForAssets)->Arg(300)->Unit(benchmark::kMicrosecond);
