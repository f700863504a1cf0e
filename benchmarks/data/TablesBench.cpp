#include <benchmark/benchmark.h>

#include <random>

#include "base/Format.h"
#include "data/IES/IESObject.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/IPropertyViewExtensions.h"
#include "data/IES/Serialization/MessagePackSerializer.h"

using namespace IES;

namespace {

// 2000 rows with 30 properties each, 70 % words; every tenth row is extended by the next.
Ref<IESTable> MakeTable(const Str& id, int seed) {
  std::mt19937 random(static_cast<unsigned>(seed));
  const auto table = Ref<IESTable>::New(id);
  for (int i = 1; i <= 2000; ++i) {
    const auto row = Ref<IESClass>::New(Format("Category{0}", i % 20), Format("{0}_{1}", id, i), i);
    for (int p = 0; p < 30; ++p) {
      const auto number = random() % 1000;
      row->Set(Format("Property{0}", p), p % 10 < 7 ? Str(Format("Word{0}", number)) : Str(Format("{0}", number)));
    }
    if (i % 10 == 1 && i > 1) row->Set("Extend", Format("{0}_{1}", id, i - 10));
    if (i % 10 == 1) row->Set(Format("Inherited{0}", i), i);
    table->AddClass(row);
  }
  table->ResolveClassExtend();
  return table;
}

const Ptr<IESTable> items = [] {
  IESTableManager::AddTable(MakeTable("BenchItem", 1));
  return IESTableManager::GetTable("BenchItem");
}();

// Reads one name of many rows: hot code sees them in no order.
template <class Name>
void ReadInt(benchmark::State& state, Name name, int first, int step) {
  std::vector<const IESClass*> rows;
  for (int i = first; i < 2000; i += step) rows.push_back(items->Get(i).get());
  std::shuffle(rows.begin(), rows.end(), std::mt19937(1));
  rows.resize(100);
  size_t i = 0;
  for (auto _ : state) {
    benchmark::DoNotOptimize(rows[i]->GetIntOrDefault(name, -1));
    if (++i == rows.size()) i = 0;
  }
}
const Sym own{"Property7"}, inherited{"Inherited1"}, missing{"Missing"};
BENCHMARK_CAPTURE(ReadInt, OwnBySym, own, 2, 10);
BENCHMARK_CAPTURE(ReadInt, InheritedBySym, inherited, 11, 10);
BENCHMARK_CAPTURE(ReadInt, MissingBySym, missing, 2, 10);
BENCHMARK_CAPTURE(ReadInt, MissingInheritedBySym, missing, 11, 10);
BENCHMARK_CAPTURE(ReadInt, OwnByText, "Property7", 2, 10);
BENCHMARK_CAPTURE(ReadInt, UnknownByText, "Nobody named this", 2, 10);

void GetClassById(benchmark::State& state) {
  int id = 0;
  for (auto _ : state) benchmark::DoNotOptimize(IESTableManager::GetClass("BenchItem", id = id % 2000 + 1));
}
BENCHMARK(GetClassById);
void GetClassByName(benchmark::State& state) {
  std::vector<Str> names;
  for (Ptr<IESClass> row : items->Rows()) names.push_back(row->ClassName());
  size_t i = 0;
  for (auto _ : state) benchmark::DoNotOptimize(IESTableManager::GetClass("BenchItem", names[i = (i + 1) % names.size()]));
}
BENCHMARK(GetClassByName);

// Cells per second.
void DecodeTables(benchmark::State& state) {
  Seq<Ref<IESTable>> tables;
  for (int i = 0; i < 200; ++i) tables.Add(MakeTable(Format("Table{0}", i), i));
  const std::string bytes = Serialization::MessagePackSerializer::Serialize(tables);
  tables = nullptr;
  for (auto _ : state) {
    tables = Serialization::MessagePackSerializer::Deserialize(bytes);
    state.PauseTiming();
    tables = nullptr;
    state.ResumeTiming();
  }
  state.SetItemsProcessed(state.iterations() * 200 * 2000 * 30);
}
BENCHMARK(DecodeTables)->Unit(benchmark::kMillisecond);

void PropertyFromText(benchmark::State& state) {
  std::vector<Str> texts;
  for (int i = 0; i < 1000; ++i) texts.push_back(i % 10 < 7 ? Format("Word{0}", i) : Format("{0}", i * 0.5));
  for (auto _ : state)
    for (const Str& text : texts) benchmark::DoNotOptimize(IESProperty(text));
  state.SetItemsProcessed(state.iterations() * 1000);
}
BENCHMARK(PropertyFromText);

template <class Read>
void TypedRead(benchmark::State& state, Read read, const char* text, bool isInherited) {
  const auto parent = Ref<IESClass>::New("Parent"), row = Ref<IESClass>::New("Row");
  (isInherited ? parent : row)->Set("List", text);
  row->Extend({parent});
  const Sym name("List");
  for (auto _ : state) benchmark::DoNotOptimize(read(*row, name));
}
BENCHMARK_CAPTURE(TypedRead, IntArray_Kept, GetIntArray, "{1,2,3,4,5}", false);
BENCHMARK_CAPTURE(TypedRead, IntArray_Inherited, GetIntArray, "{1,2,3,4,5}", true);
BENCHMARK_CAPTURE(TypedRead, Vec2Array_Kept, GetVec2Array, "{(1,2),(3,4)}", false);
BENCHMARK_CAPTURE(TypedRead, StringDictionary_Kept, GetStringDictionary, "{a:1,b:2}", false);

}  // namespace
