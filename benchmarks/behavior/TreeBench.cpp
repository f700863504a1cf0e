/*
 * Times behavior trees: passes over 500 small ones, and the making of a larger one from its parsed
 * form. The tasks are stubs with fixed results, so the time goes into the trees and not into game
 * logic. A tree must be parsed under a name before it can be instantiated by that name. The global
 * operator new is replaced by one that counts, from which the first benchmark reports its
 * allocations.
 */
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "behavior/BehaviorTree/BTObject.h"
#include "behavior/BehaviorTree/BTObjectManager.h"
#include "behavior/BehaviorTree/TaskLibrary.h"

using namespace BehaviorTree;

namespace {
// Only grows, as freeing doesn't lower it, so the difference of two readings is the number of
// allocations between them.
int64_t allocations = 0;
}

// Holds for the whole program, so allocations made inside the tree code count as well.
void* operator new(size_t size) {
  ++allocations;
  if (void* place = std::malloc(size)) return place;
  throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* place) noexcept { std::free(place); }
// The compiler may call the sized form too, and it must hand the memory back to free just the
// same.
[[gnu::noinline]] void operator delete(void* place, size_t) noexcept { std::free(place); }

namespace {

TaskLibrary library{"TreeBench"};

// The name must match a func attribute in the XML below.
#define STUB(Name, result) \
  TASK(library, Name) { return ReturnCode::result; }
// By the usual rules of selectors and sequences a pass goes so: IsDead fails, IsChaseTargetAlive
// succeeds, which skips the search for targets, and KillChaseTargetAroundGenPos stays Running. The
// walk back isn't reached.
STUB(IsDead, Failure)
STUB(IsChaseTargetAlive, Success)
STUB(CollectPCsByProbingNeighborSectors, Success)
STUB(UpdateAggroWhenHostile, Success)
STUB(TargetHighestAggro, Success)
STUB(KillChaseTargetAroundGenPos, Running)
STUB(IsInRangeFromGenPos, Success)
STUB(WalkToGenPos, Running)

constexpr char kChaser[] = R"(<BTObject Name="npc_chaser"><Selector><Task func="IsDead"/>
 <Sequence><Selector><Task func="IsChaseTargetAlive"/>
   <Sequence><Task func="CollectPCsByProbingNeighborSectors" arg="10,NextProbe,1"/>
    <Task func="UpdateAggroWhenHostile" arg="10"/><Task func="TargetHighestAggro"/></Sequence></Selector>
  <Task func="KillChaseTargetAroundGenPos" arg="20"/></Sequence>
 <Sequence><Inverter><Task func="IsInRangeFromGenPos" arg="6"/></Inverter>
  <Task func="WalkToGenPos" TimeLimit="30"/></Sequence>
</Selector></BTObject>)";

// The chase goes on in each pass.
void ChaserPass(benchmark::State& state) {
  BTObjectManager::ParseFromString(kChaser, "npc_chaser", library);
  std::vector<Ref<BTObject>> trees;
  for (int i = 0; i < 500; ++i) trees.push_back(BTObjectManager::Instantiate("npc_chaser"));
  const auto pass = [&] {
    for (const auto& tree : trees) tree->Behave({}, 0.2);
  };
  // Two passes ahead of the first reading keep the trees' first-time work out of both the time and
  // the count.
  pass();
  pass();
  const int64_t before = allocations;
  for (auto _ : state) pass();
  // A total over all iterations, not a number for each pass.
  state.counters["allocations"] = static_cast<double>(allocations - before);
  state.SetItemsProcessed(state.iterations() * 500);
}
BENCHMARK(ChaserPass);

// Four chasers side by side.
void CopyTree(benchmark::State& state) {
  std::string text = "<BTObject><Selector>";
  const std::string_view chaser = kChaser;
  // Cuts out the outer Selector with its closing tag but without the BTObject around it, so the
  // copies can stand side by side under a new Selector. Each has 14 elements, which makes 57 with
  // the new one.
  const size_t from = chaser.find("<Selector>"), to = chaser.find("</BTObject>");
  for (int i = 0; i < 4; ++i) text += chaser.substr(from, to - from);
  BTObjectManager::ParseFromString(text + "</Selector></BTObject>", "sixty", library);
  const auto tree = BTObjectManager::Instantiate("sixty");
  int64_t nodes = 0;
  for ([[maybe_unused]] BTNode& node : tree->Root->DepthFirstTraversal()) ++nodes;
  for (auto _ : state) benchmark::DoNotOptimize(BTObjectManager::Instantiate("sixty"));
  state.counters["nodes"] = static_cast<double>(nodes);
}
BENCHMARK(CopyTree);

}  // namespace
