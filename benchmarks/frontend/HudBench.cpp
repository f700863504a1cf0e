#include <benchmark/benchmark.h>

#include "client/Quests/ProgressChecker.h"
#include "client/Quests/QuestLog.h"
#include "engine/Drawing/Camera.h"
#include "frontend/effects/DamageText.h"
#include "frontend/hud/AgentFollowHud.h"
#include "frontend/hud/HudState.h"
#include "frontend/social/ChatLog.h"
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

// So many people in sight with a plate each: a frame of the plates alone, while all move.
static void PlatesFollow(benchmark::State& state) {
  Tests::Play play;
  play.Enter();
  UIGlobal::ZoneUIInit();
  const auto& camera = engine::GameObject::Create("Eye").AddComponent<engine::Camera>();
  GameObject& someone = GameObject::Create("Someone");
  someone.Active(false);
  Agent& agent = someone.AddComponent<Agent>(play->Client.Player);
  agent.isVisible = true;
  std::vector<UIElement_AgentFollowHud*> plates;
  for (int64_t i = 0; i < state.range(0); ++i) {
    plates.push_back(&engine::Make<UIElement_AgentFollowHud>(engine::Root::Window()));
    plates.back()->Bind(agent);
    plates.back()->HudActive(true);
  }
  float way = 0;
  for (auto _ : state) {
    someone.LocalPosition = {way += .01f, 0, 5};
    for (auto* plate : plates) plate->Step(camera);
  }
  engine::Scene::Clear();
}
BENCHMARK(PlatesFollow)->Arg(300)->Unit(benchmark::kMicrosecond);

// A quest has changed: so many plates ask whether one of 20 quests is about them.
static void QuestsMarkPlates(benchmark::State& state) {
  Tests::Play play;
  play.Enter();
  ClientLib::QuestLog& quests = *play->Client.Quests;
  while (quests.Attached().size() < 20) quests.Attach(quests.Attached().at(0));
  QuestMarks marks;
  for (auto _ : state) {
    marks.Collect();
    for (int64_t i = 0; i < state.range(0); ++i) benchmark::DoNotOptimize(marks.Of(*play->Client.Player));
  }
}
BENCHMARK(QuestsMarkPlates)->Arg(300)->Unit(benchmark::kMicrosecond);

// A look at all kinds of chat, while nobody says anything.
static void QuietChat(benchmark::State& state) {
  hudState() = {};
  hudState().chatDaemonList.push_back({1, "Ann", "hello", DateTime::Now()});
  hudState().chatSystemList.push_back({"System", "hello", DateTime::Now()});
  for (auto _ : state) ChatLog::Poll();
  hudState() = {};
}
BENCHMARK(QuietChat)->Unit(benchmark::kNanosecond);
