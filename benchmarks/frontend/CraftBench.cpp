// The craft screen with a thousand recipes.
#include <benchmark/benchmark.h>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "frontend/crafting/Craft.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Play.h"

namespace {

struct ManyRecipes {
  Tests::Play play;

  ManyRecipes() {
    std::string rows;
    for (int32_t i = 1001; i <= 2000; ++i)
      rows += Format(
          R"(<class ClassId="{0}" ClassName="Potion{0}" CostGameMoney="5" Material1="Ore" Material1Count="2" CraftResult="Potion"/>)", i);
    using enum IES::IESParseOptions::ResolveAction;
    IES::IESTableManager::ParseFromString(Format(R"(<idspace id="Craft"><category name="Brewing">{0}</category></idspace>)", rows),
                                          {Merge, Merge, Replace});
    play.Enter();
  }
  ~ManyRecipes() {
    UIGlobal::CloseAllUI();
    engine::Scene::Clear();
  }
};

void RecipesFiltered(benchmark::State& state) {
  const ManyRecipes recipes;
  const auto model = Ref<ViewModel::CraftViewModel>::New();
  model->Init();
  model->CurrentCategory("Consume");
  for (auto _ : state) model->UpdateCraftList();
  state.counters["recipes"] = static_cast<double>(model->CraftList().size());
}
BENCHMARK(RecipesFiltered)->Unit(benchmark::kMicrosecond);

// A frame of the open screen in which nothing changes, and one without it.
void CraftIdle(benchmark::State& state) {
  const ManyRecipes recipes;
  if (state.range(0)) Open("Craft");
  for (int frames = 0; frames < 100; ++frames) engine::Scene::RunFrame(.016f);
  for (auto _ : state) engine::Scene::RunFrame(.016f);
}
BENCHMARK(CraftIdle)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
