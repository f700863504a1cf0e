/*
 * Measures two debugging aids of the client: drawing the navigation mesh, and texts that float
 * over a character. Both benchmarks enter a played session first, build their scene outside the
 * timed loop and clear it at the end. The first swaps its own ground into the client for the
 * duration and puts the old one back.
 */
#include <benchmark/benchmark.h>

#include "engine/Assets/Scenes.h"
#include "foundation/Util/RAND.h"
#include "frontend/field/Agent.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "frontend/tools/DebugOverlays.h"
#include "frontend/tools/Overlays.h"
#include "frontend/windows/UIGlobal.h"
#include "navigation/Meshwalk/GridMesh.h"
#include "navigation/PathFinder/NavInfo.h"
#include "tests/support/Play.h"

// The navigation mesh is laid over a field as large as they get: some 7,000 triangles.
static void ShowNavigationMesh(benchmark::State& state) {
  Tests::Play play;
  play.Enter();
  // The fixed seed gives the same obstacles in every run. Corners lie below 85 and sides below 12,
  // so no obstacle reaches past 97 on a ground that ends at 100.
  Util::Random random(5);
  std::vector<Meshwalk::GroundRect> obstacles;
  for (int i = 0; i < 30; ++i) {
    const double x = random.Range(-95, 85), z = random.Range(-95, 85);
    obstacles.push_back({x, z, x + random.Range(2, 12), z + random.Range(2, 12)});
  }
  const auto mesh = Meshwalk::MakeGroundMesh({-100, -100, 100, 100}, obstacles);
  const auto ground = Ref<PathFinder::NavInfo>::New();
  ground->Initialize(mesh, 1);
  // The old ground is kept here, because the client must have it back before play is torn down.
  const auto before = std::exchange(play->Client.NavInfo, ground);
  for (auto _ : state) {
    GameManager::OnDebugNavMeshOn(true);
    // Only switching on is timed. Switching off and the frame after it run while the clock stands,
    // so that every pass starts without the overlay.
    state.PauseTiming();
    GameManager::OnDebugNavMeshOn(false);
    engine::Scene::RunFrame(0);
    state.ResumeTiming();
  }
  state.counters["triangles"] = static_cast<double>(mesh->Faces().size());
  play->Client.NavInfo = before;
  engine::Scene::Clear();
}
BENCHMARK(ShowNavigationMesh)->Unit(benchmark::kMillisecond);

// A frame with so many texts over the hero.
static void TextsFollowAgents(benchmark::State& state) {
  Tests::Play play;
  play.Enter();
  UIGlobal::ZoneUIInit();
  engine::Scenes::Load("Field");
  const int32_t hero = play->Client.PlayerHandle;
  FieldObjectGenerator::FieldObjectInfoAdd(hero);
  for (int frames = 0; frames < 100; ++frames) engine::Scene::RunFrame(.016f);
  const auto agent = FieldObjectGenerator::GetAgent(hero);
  // Without an agent there is nothing for the texts to follow, and the line below would
  // dereference null.
  if (!agent) return state.SkipWithError("The hero has no agent.");
  agent->isVisible = true;
  // With 0 the loop adds nothing, which gives the cost of the bare frame to compare with 200
  // texts.
  for (int64_t i = 0; i < state.range(0); ++i) Overlays::Stat(hero);
  for (auto _ : state) engine::Scene::RunFrame(.016f);
  FieldObjectGenerator::DestroyAllFieldObject();
  engine::Scene::Clear();
  engine::Scene::RunFrame(0);  // or the old screen would still hear of the next hero
}
BENCHMARK(TextsFollowAgents)->Arg(0)->Arg(200)->Unit(benchmark::kMicrosecond);
