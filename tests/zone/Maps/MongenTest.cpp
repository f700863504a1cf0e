/*
 * Checks how a map fills itself with objects from generation tables. Load hands rows and their
 * anchors to the map's MongenManager, and Run then steps the map second by second and turns the
 * changes in its object count into a short text. The test of conditions bypasses the manager and
 * drives single Mongen groups by hand. The last test takes its tables from the project's content
 * folder and counts what stands on the map after ten seconds.
 */
#include <gtest/gtest.h>

#include <map>

#include "base/ProjectDir.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Util/RAND.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Maps/Mongen.h"

using namespace ZoneServerLib;

namespace {

// Anchors: a at (5, 0) and (10, 0) with one off the mesh between them, b at (0, 5).
struct MongenTest : testing::Test {
  Tests::Stage stage;
  FieldMap& map = *stage.Map;
  World::MongenManager& mongens = map.MongenManager();
  LogLines log;

  // The anchors are shared by the tests and put behind the given groups in the same table. The
  // first and third numbers of AnchorPos become the position on the map, so (0,0,5) is Vec2(0, 5).
  void Load(const std::string& groups) {
    stage.Data.Add("<idspace id='generation'>" + groups + R"xml(<category name="Anchor">
      <class ClassId="101" class_group="a" AnchorPos="(5,0,0)" AnchorDir="90"/>
      <class ClassId="102" class_group="a" AnchorPos="(500,0,0)"/>
      <class ClassId="103" class_group="a" AnchorPos="(10,0,0)"/>
      <class ClassId="104" class_group="b" AnchorPos="(0,0,5)"/></category></idspace>)xml");
    mongens.LoadMongen(*IES::IESTableManager::GetTable("generation"));
  }
  // The objects that entered and left the map, frame by frame of a second each: "boar . slime -".
  std::string Run(int frames) {
    std::string text;
    for (int i = 0; i < frames; ++i) {
      const size_t before = map.Objects().size();
      stage.Frame(1);
      if (i > 0) text += ' ';
      // Judged by the count alone, so one object leaving and another entering in the same frame
      // would show as a dot.
      if (map.Objects().size() <= before) text += map.Objects().size() == before ? '.' : '-';
      // Newcomers stand at the end of Objects. Cutting 5 letters removes "test_", so class names
      // here need at least that length.
      for (size_t n = before; n < map.Objects().size(); ++n) text += map.Objects()[n]->ClassName().view().substr(5);
    }
    return text;
  }
};

}  // namespace

TEST_F(MongenTest, GroupsKeepTheirNumbersAndTheirPace) {
  Load(R"(<category name="Npc">
    <class ClassId="1" SpawnClassName="test_boar" AnchorList="{b}" ConcurrentLimit="2" RespawnIntervalRange="[3,3]" Level="7"/>
    <class ClassId="2" SpawnClassName="test_slime" AnchorList="{b}" ConcurrentLimit="1"/>
    <class ClassId="3" SpawnClassName="test_slime" AnchorList="{b}"/></category>
    <category name="StaticNpc"><class ClassId="4" SpawnClassName="test_villager" AnchorList="{b}"/></category>)");
  // The slime row without a ConcurrentLimit brings nothing, while the StaticNpc row gets its
  // villager without one. The second boar completes the limit of 2, and no third follows.
  EXPECT_EQ(Run(8), "boar slime villager . . boar . .");
  FieldObject& boar = *map.Objects()[0];
  EXPECT_EQ(boar.Level(), 7);
  EXPECT_EQ(boar.Position(), Vec2(0, 5));
  boar.Suicide();
  // The respawn time doesn't run while the group is full.
  EXPECT_EQ(Run(5), "- . . . boar");
}

