#include <benchmark/benchmark.h>

#include "frontend/actors/Actor.h"
#include "frontend/actors/ActorResourceManager.h"
#include "frontend/actors/ReusableActorQueue.h"
#include "tests/support/Tables.h"

static constexpr std::string_view kPresets = R"(<idspace id="ActorPresetList">
  <class ClassId="1" ClassName="Guard" Root="actor/root/npc|warrior_m" Part2="actor/part/npc|warrior_m" Animator="actor/controller|A"
         Hair="actor/part/pc/hair|hair_short" Face="actor/attachment/pc/face/face|face_m" Attach0="actor/attachment/weapon|sword" Attach0Parent="HoldR"/>
</idspace>)";

static void PrepareActors() {
  AssetBundleManager::ShowLog(AssetBundleManager::LogMode::JustErrors);
  AssetBundleManager::Initialize();
  engine::Scene::RunFrame(0);
}
static std::vector<Actor*> TakeActors(int64_t count) {
  std::vector<Actor*> actors;
  for (int64_t i = 0; i < count; ++i) {
    actors.push_back(&ReusableActorQueue::GetActor());
    actors.back()->BuildActorViaPresetName("Guard");
  }
  return actors;
}

// All that they wear was worn before.
static void BuildActors(benchmark::State& state) {
  const Tests::Tables tables{kPresets};
  PrepareActors();
  const auto build = [&state] {
    const auto actors = TakeActors(state.range(0));
    for (int frames = 0; frames < 20 && actors.back()->IsInLoadingOperation(); ++frames) engine::Scene::RunFrame(0);
    for (Actor* actor : actors) ReusableActorQueue::ReturnActor(actor);
  };
  build();
  for (auto _ : state) build();
}
BENCHMARK(BuildActors)->Arg(50)->Unit(benchmark::kMicrosecond);

static void StepActors(benchmark::State& state) {
  const Tests::Tables tables{kPresets};
  PrepareActors();
  const auto actors = TakeActors(state.range(0));
  for (int frames = 0; frames < 20; ++frames) engine::Scene::RunFrame(0);
  for (Actor* actor : actors) actor->PlayAnimation("run");
  for (auto _ : state) {
    for (Actor* actor : actors) actor->Update_Animation(.016f);
    engine::Scene::RunFrame(.016f);
  }
  for (Actor* actor : actors) ReusableActorQueue::ReturnActor(actor);
}
BENCHMARK(StepActors)->Arg(200)->Unit(benchmark::kMicrosecond);
