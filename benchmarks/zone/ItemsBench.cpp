// A player with many items: frames in which nothing happens, gains, and loading.
#include <benchmark/benchmark.h>

#include "services/WebGameService/StoredItem.h"
#include "tests/support/Owner.h"

using namespace ZoneServerLib;

static std::vector<DbItemObject> Records(int32_t count) {
  std::vector<DbItemObject> records(count);
  for (int32_t i = 0; i < count; ++i) {
    records[i].Guid = 1000 + i;
    records[i].ClassId = i % 2 ? 3 : 40;  // swords and ore
    records[i].StackCount(i % 2 ? 1 : 99);
  }
  return records;
}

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

static void StackableGain(benchmark::State& state) {
  Rich rich(300);
  rich.Items.Get(rich.Items.GetItems().begin()->first)->Set("StackCount", 1);
  for (auto _ : state) {
    rich.Items.CreateItemByHuntAndCollect("Ore");
    state.PauseTiming();
    rich.Items.GetItems().begin()->second->Set("StackCount", 1);
    state.ResumeTiming();
  }
}
BENCHMARK(StackableGain)->Iterations(20000);

static void LoadItems(benchmark::State& state) {
  Tests::Owner owner;
  const auto records = Records(2000);
  for (auto _ : state) {
    std::vector<ItemPtr> items;
    for (const DbItemObject& record : records) items.push_back(ItemFactory::LoadInstance(owner.Engine, record));
  }
}
BENCHMARK(LoadItems)->Unit(benchmark::kMillisecond);