TEST_F(MongenTest, AnchorsTakeTurnsAndBadOnesArePassedOver) {
  Load(R"(<category name="Npc">
    <class ClassId="1" SpawnClassName="test_boar" AnchorList="{a,nowhere}" ConcurrentLimit="9" RespawnIntervalRange="[0,0]"/>
    <class ClassId="2" SpawnClassName="missing" AnchorList="{a}" ConcurrentLimit="9"/></category>
    <category name="Nothing"><class ClassId="3" SpawnClassName="test_boar" AnchorList="{a}"/></category>)");
  // All three faults are reported while loading, and none keeps the good part from working: the
  // first row goes on with the anchors of group a.
  const std::string lines = log.Take();
  EXPECT_NE(lines.find("E Spawn: Empty AnchorGroup nowhere\n"), std::string::npos);
  EXPECT_NE(lines.find("Invalidate Monster Spawn - Npc.missing"), std::string::npos);
  EXPECT_NE(lines.find("Invalid Table Name - Nothing"), std::string::npos);
  // With an interval of 0 there is one try a frame. The anchors take turns: 101 works, 102 lies
  // off the mesh and costs its turn, 103 works, then 101 again and 102 again.
  EXPECT_EQ(Run(5), "boar . boar boar .");
  const auto& objects = map.Objects();
  EXPECT_EQ(objects[0]->Position(), Vec2(5, 0));
  // An AnchorDir of 90 makes the object look along negative Y.
  EXPECT_NEAR(objects[0]->LookDirection().Y, -1, 1e-9);
  EXPECT_EQ(objects[1]->Position(), Vec2(10, 0));
  EXPECT_EQ(objects[2]->Position(), Vec2(5, 0));
}

TEST_F(MongenTest, GroupsWaitForTheirCondition) {
  const struct {
    const char *name, *predicate, *value;
    bool holds;
  } cases[] = {
      {"Mood", "eq", "bad", true},  {"Mood", "ne", "bad", false},  {"Mood", "gt", "bad", false}, {"Heat", "gt", "50", false},
      {"Heat", "ge", "50.2", true}, {"Heat", "lt", "51", true},    {"Heat", "le", "49", false},  {"Heat", "eq", "50", true},
      {"Heat", "ne", "50", false},  {"Nothing", "eq", "1", false}, {"Nothing", "eq", "", true},  {"Heat", "near", "50", false},
  };
  map.Set("Mood", "bad");
  // Numbers are compared without their decimals: 50.9 counts as 50, so "eq 50" holds and "gt 50"
  // doesn't, and "ge 50.2" holds as 50 against 50. Text such as Mood knows equal and unequal, and
  // an unknown predicate fails.
  map.Set("Heat", 50.9);
  const auto boar = IES::IESTableManager::GetClass("Npc", "test_boar");
  const auto anchor = Ref<IESClass>::New("Anchor", "", 1);
  anchor->Set("AnchorPos", "(1,0,1)");
  for (const auto& c : cases) {
    const auto row = Ref<IESClass>::New("Npc", "", 1);
    row->Set("ConcurrentLimit", 1);
    row->Set("ConditionName", c.name);
    row->Set("ConditionValue", c.value);
    row->Set("ConditionPredicate", c.predicate);
    // A new group for each case, so that an object spawned in an earlier case can't fill the limit
    // of 1.
    const auto group = std::make_shared<Mongen>(map);
    group->Init(*boar, *row, {Ptr(anchor.get())});
    // OnUpdate tells whether it spawned something, which here depends on the condition alone.
    EXPECT_EQ(group->OnUpdate(1), c.holds) << c.name << ' ' << c.predicate << ' ' << c.value;
  }
}

// The sample field as the engine runs it in the client.
TEST(SampleField, FillsItself) {
  Tests::Stage stage("test_field", {std::make_shared<Modules::Basic::FileSystemProvider>(Format("{0}/content", ProjectDir))});
  // Set before the map is made. No player enters in this test, yet the map has to fill.
  stage.Engine.IsLocal(true);
  const auto map = stage.Engine.FieldMapManager().GetOrInitFieldMapForTest(1001);
  LogLines log;
  // The map is not the stage's own, so it is updated directly: 100 steps of 0.1 make ten seconds.
  for (int i = 0; i < 100; ++i) map->Update(0.1);
  std::map<std::string, int> count;
  for (const auto& fo : map->Objects()) ++count[std::string(fo->ClassName())];
  // These numbers mirror the content folder, so a change to the sample field's tables has to be
  // repeated here.
  const std::map<std::string, int> expected{{"Corn", 7},         {"OreVein", 1},       {"Wolf", 1},       {"gate_hills", 1},
                                            {"gate_town", 1},    {"statue_meadow", 1}, {"test_boar", 4},  {"test_board", 1},
                                            {"test_gate", 1},    {"test_herb", 5},     {"test_slime", 6}, {"test_storyteller", 1},
                                            {"test_villager", 1}};
  EXPECT_EQ(count, expected);
  EXPECT_EQ(log.Take(), "");
}
