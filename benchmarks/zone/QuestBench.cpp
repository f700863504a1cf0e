// An item is picked up while many steps of quests wait for items.
#include <benchmark/benchmark.h>

#include "base/Format.h"
#include "services/WebGameService/StoredItem.h"
#include "tests/support/Owner.h"
#include "zone/Contracts/Messages/QuestMessages.h"
#include "zone/Scripting/ProgressCheckerBase.h"

using namespace ZoneServerLib;

// 300 stacks of 100 kinds, 500 crafts in 10 groups.
static void ItemThroughThirtySteps(benchmark::State& state) {
  Tests::Owner owner;
  std::string items, crafts, results, quests;
  for (int i = 0; i < 100; ++i) items += Format("<class ClassId='{0}' ClassName='thing{1}' MaxStackPerSlot='99'/>", 1000 + i, i);
  for (int i = 0; i < 500; ++i) {
    // The second material asks for 9999, while the player holds three stacks of 50, or 150, of
    // each kind.
    crafts += Format(
        "<class ClassId='1000{0}' ClassName='craft{0}' class_group='group{1}' CraftResult='results{0}' Material1='thing{2}' "
        "Material1Count='1' "
        "Material2='thing{3}' Material2Count='9999'/>",
        i + 1, i % 10, i % 100, (i + 7) % 100);
    results +=
        Format("<category name='results{0}'><class ClassId='1000{0}' ClassName='result{0}' RewardClassName='made{0}'/></category>", i + 1);
  }
  const char* types[] = {"GatherItem", "HaveItem", "CraftGroupHaveItem", "CraftQuestHaveItem", "Kill"};
  for (int i = 0; i < 30; ++i) {
    // The trigger has to fit the type at the same i % 5: i = 2 waits for group2, i = 3 for made49,
    // which is the result of craft 49, and the others for a thing. The largest made is 449, within
    // the 500 crafts.
    const std::string trigger = i % 5 == 2   ? Format("group{0}", i % 10)
                                : i % 5 == 3 ? Format("made{0}", i * 16 + 1)
                                             : Format("thing{0}", i);
    quests += Format("<class ClassId='{0}' ClassName='quest{0}' QuestType='{1}' trigger='{2}'/>", i + 1, types[i % 5], trigger);
  }
  owner.Data.Add("<idspace id='Item'>" + items + "</idspace>");
  owner.Data.Add("<idspace id='Craft'>" + crafts + "</idspace>");
  owner.Data.Add("<idspace id='CraftResult'>" + results + "</idspace>");
  owner.Data.Add("<idspace id='Quest'>" + quests + "</idspace>");
  for (int i = 0; i < 300; ++i) {
    DbItemObject record;
    record.Guid = 1000 + i;
    // Three records share each class, such as 1000, 1100 and 1200 for thing0, but each has a Guid
    // of its own.
    record.ClassId = 1000 + i % 100;
    record.StackCount(50);
    owner.Items.LoadItem(ItemFactory::LoadInstance(owner.Engine, record));
  }

  std::vector<Ptr<IESClass>> rows;
  for (int i = 0; i < 30; ++i) rows.push_back(IES::IESTableManager::GetClass("Quest", i + 1));
  Scripting::ProgressCheckerBase condition;
  // Only quest2, a HaveItem step, has thing1 as its trigger, and the crafts behind the other steps
  // don't use it either.
  ItemCountUpdateMessage won("thing1", 1);
  int64_t counted = 0;
  for (auto _ : state)
    for (const auto& row : rows) counted += condition.OnNext(&owner.Player, row, "Gather_Item", &won);
  // So one step per iteration is expected; any other sum means that the benchmark measured
  // something else.
  if (counted != state.iterations()) state.SkipWithError("the wrong steps counted");
}
BENCHMARK(ItemThroughThirtySteps)->Unit(benchmark::kMicrosecond);
