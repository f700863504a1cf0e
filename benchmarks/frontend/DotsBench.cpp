// Dots: whole trees, and a frame in which nothing happens.
#include <benchmark/benchmark.h>

#include "base/Format.h"
#include "frontend/dots/Tree.h"

namespace {

struct Shown final : Dots::NodeActivityHandler {
  bool OnActivityChanged(const Dots::Node&) override { return true; }
};

// 3,000 nodes on three levels, 100 of which are shown.
void Fill(Dots::Tree& tree) {
  for (int32_t i = 0; i < 100; ++i) {
    Dots::Node& tab = tree.Add(*tree.Root, Format("{0}", i), i);
    tree.Bind(&tab, Ref<Shown>::New());
    for (int32_t row = 0; row < 29; ++row) tree.Add(tab, "row", row);
  }
}

}  // namespace

static void DotsCalculatedAnew(benchmark::State& state) {
  Dots::Tree tree;
  Fill(tree);
  for (auto _ : state) {
    tree.Invalidate();
    tree.Update();
  }
}
BENCHMARK(DotsCalculatedAnew);

static void DotsAtRest(benchmark::State& state) {
  Dots::Tree tree;
  Fill(tree);
  tree.Update();
  for (auto _ : state) tree.Update();
}
BENCHMARK(DotsAtRest);
