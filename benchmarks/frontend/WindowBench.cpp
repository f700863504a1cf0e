// Windows and what they tell each other.
#include <benchmark/benchmark.h>

#include "frontend/windows/UIGlobal.h"

namespace {

struct BenchEvent {
  int32_t Number = 0;
};
struct BenchListener final : UIElement, Hears<BenchEvent> {
  void On(const BenchEvent& event) override { heard += event.Number; }
  int32_t heard = 0;
};
struct BenchScreen final : UIElement {};
HOST_WINDOW(BenchWindow, Normal);
SCREEN(BenchScreen, "BenchScreen", "BenchWindow");

// To 60 screens, of which every third minds it.
void UiEvent(benchmark::State& state) {
  const auto window = UIGlobal::OpenWindow("BenchWindow");
  for (int32_t i = 0; i < 60; ++i) {
    GameObject& object = GameObject::Create(Format("{0}", i), &window->Object());
    // The numbers 0, 3, 6 up to 57 get a listener, 20 of the 60. The casts to void give both
    // branches one type, as the two calls return different ones.
    i % 3 == 0 ? static_cast<void>(object.AddComponent<BenchListener>()) : static_cast<void>(object.AddComponent<BenchScreen>());
  }
  for (auto _ : state) Broadcast(BenchEvent{1});
  engine::Scene::Clear();
}
BENCHMARK(UiEvent);

void ScreenReopened(benchmark::State& state) {
  // Opening and closing are both timed, and the closing makes the next pass open the window anew
  // instead of finding it there.
  for (auto _ : state) {
    Open("BenchScreen");
    UIGlobal::CloseWindow("BenchWindow");
  }
  engine::Scene::Clear();
}
BENCHMARK(ScreenReopened);

}  // namespace
