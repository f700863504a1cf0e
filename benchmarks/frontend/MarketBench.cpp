// The market: a letter typed while it looks for an item's name, and a page of what is offered, with its icons.
#include <benchmark/benchmark.h>

#include "base/Format.h"
#include "frontend/items/ItemView.h"
#include "frontend/kit/SharedPopups.h"
#include "frontend/market/Market.h"
#include "tests/support/Tables.h"

namespace {

// The table holds 20,000 items, named from "Sword of the 1 winds" to "Sword of the 20000 winds".
struct Goods {
  static std::string Rows(int32_t count) {
    std::string rows = "<idspace id='Item'>";
    for (int32_t i = 1; i <= count; ++i)
      rows +=
          Format("<class ClassId='{0}' ClassName='Item{0}' Name='Sword of the {0} winds' Icon='icon_sword' TexturePath='ui/icon/'/>", i);
    return rows + "</idspace>";
  }
  Tests::Tables tables{Rows(20000).c_str()};
};

// The worst case: nothing has that name.
void LetterTyped(benchmark::State& state) {
  const Goods goods;
  ViewModel::MarketNames names;
  // A first search outside the loop keeps what only the first one has to prepare out of the
  // measure. The timed name shares "of" with every item, but "Axe" with none.
  names.Find("Sw");
  for (auto _ : state) benchmark::DoNotOptimize(names.Find("Axe of"));
}
BENCHMARK(LetterTyped)->Unit(benchmark::kMicrosecond);

void PageTaken(benchmark::State& state) {
  const Goods goods;
  Seq<Market::Interfaces::MarketItemModel> page{empty};
  for (uint32_t i = 1; i <= 20; ++i) {
    auto& offer = page.Add({});
    // Ids 1 to 20 all have a row in the table, so each offer is a different item.
    offer.marketId = offer.itemClassId = i;
    offer.amount = 3;
    offer.sellPrice = 100;
  }
  engine::GameObject& grid = engine::GameObject::Create("Market", &engine::Root::Window());
  std::vector<UISlot_ItemView*> icons;
  // The icons are made once. A pass converts the page and binds them anew, and relies on getting
  // no more offers back than the 20 put in.
  for (size_t i = 0; i < page.size(); ++i) icons.push_back(&engine::Make<UISlot_ItemView>(grid));
  for (auto _ : state) {
    size_t i = 0;
    for (const auto& offer : ViewModel::Convert(page)) icons[i++]->Bind(IconOf(offer->Item));
  }
  engine::Scene::Clear();
}
BENCHMARK(PageTaken)->Unit(benchmark::kMicrosecond);

}  // namespace
