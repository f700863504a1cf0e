// JSON of a large answer: a family's items by name.
#include <benchmark/benchmark.h>

#include <cstring>

#include "base/Json.h"

namespace {

struct Item {
  uint64_t Guid{};
  int32_t ClassId{};
  Str Idspace = "Item";
  Dict<Str, int32_t> Props{{"StackCount", 5}, {"Durability", 100}, {"EnchantOption", 3}};
  int32_t Level = 1, Exp{}, Transcendence{}, Reinforce{};
  bool IsEquipped{};
  int32_t Slot{};
  Seq<int32_t> Cards;
  Str Maker;
  float Weight = 0.5f;
  FIELDS(Guid, ClassId, Idspace, Props, Level, Exp, Transcendence, Reinforce, IsEquipped, Slot, Cards, Maker, Weight)
};

// The items differ only in Guid and ClassId.
Seq<Item> Items() {
  Seq<Item> items;
  for (int i = 0; i < 2000; ++i) {
    Item item;
    // Nineteen digits, far beyond 2^53, up to which a double holds each integer exactly, so these
    // need a true 64-bit path.
    item.Guid = 7'000'000'000'000'000'000u + static_cast<uint64_t>(i);
    item.ClassId = 100'000 + i;
    items.Add(item);
  }
  return items;
}

void Encode(benchmark::State& state) {
  const Seq<Item> items = Items();
  std::string json;
  // The result goes to a string outside the loop because its size is needed afterwards for the
  // byte rate.
  for (auto _ : state) benchmark::DoNotOptimize(json = Json::Encode(items));
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * json.size()));
}
void Decode(benchmark::State& state) {
  const std::string json = Json::Encode(Items());
  for (auto _ : state) {
    // A new list for each pass lets decoding start from empty. Its destruction is timed as well.
    Seq<Item> items;
    Json::Decode(json, items);
    benchmark::DoNotOptimize(items);
  }
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * json.size()));
}
// A yardstick for the two above: it moves as many bytes as they write or read, so the rates
// compare directly.
void Copy(benchmark::State& state) {
  const std::string json = Json::Encode(Items());
  std::string copy(json.size(), 0);
  for (auto _ : state) {
    std::memcpy(copy.data(), json.data(), json.size());
    // Without this the compiler could drop the memcpy, as nothing reads the copy.
    benchmark::ClobberMemory();
  }
  state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * json.size()));
}

BENCHMARK(Encode)->Name("Encode/ItemsJson");
BENCHMARK(Decode)->Name("Decode/ItemsJson");
BENCHMARK(Copy)->Name("Copy/ItemsJson");

}  // namespace
