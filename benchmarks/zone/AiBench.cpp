// The minds of many NPCs: frames of a map at 60 Hz, and searches for a place to flee to.
#include <benchmark/benchmark.h>

#include <chrono>

#include "tests/zone/Ai/Mind.h"
#include "zone/Combat/FocSkillInventory.h"

using namespace ZoneServerLib;
using Tests::Mind;

namespace BehaviorLib::BehaviorLibrary {

NPC_TASK(BenchFight) {
  if (npc.ChaseTargetHandle() == 0) npc.ChaseTarget(npc.CurrentMap()->GetFieldPlayer()[npc.Handle() % 5]);
  const NavigationPoint home = GenPos(npc);
  return npc.AICombat()->FightWithChaseTargetAroundPos(ctx.DeltaTime, home.Point.X, home.Point.Z, 100);
}

}  // namespace BehaviorLib::BehaviorLibrary

// 200 wolves around 5 players. The worst frame is a counter.
static void Minds(benchmark::State& state, const char* tree) {
  Mind mind;
  mind.KeepPackets(false);
  for (int i = 1; i < 5; ++i) mind.AddPlayer({i * 3.0, i * 2.0});
  Mind::Register("bench", tree);
  for (int i = 0; i < 200; ++i) {
    FieldObject& wolf = mind.Add("Npc", "Wolf", {i % 20 * 3.0 - 28, i / 20 * 4.0 - 18});
    wolf.SkillInventory()->DefaultActiveSkill(true);
    for (const char* key : {"GenPos3dX", "GenPos3dY", "GenPos3dZ", "GenPosPolyId"}) wolf.Set(key, mind.Wolf.Get(key));
    wolf.BTHost()->SetBehavior("bench");
  }
  mind.Run(1);
  double worst = 0;
  for (auto _ : state) {
    const auto begin = std::chrono::steady_clock::now();
    mind.Frame(1 / 60.0);
    worst = std::max(worst, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
  }
  state.counters["worst_ms"] = worst;
}
BENCHMARK_CAPTURE(Minds, Idle, "<Selector><Task func='IsInMove'/><Task func='IsFieldCharInMove' arg='1'/></Selector>")
    ->Unit(benchmark::kMillisecond)
    ->Iterations(600);
BENCHMARK_CAPTURE(Minds, Chase, "<Task func='BenchFight'/>")->Unit(benchmark::kMillisecond)->Iterations(600);

// With the back to the wall there is nothing to find.
static void FailingFlight(benchmark::State& state) {
  Mind mind;
  Util::RAND::Inst() = Util::Random(3);
  PathFinder::NavigationPoint place;
  mind.Wolf.Position(mind.Player.Position());
  for (auto _ : state) BehaviorLib::BehaviorLibrary::TryGetNavPointAwayFromTarget(mind.Player, mind.Wolf, 5, 8, place);
}
BENCHMARK(FailingFlight);
