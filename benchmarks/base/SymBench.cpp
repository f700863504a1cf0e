// A property found by its name: as text from outside and as a constant.
#include <benchmark/benchmark.h>

#include "base/OrderedMap.h"
#include "base/Sym.h"

namespace {

// Made once at startup, so PropertyByConstant has no text to look up.
const Sym kName("Property 77");

const OrderedMap<Sym, int>& Properties() {
  static const OrderedMap<Sym, int> properties = [] {
    OrderedMap<Sym, int> made;
    for (int i = 0; i < 100; ++i) made[Sym("Property " + std::to_string(i))] = i;
    return made;
  }();
  return properties;
}

void FindText(benchmark::State& state) {
  // Called so that the hundred Syms exist before timing starts, whichever benchmark runs first.
  Properties();
  std::string_view text = "Property 77";
  for (auto _ : state) {
    // Hides the text from the optimizer, which could otherwise treat it as a known constant.
    benchmark::DoNotOptimize(text);
    benchmark::DoNotOptimize(Sym::Find(text));
  }
}
// Takes two lookups, text to Sym and then Sym to value. FindText times the first alone and
// PropertyByConstant the second.
void PropertyByText(benchmark::State& state) {
  std::string_view text = "Property 77";
  for (auto _ : state) {
    benchmark::DoNotOptimize(text);
    benchmark::DoNotOptimize(Properties().Find(Sym::Find(text)));
  }
}
void PropertyByConstant(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Properties().Find(kName));
}

BENCHMARK(FindText)->Name("Sym/FindText");
BENCHMARK(PropertyByText)->Name("Sym/PropertyByText");
BENCHMARK(PropertyByConstant)->Name("Sym/PropertyByConstant");

}  // namespace
