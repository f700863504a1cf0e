#include <benchmark/benchmark.h>

#include "engine/Device/Window.h"
#include "engine/Drawing/Camera.h"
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

// In a window of 1280 x 720, all in sight.
static void DrawActors(benchmark::State& state) {
  const Tests::Tables tables{kPresets};
  engine::Window window("Bench");
  PrepareActors();
  engine::Camera& eye = engine::GameObject::Create("Eye").AddComponent<engine::Camera>();
  eye.IsMain = true, eye.Degrees = 30;
  eye.Object().Position({0, 20, -30}), eye.Object().Rotation(engine::Quaternion::Euler(34, 0, 0));
  const auto actors = TakeActors(state.range(0));
  for (size_t i = 0; i < actors.size(); ++i)
    actors[i]->Object().LocalPosition = {static_cast<float>(i % 20) - 10, 0, static_cast<float>(i / 20) - 7};
  for (int frames = 0; frames < 20; ++frames) engine::Scene::RunFrame(0);
  for (Actor* actor : actors) actor->PlayAnimation("run");
  for (auto _ : state) {
    for (Actor* actor : actors) actor->Update_Animation(.016f);
    engine::Scene::RunFrame(.016f);
  }
  for (Actor* actor : actors) ReusableActorQueue::ReturnActor(actor);
  eye.Object().Destroy();
}
BENCHMARK(DrawActors)->Arg(0)->Arg(300)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);
