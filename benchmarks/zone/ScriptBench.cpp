// Scripts of buffs: the events of a hit on someone with many of them, and monsters that search
// their surroundings.
#include <benchmark/benchmark.h>
#include <time.h>

#include <algorithm>

#include "base/Format.h"
#include "tests/support/Fight.h"
#include "zone/Combat/BuffHelper.h"
#include "zone/Contracts/Messages/HitMessage.h"

using namespace ZoneServerLib;
using Tests::Fight;

namespace {

void Add(Fight& fight, FieldObject& fo, std::string_view name, std::string_view script, std::string_view columns = "") {
  static int32_t id = 5000;
  if (!IES::IESTableManager::GetClass("Buff", name))
    fight.Data.Add(Format("<idspace id='Buff' partial='true'><class ClassId='{0}' ClassName='{1}' Script='{2}' {3}/></idspace>", ++id, name,
                          script, columns));
  Scripting::BuffHelper::AddWithApply(&fo, name, {.applyType = "Force"});
}

// Sixty buffs, of which four answer each event.
void FourteenEvents(benchmark::State& state) {
  Fight fight;
  for (int i = 0; i < 4; ++i) {
    Add(fight, fight.Player, Format("Attack{0}", i), "Assassin_Cruelty_Buff");
    Add(fight, fight.Player, Format("Defence{0}", i), "WeaknessExposure");
  }
  for (int i = 0; i < 52; ++i) Add(fight, fight.Player, Format("Stat{0}", i), "AddStrength");
  HitMessage hit;
  for (auto _ : state)
    for (int i = 0; i < 7; ++i) {
      fight.Player.ApplyBuffs(&fight.Wolf, "Attack", &hit);
      fight.Player.ApplyBuffs(&fight.Wolf, "TakeDamage", &hit);
    }
}
BENCHMARK(FourteenEvents);

// Of this thread, so that other programs don't count.
double CpuMilliseconds() {
  timespec now;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) * 1e-6;
}

// 200 monsters with an aura and a debuff to spread, among 200 others; a second's frames, and the longest of them.
void Auras(benchmark::State& state) {
  Fight fight;
  fight.KeepPackets(false);
  for (int i = 0; i < 400; ++i) {
    FieldObject& wolf = fight.Add("Npc", "Wolf", {(i % 20) * 4.0 - 40, (i / 20) * 4.0 - 40});
    if (i % 2) continue;
    Add(fight, wolf, "Aura", "Monster_Range_Accuracy", "Range='5' StatusName='{Accuracy:20}' Update='true' UpdateInterval='1'");
    Add(fight, wolf, "Spread", "Meta_DiffuseDebuff_Player",
        "DiffuseDebuffName='None' DebuffRatePerLevel='10' Update='true' UpdateInterval='1'");
  }
  fight.Run(2, 1.0 / 60);
  double worst = 0;
  for (auto _ : state) {
    for (int i = 0; i < 60; ++i) {
      const double begin = CpuMilliseconds();
      fight.Frame(1.0 / 60);
      worst = std::max(worst, CpuMilliseconds() - begin);
    }
  }
  state.counters["worst_ms"] = worst;
}
BENCHMARK(Auras)->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
