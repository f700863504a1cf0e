// What a fight makes in numbers: skill objects that hit once, and the rewards of kills.
#include <benchmark/benchmark.h>

#include "tests/support/Owner.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/INpcScript.h"
#include "zone/Scripts/UseSkill.h"

using namespace ZoneServerLib;

namespace {

// From creation over one hit to the end, a hundred in the same frames.
void SkillObjects(benchmark::State& state) {
  constexpr int kObjects = 100;
  Tests::Fight fight;
  fight.KeepPackets(false);
  fight.Data.Add(R"(<idspace id="Npc" partial="true"><category name="Monster">
      <class ClassId="700" ClassName="Tough" Extend="Wolf" BaseMaxHP="1000000"/></category></idspace>)");
  FieldObject& target = fight.Add("Npc", "Tough", {1, 1});
  bool areHits = true;
  for (auto _ : state) {
    target.HP(target.MaxHP());
    const double before = target.HP();
    for (int i = 0; i < kObjects; ++i) Scripting::UseSkillExistTarget(&fight.Player, &target, "Hit", "Hit");
    do fight.Frame();
    while (fight.Map->GetFieldObjectsCount([](FieldObject& fo) { return fo.HasTag(EFOTag::FieldSkill); }) != 0);
    areHits &= target.HP() <= before - kObjects;
  }
  if (!areHits) state.SkipWithError("some didn't hit");
  state.SetItemsProcessed(state.iterations() * kObjects);
}
BENCHMARK(SkillObjects)->Unit(benchmark::kMicrosecond);

// A wolf that pays in local play: money, experience, equipment and an item of its list.
struct Hunt : Tests::Owner {
  Scripting::INpcScript& Script = dynamic_cast<Scripting::INpcScript&>(*Wolf.ScriptClass());

  Hunt() {
    Util::RAND::Inst() = Tests::Always(0.3);
    Engine.IsLocal(true);
    KeepPackets(false);
    Data.Add(R"(<idspace id="DropItemCategory">
        <category name="DropCategoryLevel"><class ClassId="1" ClassName="l1" MonLevel="1" DropEquipCategory="low"/></category>
        <category name="low"><class ClassId="2" ClassName="a" CategoryName="swords" Ratio="10000"/></category></idspace>)");
    Data.Add(R"(<idspace id="DropItemGroup"><category name="swords"><class ClassId="1" ClassName="s" ItemName="Sword" Ratio="10000"/>
        </category></idspace>)");
    // Too little for a new level.
    Wolf.Set("RewardExp", 1);
    Wolf.Set("RewardJobExp", 1);
    Wolf.Set("DropEquipItemRate_Local", 10000);
    Wolf.Set("DropItemName_Local", "{Ore}");
    Wolf.Set("DropItemNameRate_Local", "{10000}");
    Rewards.Load({.StartTime = DateTime::UtcNow().Ticks()});
    HitMessage hit;
    hit.IsTargetKill = true;
    Script.OnRecv(&Player, FieldBattleMsg::hit, &hit);
  }
};

// The caps of local play allow five swords: one kill to warm up, and four.
void FourKills(benchmark::State& state) {
  std::string won;
  for (auto _ : state) {
    state.PauseTiming();
    {
      Hunt hunt;
      hunt.Script.OnDead(&hunt.Player);
      state.ResumeTiming();
      for (int i = 0; i < 4; ++i) hunt.Script.OnDead(&hunt.Player);
      state.PauseTiming();
      hunt.Settle();
      won = hunt.Held();
    }
    state.ResumeTiming();
  }
  state.SetLabel(won);
  state.SetItemsProcessed(state.iterations() * 4);
}
BENCHMARK(FourKills)->Unit(benchmark::kMicrosecond)->Iterations(20);

}  // namespace
