/*
 * Compares OrderedMap with std::unordered_map for integer and text keys, at 16 and at 10,000
 * entries. Lookup, filling and iteration are templates over the map type, and each takes its keys
 * from the same generator, so the rivals get equal keys in equal order. One macro registers a
 * template for all four map types.
 */
#include <benchmark/benchmark.h>

#include <string>
#include <unordered_map>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Str.h"

namespace {

template <class K>
std::vector<K> Keys(int64_t count) {
  std::vector<K> keys;
  uint32_t random = 1;
  for (int64_t i = 0; i < count; ++i) {
    // Unsigned overflow wraps, which makes this a generator modulo 2^32 with a fixed start. The
    // shift drops the low bits, the least random ones, and leaves 28, so an int key can't be
    // negative. The first key is 63473046.
    random = random * 1664525 + 1013904223;
    if constexpr (std::is_integral_v<K>) {
      keys.push_back(static_cast<K>(random >> 4));
    } else {
      keys.push_back(K("Property_" + std::to_string(random >> 4)));
    }
  }
  return keys;
}

template <class Map>
void Find(benchmark::State& state) {
  auto keys = Keys<typename Map::key_type>(state.range());
  Map map;
  for (auto& key : keys) map[key] = 1;
  size_t at = 0;
  for (auto _ : state) {
    benchmark::DoNotOptimize(map.find(keys[at])->second);
    // Starts again at the first key without a division in the timed loop. The count must be at
    // least 1.
    if (++at == keys.size()) at = 0;
  }
}

template <class Map>
void Fill(benchmark::State& state) {
  auto keys = Keys<typename Map::key_type>(state.range());
  for (auto _ : state) {
    // Made anew in each pass, so growth and destruction are timed too.
    Map map;
    for (auto& key : keys) map[key] = 1;
    benchmark::DoNotOptimize(map.size());
  }
  state.SetItemsProcessed(state.iterations() * state.range());
}

template <class Map>
void Walk(benchmark::State& state) {
  Map map;
  for (auto& key : Keys<typename Map::key_type>(state.range())) map[key] = 1;
  for (auto _ : state) {
    int sum = 0;
    for (auto& [key, value] : map) sum += value;
    benchmark::DoNotOptimize(sum);
  }
  state.SetItemsProcessed(state.iterations() * state.range());
}

using Numbers = OrderedMap<int, int>;
using StdNumbers = std::unordered_map<int, int>;
using Texts = OrderedMap<Str, int>;
using StdTexts = std::unordered_map<std::string, int>;

#define EACH(Run)                                  \
  BENCHMARK(Run<Numbers>)->Arg(16)->Arg(10000);    \
  BENCHMARK(Run<StdNumbers>)->Arg(16)->Arg(10000); \
  BENCHMARK(Run<Texts>)->Arg(16)->Arg(10000);      \
  BENCHMARK(Run<StdTexts>)->Arg(16)->Arg(10000)
EACH(Find);
EACH(Fill);
EACH(Walk);

}  // namespace
