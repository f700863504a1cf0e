// The bag with 300 items, into which loot falls while it is open.
#include <benchmark/benchmark.h>

#include "client/Account/ItemInventory.h"
#include "client/Session/Client.h"
#include "frontend/items/InventorySort.h"
#include "frontend/items/ItemPlaces.h"
#include "frontend/items/SidePanels.h"
#include "frontend/windows/UIGlobal.h"
#include "tests/support/Tables.h"

namespace {

using ViewModel::InventoryElement;

// Items are made from the ClassIds in these tables, so the tables have to be loaded before the
// constructor's body runs. As a member they also outlast the destructor's body, in which screens,
// scene and items go.
struct FullBag {
  Tests::Tables tables{
      R"(<idspace id="Item">
           <class ClassId="1" ClassName="Sword" Name="Sword" Group="Weapon" ItemType="Equip" EquipSlot="[0]" Grade="2" Icon="s" TexturePath="ui/"/>
           <class ClassId="2" ClassName="Ore" Name="Ore" Group="Material" MaxStackPerSlot="99" Grade="1" Icon="o" TexturePath="ui/"/></idspace>)",
      R"(<idspace id="InventorySortFilter"><class ClassId="1" ClassName="Grade"/></idspace>)"};
  ClientLib::Client& client = ClientLib::Globals::Client();

  FullBag() {
    // Odd numbers give ClassId 2, the ore, and even ones ClassId 1, the sword: 150 of each, with
    // the ids 1 to 300.
    for (int32_t i = 1; i <= 300; ++i) client.ItemInventory->Add(ClientLib::ItemFactory::CreateInstance(1 + i % 2, i));
  }
  ~FullBag() {
    UIGlobal::CloseAllUI();
    engine::Scene::Clear();
    // The client is a global one that this struct only refers to. Items left in it would still be
    // there for the next benchmark.
    client.ItemInventory->Clear();
  }
};

// Made anew and sorted.
void InventoryRebuilt(benchmark::State& state) {
  const FullBag items;
  const auto bag = Ref<ViewModel::InventoryViewModel>::New();
  bag->SortVm->CreateInventorySortFilter();
  bag->RefreshLeftElement(InventoryElement::CharacterEquipInfo);
  for (auto _ : state) {
    // Both calls are timed together, as a refill followed by the update that goes with it.
    bag->RefreshInventory();
    bag->Update();
  }
}
BENCHMARK(InventoryRebuilt)->Unit(benchmark::kMicrosecond);

// From the key to the first frame that shows it.
void InventoryOpened(benchmark::State& state) {
  const FullBag items;
  for (auto _ : state) {
    Open("Inventory");
    engine::Scene::RunFrame(0.02f);
    // Closing the screens, and the frame after that, are not timed. They bring each pass back to a
    // closed bag, so that Open has the whole work to do again.
    state.PauseTiming();
    UIGlobal::CloseAllUI();
    engine::Scene::RunFrame(0.02f);
    state.ResumeTiming();
  }
}
BENCHMARK(InventoryOpened)->Unit(benchmark::kMicrosecond);

// The base fills the inventory first, so the screen opens on all 300 items. Five frames then pass
// before anything is timed, and the base's destructor closes the screen.
struct OpenBag : FullBag {
  OpenBag() {
    Open("Inventory");
    for (int32_t i = 0; i < 5; ++i) engine::Scene::RunFrame(0.02f);
  }
  // The cast is unchecked and the element is dereferenced at once, so this holds only while the
  // panel is there. The constructor has opened it.
  ViewModel::InventoryViewModel& Model() const {
    return *static_cast<PanelScreen&>(*UIGlobal::FindElement("CharacterEquipInfo")).Inventory;
  }
};

// Made anew while it is seen.
void InventoryFilled(benchmark::State& state) {
  const OpenBag bag;
  for (auto _ : state) {
    bag.Model().RefreshInventory();
    bag.Model().Update();
  }
}
BENCHMARK(InventoryFilled)->Unit(benchmark::kMicrosecond);

void InventoryItemComesAndGoes(benchmark::State& state) {
  const OpenBag bag;
  // The id 1000 lies beyond the 300 of the base, so it meets no other item. The client gets this
  // ore once; the loop then takes it out of the model and puts it back by its id.
  bag.client.ItemInventory->Add(ClientLib::ItemFactory::CreateInstance(2, 1000));
  bag.Model().Update();
  for (auto _ : state) {
    bag.Model().RemoveItem(1000);
    bag.Model().Update();
    bag.Model().AddItem(1000);
    bag.Model().Update();
  }
}
BENCHMARK(InventoryItemComesAndGoes)->Unit(benchmark::kMicrosecond);

// Where an item comes from and what it is good for, among 2,000 recipes.
void ItemPlacesFound(benchmark::State& state) {
  std::string recipes = "<idspace id='Craft'>", results = "<idspace id='CraftResult'>";
  for (int32_t i = 1; i <= 2000; ++i) {
    // Only recipes 500, 1000, 1500 and 2000 need ore, the others need "x". That makes the four
    // uses checked before the loop.
    recipes +=
        Format("<class ClassId='{0}' ClassName='r{0}' Material1='{1}' Material2='m{0}' CraftResult='c{0}'/>", i, i % 500 ? "x" : "Ore");
    results += Format("<category name='c{0}'><class ClassId='{0}' ClassName='c{0}' RewardClassName='Sword'/></category>", i);
  }
  const FullBag items;
  const Tests::Tables tables{recipes + "</idspace>", results + "</idspace>",
                             "<idspace id='ItemToolTip'><class ClassId='1' ClassName='Craft' NameTag='Craft:'/></idspace>"};
  const auto ore = IES::IESTableManager::GetClass("Item", "Ore");
  // Both columns name the one row of ItemToolTip, Craft, so that places are looked up among the
  // recipes.
  for (const char* column : {"ObtainPlace", "UsePlace"}) ore->SetProperty(column, "{Craft}");
  if (PlacesOf(*ore).Use.size() != 4) state.SkipWithError("Not all recipes are found");
  for (auto _ : state) benchmark::DoNotOptimize(PlacesOf(*ore));
}
BENCHMARK(ItemPlacesFound)->Unit(benchmark::kMicrosecond);

// Nothing happens.
void InventoryIdle(benchmark::State& state) {
  const OpenBag bag;
  for (auto _ : state) engine::Scene::RunFrame(0.02f);
}
BENCHMARK(InventoryIdle)->Unit(benchmark::kMicrosecond);

// The same with a panel that follows what the player can pay.
void UpgradePanelIdle(benchmark::State& state) {
  const OpenBag bag;
  // Takes the first item listed, so the list must not be empty.
  bag.Model().SelectItem(*bag.Model().ItemInfos()[0], InventoryElement::Reinforce);
  for (int32_t i = 0; i < 5; ++i) engine::Scene::RunFrame(0.02f);
  for (auto _ : state) engine::Scene::RunFrame(0.02f);
}
BENCHMARK(UpgradePanelIdle)->Unit(benchmark::kMicrosecond);

}  // namespace
