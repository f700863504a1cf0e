// From the program's first step to the title.
#include <benchmark/benchmark.h>

#include "tests/support/Start.h"

namespace {

struct Device final : Tests::Start {
  explicit Device(bool isSeen) : Start(isSeen) { Download(); }
  void TestBody() override {}
};

// As often as players start it: what it needs is loaded already. With a picture it also makes and draws all that one sees.
void TitleReached(benchmark::State& state) {
  Device device(state.range(0) != 0);
  double began = 0;
  for (auto _ : state) {
    device.Begin();
    began = engine::Time::realtime();
    device.Until("title", [] { return !!Device::Shown("UIWindow_Login"); });
    if (device.window) device.TakePicture();
  }
  state.counters["waits_s"] = engine::Time::realtime() - began;  // of the game's time, at twenty frames a second
}
BENCHMARK(TitleReached)
    ->ArgName("seen")
    ->Arg(0)
    ->Arg(1)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Iterations(5);

}  // namespace
