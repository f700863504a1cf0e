// The field as players have it: client, zone, figures and all that lies over them, among many.
#include <benchmark/benchmark.h>

#include "client/World/FieldObject.h"
#include "engine/Device/Window.h"
#include "frontend/field/FieldObjectGenerator.h"
#include "tests/support/FrameTimes.h"
#include "tests/support/Game.h"
#include "zone/Contracts/ILocalServer.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/ClientManager.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"
#include "zone/Scripting/ScriptUtil.h"

namespace {

struct Crowd final : Tests::Game {
  Crowd(int32_t count, bool isSeen) : Game(isSeen, true) {
    auto& engine = static_cast<ZoneServerLib::GameEngine&>(*client.LocalServer()->GetEngine());
    auto& map = *engine.ClientMng().Clients()[0]->Player()->CurrentMap();
    const Util::Vec2 middle = client.Player->Position();
    for (int32_t i = 0; i < count; ++i)
      ScriptLib::Util::CreateNPC(map, "test_slime", middle + Util::Vec2(i % 20 - 10, i / 20 - 7.5), i * 37, 1);
    const auto areThere = [count] {
      int32_t shown = 0;
      for (const auto& [handle, agent] : FieldObjectGenerator::Agents()) shown += agent && agent->actor && agent->actor->IsVisible();
      return shown > count;
    };
    play->WaitUntil("crowd", areThere, 60);
    play->Run(3);
  }
  void TestBody() override {}
};

// From the scene's first step to its last.
struct Watch final : engine::Component {
  Watch() { StepOrder = -10000; }
  Tests::FrameTimes Scene;
  void Update() override { Scene.Begin(); }
};

// Without a picture. `mean_us` is the scene's share, which the rest of a frame, client and zone, comes on top of.
void FieldFrame(benchmark::State& state) {
  Crowd crowd(static_cast<int32_t>(state.range(0)), false);
  Watch& watch = engine::GameObject::Create("Watch").AddComponent<Watch>();
  crowd.play->Frame();
  crowd.OnFrame = [&] { watch.Scene.End(); };
  for (auto _ : state) crowd.play->Frame();
  crowd.OnFrame = {};
  watch.Scene.Report(state.counters);
}
BENCHMARK(FieldFrame)->Arg(0)->Arg(300)->Unit(benchmark::kMicrosecond)->Iterations(600);

// With its picture, drawn in software at 1280 x 720.
void FieldPicture(benchmark::State& state) {
  Crowd crowd(static_cast<int32_t>(state.range(0)), true);
  crowd.TakePicture({1280, 720});  // shaders and meshes are made for the first one
  crowd.window->Rest(false);
  for (auto _ : state) crowd.play->Frame();
}
BENCHMARK(FieldPicture)->Arg(0)->Arg(300)->MeasureProcessCPUTime()->UseRealTime()->Unit(benchmark::kMillisecond)->Iterations(60);

}  // namespace
