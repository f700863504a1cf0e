// Icons, of which a bag shows hundreds.
#include <benchmark/benchmark.h>

#include "frontend/items/ItemView.h"
#include "frontend/kit/Tables.h"
#include "tests/support/Tables.h"

namespace {

constexpr int32_t kIcons = 300;

// The destructor's body runs before any member goes, so the scene and its icons are cleared while
// the models and the item table still exist.
struct Bag {
  Tests::Tables items{
      R"(<idspace id="Item"><class ClassId="1" ClassName="Ore" Name="Ore" Icon="icon_ore" TexturePath="ui/icon/"/></idspace>)"};
  engine::GameObject& grid = engine::GameObject::Create("Bag", &engine::Root::Window());
  std::vector<Ref<ViewModel::IconViewModel>> models;
  std::vector<UISlot_ItemView*> icons;

  Bag() {
    for (int32_t i = 0; i < kIcons; ++i) {
      models.push_back(IconOf(FindRow("Item", "Ore"), i));
      icons.push_back(&engine::Make<UISlot_ItemView>(grid));
      icons.back()->Bind(models.back());
    }
  }
  ~Bag() { engine::Scene::Clear(); }
};

// Each gets another model, as when a bag is sorted.
void IconsBound(benchmark::State& state) {
  Bag bag;
  int32_t first = 0;
  for (auto _ : state) {
    ++first;
    // After the constructor icon i holds model i. The shift grows by one each pass: in the first,
    // icon 0 gets model 1 and icon 299 wraps round to model 0. So no icon is ever bound to the
    // model it already has.
    for (int32_t i = 0; i < kIcons; ++i) bag.icons[i]->Bind(bag.models[(first + i) % kIcons]);
  }
}
BENCHMARK(IconsBound)->Unit(benchmark::kMicrosecond);

// While they are seen.
void IconsFilled(benchmark::State& state) {
  Bag bag;
  int32_t count = 0;
  for (auto _ : state) {
    ++count;
    // The count differs from that of the pass before, so a model is not given the same number
    // twice in a row.
    for (const auto& model : bag.models) model->SetIconByIES({.Count = count});
  }
}
BENCHMARK(IconsFilled)->Unit(benchmark::kMicrosecond);

void IconsIdle(benchmark::State& state) {
  Bag bag;
  // What new icons do in their first frame stays out of the measure.
  engine::Scene::RunFrame(0.02f);
  for (auto _ : state) engine::Scene::RunFrame(0.02f);
}
BENCHMARK(IconsIdle)->Unit(benchmark::kMicrosecond);

}  // namespace
