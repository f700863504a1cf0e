// A player with many items: frames in which nothing happens, gains, and loading.
#include <benchmark/benchmark.h>

#include "base/Format.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/support/Owner.h"
#include "zone/Items/FocFamilyFellowInventory.h"
#include "zone/Items/FocFamilyVidarus.h"

using namespace ZoneServerLib;

// Even numbers become piles of 99 and odd ones single pieces, each with a Guid of its own from
// 1000 up.
static std::vector<DbItemObject> Records(int32_t count) {
  std::vector<DbItemObject> records(count);
  for (int32_t i = 0; i < count; ++i) {
    records[i].Guid = 1000 + i;
    records[i].ClassId = i % 2 ? 3 : 40;  // swords and ore
    records[i].StackCount(i % 2 ? 1 : 99);
  }
  return records;
}

// The inventory is filled in the constructor, after the base has set up the engine and the owner.
// A short run then follows, so that work left over from loading does not fall into the
// measurement.
struct Rich : Tests::Owner {
  explicit Rich(int32_t count) {
    for (const DbItemObject& record : Records(count)) Items.LoadItem(ItemFactory::LoadInstance(Engine, record));
    KeepPackets(false);
    Run(3);
  }
};

static void IdleInventory(benchmark::State& state) {
  Rich rich(300);
  for (auto _ : state) rich.Items.OnUpdate(1 / 60.0);
}
BENCHMARK(IdleInventory);

// Each partner is of a class of its own.
static std::string Table(std::string_view name, int32_t count) {
  std::string xml = Format("<idspace id='{0}'>", name);
  // For Fellow the first row is called Fellow1. The ids from 1 to count are the ones that the
  // records below refer to.
  for (int32_t id = 1; id <= count; ++id) xml += Format("<class ClassId='{0}' ClassName='{1}{0}' Grade='2'/>", id, name);
  return xml + "</idspace>";
}

static void IdleFamily(benchmark::State& state) {
  Rich rich(300);
  // Both tables must be there before the records are loaded, as a record names its class only by
  // id.
  rich.Data.Add(Table("Fellow", 200));
  rich.Data.Add(Table("Vidaru", 50));
  auto& fellows = *rich.Player.FellowInventory();
  auto& vidarus = *rich.Player.VidaruInventory();
  Seq<WebGameService::Contracts::FellowData> fellowRecords{empty};
  for (int32_t id = 1; id <= 200; ++id) fellowRecords.Add({.ClassId = id});
  Seq<WebGameService::Contracts::Models::Persistency::DbFamilyVidaru> vidaruRecords{empty};
  for (int32_t id = 1; id <= 50; ++id) vidaruRecords.Add({.ClassId = id});
  fellows.Load(0, fellowRecords);
  vidarus.Load(vidaruRecords, 1);
  // Lets the work that follows loading happen before the loop, which is to see idle frames only.
  rich.Run(1);
  for (auto _ : state) {
    rich.Items.OnUpdate(1 / 60.0);
    fellows.OnUpdate(1 / 60.0);
    vidarus.OnUpdate(1 / 60.0);
  }
}
BENCHMARK(IdleFamily);

static void StackableGain(benchmark::State& state) {
  Rich rich(300);
  // The same start as the loop restores below, so the first gain meets the same count as all later
  // ones.
  rich.Items.Get(rich.Items.GetItems().begin()->first)->Set("StackCount", 1);
  for (auto _ : state) {
    rich.Items.CreateItemByHuntAndCollect("Ore");
    state.PauseTiming();
    // Undoes the gain while the clock stands. Otherwise the count would grow from pass to pass.
    rich.Items.GetItems().begin()->second->Set("StackCount", 1);
    state.ResumeTiming();
  }
}
BENCHMARK(StackableGain)->Iterations(20000);

static void LoadItems(benchmark::State& state) {
  Tests::Owner owner;
  const auto records = Records(2000);
  for (auto _ : state) {
    // Declared inside the loop, so freeing the 2000 items is timed along with making them. They
    // are not put into an inventory.
    std::vector<ItemPtr> items;
    for (const DbItemObject& record : records) items.push_back(ItemFactory::LoadInstance(owner.Engine, record));
  }
}
BENCHMARK(LoadItems)->Unit(benchmark::kMillisecond);
