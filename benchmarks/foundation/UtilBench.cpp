#include <benchmark/benchmark.h>

#include "foundation/Util/Collision.h"
#include "foundation/Util/StringParserNew.h"

using namespace Util;

namespace {

const std::vector<Vec2> targets = [] {
  Random random(1);
  std::vector<Vec2> places(10'000);
  for (Vec2& place : places) place = {random.Range(-20, 20), random.Range(-20, 20)};
  return places;
}();

template <class Test>
void CountHits(benchmark::State& state, Test test) {
  for (auto _ : state) {
    int hits = 0;
    for (Vec2 target : targets) hits += test(target);
    benchmark::DoNotOptimize(hits);
  }
  state.SetItemsProcessed(state.iterations() * static_cast<int64_t>(targets.size()));
}

void IsInFan(benchmark::State& state) {
  CountHits(state, [](Vec2 target) { return Collision::IsInFan({1, 1}, {0.6, 0.8}, target, 0.5, 0, 15, 90); });
}
BENCHMARK(IsInFan);

void IsInSquare(benchmark::State& state) {
  double angle = 0.7;
  benchmark::DoNotOptimize(angle);
  CountHits(state, [=](Vec2 target) { return Collision::IsInSquare({1, 1}, target, 0.5, 0, 15, 4, angle); });
}
BENCHMARK(IsInSquare);

void CircleConvexAABBTest(benchmark::State& state) {
  std::vector<Convex> boxes;
  for (Vec2 target : targets) {
    Vec2 corners[4];
    Geometry::RectPoints(corners, target, 3, 2, false);
    boxes.emplace_back(corners);
  }
  size_t box = 0;
  CountHits(state, [&](Vec2) {
    Vec2 depth;
    return Collision::CircleConvexAABBTest(Circle(1, 1, 0.5), boxes[box++ % boxes.size()], depth);
  });
}
BENCHMARK(CircleConvexAABBTest);

template <class Read>
void Parse(benchmark::State& state, Read read, std::string_view text) {
  for (auto _ : state) benchmark::DoNotOptimize(read(text));
}
BENCHMARK_CAPTURE(Parse, ToBool, StringParserNew::ToBool, "True");
BENCHMARK_CAPTURE(Parse, ToIntArray, StringParserNew::ToIntArray, "{100,250,3000,4,57}");
BENCHMARK_CAPTURE(Parse, ToStringArray, StringParserNew::ToStringArray, "{Sword;Shield;IronHelmet;Boots}");
BENCHMARK_CAPTURE(Parse, ToVec2Array, StringParserNew::ToVec2Array, "{(1.5,-2);(30,40.25);(-7,8)}");
BENCHMARK_CAPTURE(
    Parse, ToStringIntDictionary, [](std::string_view text) { return StringParserNew::ToStringIntDictionary(text); },
    "{Sword:3,Shield:1,Gold:2500,Potion}");

}  // namespace
