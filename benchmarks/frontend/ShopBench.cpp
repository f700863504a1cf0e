// A tab of the shop with 200 goods, whose rows show others whenever a group is chosen.
#include <benchmark/benchmark.h>

#include "frontend/shop/ShopRow.h"
#include "services/WebGameService/Shop.h"
#include "tests/support/Tables.h"

namespace {

struct Shelf final : View {
  Rows<Slot_ShopNormal> grid_Item;
  FIELDS(grid_Item)
};

void GoodsShown(benchmark::State& state) {
  const Tests::Tables tables{
      R"(<idspace id="Item"><class ClassId="1" ClassName="Ore" Name="Ore" Icon="icon_ore" TexturePath="ui/icon/"/></idspace>)"};
  Shelf& shelf = engine::Make<Shelf>(engine::Root::Window());
  // Both groups get slots of their own with the same ids and prices, so a fill always brings other
  // objects though the goods look alike.
  Seq<Ref<ViewModel::ShopSlot>> goods[2]{empty, empty};
  for (auto& group : goods)
    for (int32_t i = 1; i <= 200; ++i)
      group.Add(ViewModel::ShopSlotOf("Ores", {.Idspace = "Item", .ClassId = 1, .ShopId = i, .CostType = "GameMoney", .CostGameMoney = i}));
  size_t chosen = 0;
  // ++chosen % 2 gives 1, 0, 1 and so on, so no pass refills the grid with the sequence it already
  // shows.
  for (auto _ : state) shelf.grid_Item.Fill(goods[++chosen % 2]);
  engine::Scene::Clear();
}
BENCHMARK(GoodsShown)->Unit(benchmark::kMicrosecond);

}  // namespace
