/*
 * Times the lookup of how two factions stand to each other, once with Sym names and once with Str.
 */
#include <benchmark/benchmark.h>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "rules/GameCommon/Enums.h"
#include "rules/GameCommon/FactionTable.h"

namespace {

// 20 factions that ask each other in turn, by name or by text.
template <class Name>
void GetRelation(benchmark::State& state) {
  std::string xml = "<idspace id='Faction'>";
  std::vector<Name> names;
  for (int i = 0; i < 20; ++i) {
    // Faction3, for example, names Faction1 and Faction16 as its enemies.
    xml += Format("<class ClassId='{0}' ClassName='Faction{0}' EnemyFactions='{{Faction{1};Faction{2}}}'/>", i, i / 2, 19 - i);
    names.emplace_back(Name(Format("Faction{0}", i)));
  }
  IES::IESTableManager::ParseFromString(xml + "</idspace>");
  GameCommon::FactionTable::Reload();
  size_t i = 0;
  for (auto _ : state) {
    // Each asks the one seven further on, wrapping at 20: Faction15 asks about Faction2.
    benchmark::DoNotOptimize(GameCommon::FactionTable::GetRelation(names[i % 20], names[(i + 7) % 20]));
    ++i;
  }
}
BENCHMARK(GetRelation<Sym>);
BENCHMARK(GetRelation<Str>);

}  // namespace
