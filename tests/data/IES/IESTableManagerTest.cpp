/*
 * Exercises the registry behind IESTableManager's static functions: lookups, a second table for an
 * id already taken, a language pack laid over existing rows, and parsing from text. The registry
 * outlives a single call, so each test holds a Tests::Tables while it works, and the cases count
 * on a new one starting without tables. Tests::TableErrors gathers the reports; Take hands them
 * over and starts anew, so each check covers just the calls since the last one.
 */
#include <gtest/gtest.h>

#include "base/Text.h"
#include "data/IES/IESCallback.h"
#include "tests/support/Tables.h"

namespace IES {
namespace {

using enum IESParseOptions::ResolveAction;
using Lines = std::vector<std::string>;

// The tests rely on these values: Sword has id 1 and Price 5, and Bow has id 2.
constexpr char kItems[] = R"(
  <idspace id="Item">
    <class ClassId="1" ClassName="Sword" Price="5" Name="칼"/>
    <class ClassId="2" ClassName="Bow" Price="7" Name="활"/>
  </idspace>)";

TEST(IESTableManager, FindsRowsAndReportsOnlyMissingTables) {
  const Tests::Tables tables{kItems};
  Tests::TableErrors errors;
  EXPECT_EQ(IESTableManager::GetClass("Item", "Sword")->GetInt("Price"), 5);
  EXPECT_EQ(IESTableManager::GetClass("Item", 2)->ClassName(), "Bow");
  EXPECT_FALSE(IESTableManager::GetClass("Item", "None"));
  EXPECT_FALSE(IESTableManager::GetTable(nullptr));
  int32_t id;
  Str name;
  EXPECT_TRUE(IESTableManager::GetClassIdFromClassName("Item", "Bow", id));
  EXPECT_EQ(id, 2);
  EXPECT_FALSE(IESTableManager::GetClassIdFromClassName("Item", "None", id));
  // A failed lookup overwrites the output: the 2 from the call before must not linger.
  EXPECT_EQ(id, -1);
  EXPECT_FALSE(IESTableManager::GetClassNameFromClassId("Item", 9, name));
  EXPECT_FALSE(name.IsNull());
  // Up to here nothing may be reported: a missing row or a null table id is an ordinary answer.
  EXPECT_EQ(errors.Take(), Lines());

  EXPECT_FALSE(IESTableManager::GetClass("Npc", "Cat"));
  EXPECT_FALSE(IESTableManager::GetClass("Npc", 3));
  EXPECT_TRUE(IESTableManager::GetByCategory("Npc", "x").IsNull());
  EXPECT_FALSE(IESTableManager::GetClass(RowList(), "Cat"));
  // A row sought by name or id in a missing table is told twice, first by GetTable and then by
  // GetClass. GetByCategory adds just the GetTable line, and a search in an empty RowList just the
  // GetClass line, which makes six.
  EXPECT_EQ(errors.Take(),
            (Lines{"IESTableManager: GetTable idspace 'Npc' not found", "IESTableManager: GetClass idspace'Npc' classname 'Cat' not found",
                   "IESTableManager: GetTable idspace 'Npc' not found", "IESTableManager: GetClass idspace'Npc' classid '3' not found",
                   "IESTableManager: GetTable idspace 'Npc' not found", "IESTableManager: GetClass className 'Cat' not found"}));
}

TEST(IESTableManager, ALanguagePackReplacesTextsOfRowsThatExist) {
  const Tests::Tables tables{kItems};
  const Ptr<IESClass> sword = IESTableManager::GetClass("Item", "Sword");
  const auto pack = Ref<IESTable>::New("Item");
  for (const char* name : {"Sword", "Spear"}) {
    const auto row = Ref<IESClass>::New(name, 7 + static_cast<int>(*name));
    row->Set("Name", name);
    pack->AddClass(row);
  }
  // Merge applies to the table, MergeIfExist to its rows and Replace to their properties. Rows are
  // matched by name, as the pack's Sword has another id than the one in Item.
  IESTableManager::AddTables({pack}, {Merge, MergeIfExist, Replace});
  // `sword` was fetched before the pack came, so seeing the new text through it shows that the
  // merge writes into the existing row instead of swapping it. Price isn't in the pack and stays.
  EXPECT_EQ(sword->GetString("Name"), "Sword");
  EXPECT_EQ(sword->GetInt("Price"), 5);
  EXPECT_EQ(IESTableManager::GetTable("Item")->Count(), 2);
}

// Merge and Replace place the table whether or not the id is taken, and Ignore only when it is
// free. MergeIfExist is no policy for whole tables: it is refused with a report in both cases.
TEST(IESTableManager, ASecondTableIsPlacedByPolicy) {
  const struct {
    IESParseOptions::ResolveAction policy;
    bool isNew, isPlaced;
    const char* report;
  } cases[] = {
      {Merge, true, true, ""},
      {Merge, false, true, ""},
      {Replace, true, true, ""},
      {Replace, false, true, ""},
      {Ignore, true, true, ""},
      {Ignore, false, false, "IESTableManager: already registered 'Item' table. are ignored"},
      {MergeIfExist, true, false, "IESTableManager: not supplied option 'Item' table. are ignored"},
      {MergeIfExist, false, false, "IESTableManager: not supplied option 'Item' table. are ignored"},
  };
  for (const auto& each : cases) {
    Tests::Tables tables;
    if (!each.isNew) tables.Add(kItems);
    // Held across AddTable, so that the last check of the loop can read the row even after Replace
    // has dropped its table.
    const Ptr<IESClass> before = each.isNew ? nullptr : IESTableManager::GetClass("Item", "Sword");
    const auto table = Ref<IESTable>::New("Item");
    table->AddClass(Ref<IESClass>::New("Spear", 9));
    Tests::TableErrors errors;
    EXPECT_EQ(IESTableManager::AddTable(table, {.TableResolver = each.policy}), each.isPlaced);
    EXPECT_EQ(Join("\n", errors.Texts), each.report);
    const Ptr<IESTable> registered = IESTableManager::Contains("Item") ? IESTableManager::GetTable("Item") : nullptr;
    EXPECT_EQ(registered && registered->Has("Spear"), each.isPlaced);
    // Sword is there only if it was registered before and the new table didn't replace the old
    // one.
    EXPECT_EQ(registered && registered->Has("Sword"), !each.isNew && each.policy != Replace);
    EXPECT_EQ(before ? before->GetInt("Price") : 5, 5);  // pointers outlive the registration
  }
}

TEST(IESTableManager, ParseSkipsTrialsAndMergesPartialFiles) {
  Tests::Tables tables;
  Tests::TableErrors errors;
  // This id is passed over quietly: the result is false but there is no report, unlike the idspace
  // without an id below.
  EXPECT_FALSE(IESTableManager::ParseFromString(R"(<idspace id="Monster_test_2"/>)"));
  EXPECT_EQ(errors.Take(), Lines());
  EXPECT_FALSE(IESTableManager::ParseFromString(R"(<idspace/>)"));
  EXPECT_EQ(errors.Take(), Lines{"IESTableManager: ParseFromString failed"});

  // Cat extends a row that hasn't been read yet, which gives false and one report. The row is kept
  // all the same.
  EXPECT_FALSE(IESTableManager::ParseFromString(R"(<idspace id="Npc" partial="True"><class ClassName="Cat" Extend="Animal"/></idspace>)"));
  EXPECT_EQ(errors.Take().size(), 1u);
  EXPECT_TRUE(IESTableManager::ParseFromString(R"(<idspace id="Npc" partial="true"><class ClassName="Animal" Legs="4"/></idspace>)"));
  EXPECT_EQ(errors.Take(), Lines());
  // Cat has no Legs of its own. The 4 comes from Animal, so adding the second part resolved the
  // link that the first had left open.
  EXPECT_EQ(IESTableManager::GetClass("Npc", "Cat")->GetIntOrDefault("Legs"), 4);
  EXPECT_EQ(Join(",", IESTableManager::GetTableNames()), "Npc");
}

}  // namespace
}  // namespace IES
