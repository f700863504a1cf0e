/*
 * Times the calculated properties of IES objects: reading one, changing what it depends on,
 * recalculating all, adding and removing a child, and making many objects. Names, formulas and two
 * dependency graphs are built once and shared by all objects. The globals are initialized from top
 * to bottom, and the graphs and rows read the names, so the names must stay above them.
 */
#include <benchmark/benchmark.h>

#include <array>
#include <utility>

#include "base/Format.h"
#include "data/IES/IESObject.h"

using namespace IES;

namespace {

// Shaped like the game's characters: 148 formulas of a player, 71 of an NPC, most of which
// sum three properties over the children.
constexpr int kPlayer = 148, kNpc = 71;

struct Names {
  Sym stat, mul, add, base;
};
const std::array<Names, kPlayer> names = [] {
  std::array<Names, kPlayer> all;
  for (int i = 0; i < kPlayer; ++i) {
    const Str stat = Format("Stat{0}", i);
    // For i = 3 the names are Stat3, MulStat3, AddStat3 and BaseStat3. Having them ready as Syms
    // keeps text out of the formulas.
    all[i] = {Sym(stat), Sym(Format("Mul{0}", stat)), Sym(Format("Add{0}", stat)), Sym(Format("Base{0}", stat))};
  }
  return all;
}();
const Sym level{"Level"};
const Seq<Str> gear{"Ability", "Item", "Skill", "Title"};

// Base, level and the children's sum are added, raised by the children's percentage, and then
// their flat bonus is added. With level 10, a percentage of 5 and nothing else the result is 10 *
// 1.05 = 10.5. The index is a template argument, so each stat has a function of its own that needs
// no further data.
template <size_t I>
double Stat(IESObject& self) {
  const Names& n = names[I];
  const double value = self.GetOrDefault(n.base) + self.Get(level) + self.GetInChildrenSum(n.stat, gear);
  return value * (1 + 0.01 * self.GetInChildrenSum(n.mul, gear)) + self.GetInChildrenSum(n.add, gear);
}
template <size_t... I>
constexpr std::array<IESObject::CPDelegate, sizeof...(I)> AllStats(std::index_sequence<I...>) {
  // Expands to Stat<0>, Stat<1> and so on, so formulas[i] belongs to names[i].
  return {Stat<I>...};
}
constexpr auto formulas = AllStats(std::make_index_sequence<kPlayer>());

// Each stat depends on its base value, the first 26 on the level, and on the children's.
const Ref<IDependencyGraph> inner = [] {
  DependentsByName graph;
  Seq<Sym> ofLevel;
  for (int i = 0; i < kPlayer; ++i) {
    if (i < 26) ofLevel.Add(names[i].stat);
    // Base values have an entry for stats 0 to 49, so a benchmark that sets one has to pick from
    // these, as names[3] does.
    if (i < 50) graph.Add(names[i].base, {names[i].stat});
  }
  graph.Add(level, ofLevel);
  return Ref<ReadOnlyDependencyGraph>::New(graph);
}();
// The graph for changes in children: Stat, Mul and Add of one index all lead to the owner's stat
// of that index, for the first 80.
const Ref<IDependencyGraph> child = [] {
  DependentsByName graph;
  for (int i = 0; i < 80; ++i)
    for (Sym name : {names[i].stat, names[i].mul, names[i].add}) graph.Add(name, {names[i].stat});
  return Ref<ReadOnlyDependencyGraph>::New(graph);
}();

Ref<IESClass> Row(const char* idspace, int columns, int first) {
  const auto row = Ref<IESClass>::New("Row", 1);
  row->CustomTableId = idspace;
  for (int i = 0; i < columns; ++i) row->Set(Format("{0}Column{1}", idspace, i), i);
  // Gives five percentages of 0 to 4 to stats 7 apart. With first = 1 these are stats 1, 8, 15, 22
  // and 29, so children with different starts raise different stats.
  for (int i = 0; i < 5; ++i) row->Set(names[(first + i * 7) % kPlayer].mul, i);
  return row;
}
const Ref<IESClass> playerRow = Row("PC", 40, 0), npcRow = Row("Npc", 80, 0);

// The count can't exceed kPlayer, where names and formulas end. The dependency graphs are left to
// the caller.
Ref<IESObject> Character(const Ref<IESClass>& row, int count) {
  auto object = Ref<IESObject>::New(row);
  for (int i = 0; i < count; ++i) object->AddCP(names[i].stat, formulas[i]);
  object->Set(level, 10);
  return object;
}
Ref<IESObject> Player() {
  auto player = Character(playerRow, kPlayer);
  player->SetDependencyGraph(inner, child);
  // 30 children of each kind. Buff isn't in gear, and no child here is a Title, so 90 of the 120
  // are of a kind that the formulas ask for.
  const char* kinds[] = {"Ability", "Item", "Skill", "Buff"};
  for (int i = 0; i < 120; ++i) player->AddChild(Ref<IESObject>::New(Row(kinds[i % 4], 60, i)));
  return player;
}

void ReadValid(benchmark::State& state) {
  const auto player = Player();
  const Sym stat = names[3].stat;
  // Calculates the stat before the timing, so that the loop reads a value that is already there.
  player->Get(stat);
  for (auto _ : state) benchmark::DoNotOptimize(player->GetOrDefault(stat));
}
BENCHMARK(ReadValid);

void SetAndReadAnew(benchmark::State& state) {
  const auto player = Player();
  double value = 0;
  for (auto _ : state) {
    // The value is new each time, so no Set can pass for an unchanged one.
    player->Set(names[3].base, ++value);
    benchmark::DoNotOptimize(player->Get(names[3].stat));
  }
}
BENCHMARK(SetAndReadAnew);

void SetAndInvalidate(benchmark::State& state) {
  const auto player = Player();
  double value = 0;
  // The level leads to 26 stats. Nothing reads them in between, so this shows the cost of the
  // change without that of a Get.
  for (auto _ : state) player->Set(level, ++value);
}
BENCHMARK(SetAndInvalidate);

void RecalculatePlayer(benchmark::State& state) {
  const auto player = Player();
  const Seq<Sym> all = player->CalculatedProperties();
  for (auto _ : state) player->RecalcCP(all);
}
BENCHMARK(RecalculatePlayer)->Unit(benchmark::kMicrosecond);

void AddAndRemoveChild(benchmark::State& state) {
  const auto player = Player(), sword = Ref<IESObject>::New(Row("Item", 60, 1));
  for (auto _ : state) {
    // Each addition is undone at once, so the player has the same 120 children at the start of
    // each iteration.
    player->AddChild(sword);
    player->RemoveChild(sword);
  }
}
BENCHMARK(AddAndRemoveChild);

void Spawn1000Npcs(benchmark::State& state) {
  for (auto _ : state) {
    Seq<Ref<IESObject>> npcs;
    // All the NPCs share one row and both graphs. The list dies with the iteration, so destroying
    // the objects is timed too.
    for (int i = 0; i < 1000; ++i) npcs.Add(Character(npcRow, kNpc))->SetDependencyGraph(inner, child);
  }
}
BENCHMARK(Spawn1000Npcs)->Unit(benchmark::kMicrosecond);

}  // namespace
