#include <benchmark/benchmark.h>

#include "engine/Sound/Output.h"

namespace engine {
namespace {

// 10 ms of so many sounds at once.
void Mix(benchmark::State& state) {
  sound::Output output(sound::Sounds::OfGame());
  std::vector<sound::Heard> all;
  for (int32_t i = 1; i <= state.range(0); ++i) all.push_back({i, "stream", sound::Role::Effect, true, 0.1f, 0.1f, 0, 0});
  output.Play(all);
  output.Wait();
  std::vector<float> samples(sound::kRate / 100 * 2);
  for (auto _ : state) output.Mix(samples);
}
BENCHMARK(Mix)->Arg(1)->Arg(32)->Unit(benchmark::kMicrosecond);

void MixTune(benchmark::State& state) {
  sound::Output output(sound::Sounds::OfGame());
  output.Play({{1, "meadow", sound::Role::Music, true, 1, 1, 0, 0}});
  std::vector<float> samples(sound::kRate / 100 * 2);
  for (auto _ : state) output.Mix(samples);
}
BENCHMARK(MixTune)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
