/*
 * Checks the waves of objects a map creates from the rows of a Waves table, and the skill areas it
 * keeps to find out who is hit. Send and Come request a wave, run one frame and collect what has
 * newly entered, so that the tests can look at place, level, tags and target. Waves are taken away
 * again by tag or by their owner's handle. Skill areas are tested twice: over time as part of the
 * map, and as plain geometry through CheckSkillArea.
 */
#include <gtest/gtest.h>

#include "rules/GameCommon/Battle.h"
#include "rules/GameCommon/Enums.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "zone/Combat/FocAggro.h"
#include "zone/Contracts/Messages/MapMessages.h"

using namespace ZoneServerLib;
using GameCommon::AreaShape;

namespace {

struct WavesTest : testing::Test {
  Tests::Fight fight;
  FieldMap& map = *fight.Map;

  WavesTest() {
    // NpcNames pairs a class with a number, so pack brings two boars and a slime. The anchor named
    // by GenArgs is a row of this same table, found by its class_group.
    fight.Data.Add(R"xml(<idspace id="Waves">
      <class ClassId="1" ClassName="pack" NpcNames="{test_boar:2,test_slime:1}" GenPositionType="AroundTarget" GenRange="[1,3]" Level="4" BTFileName="npc_idle"/>
      <class ClassId="2" ClassName="ambush" NpcNames="{test_slime:1}" TargetName="Wolf" GenPositionType="Anchor" GenArgs="bush" GenRange="[0,0]"/>
      <class ClassId="3" ClassName="late" NpcNames="{test_slime:1}" GenPositionType="EventAnchor" GenRange="[0,0]"/>
      <class ClassId="10" class_group="bush" AnchorPos="(12,0,-3)"/></idspace>)xml");
  }
  // The objects that have entered since the last call.
  std::vector<FieldObject*> Come() {
    const size_t before = map.Objects().size();
    fight.Frame();
    std::vector<FieldObject*> come;
    // Newcomers stand at the end of Objects. This holds as long as nothing leaves in the same
    // frame.
    for (size_t i = before; i < map.Objects().size(); ++i) come.push_back(map.Objects()[i].get());
    return come;
  }
  std::vector<FieldObject*> Send(const char* wave, const Seq<Str>& tags = {}) {
    // The last argument is the place of the event. It decides the position for EventAnchor rows
    // such as late.
    map.CreateWaveAroundTarget(fight.Player.Handle(), wave, tags, {-9, 2});
    return Come();
  }
};

}  // namespace

TEST_F(WavesTest, ComeWhereTheirRowSays) {
  const auto pack = Send("pack", {"A", "EscortQuest", "Smith"});
  ASSERT_EQ(pack.size(), 3u);
  EXPECT_EQ(pack[0]->ClassName(), "test_boar");
  EXPECT_EQ(pack[1]->ClassName(), "test_boar");
  EXPECT_EQ(pack[2]->ClassName(), "test_slime");
  // GenRange ends at 3, and the rest is slack.
  EXPECT_LT(pack[2]->Position().DistanceTo(fight.Player.Position()), 3.5);
  EXPECT_EQ(pack[0]->Level(), 4);
  EXPECT_EQ(pack[0]->GetString("BTFileName"), "npc_idle");
  // The pack row has no TargetName, so the player the wave was sent to becomes the target. The
  // ambush row names Wolf, and this wins over the player.
  EXPECT_EQ(pack[0]->GetString("EscortQuestTarget"), "Warrior");

  const auto ambush = Send("ambush", {"B"});
  ASSERT_EQ(ambush.size(), 1u);
  EXPECT_NEAR(ambush[0]->Position().DistanceTo({12, -3}), 0, 1e-3);
  EXPECT_EQ(ambush[0]->GetString("EscortQuestTarget"), "Wolf");
  EXPECT_NEAR(Send("late").at(0)->Position().DistanceTo({-9, 2}), 0, 1e-3);

  // Only the waves of this quest are removed.
  const size_t before = map.Objects().size();
  map.RemoveWavesByTag({"A", "", "Smith"});
  fight.Frame();
  // The three that go are the whole pack. The slimes of ambush and late stay.
  EXPECT_EQ(map.Objects().size(), before - 3);
  LogLines log;
  EXPECT_TRUE(Send("nothing").empty());
  EXPECT_EQ(log.Take(), "E FieldMap: not found wave : nothing\n");
}

TEST_F(WavesTest, MinionsComeForTheirMastersEnemiesAndGoWithHim) {
  const int32_t master = fight.Wolf.Handle();
  // The Level given here replaces the 4 of the row.
  map.CreateWaveAroundObj(master, "pack", {"Minion"}, 0, 2, {{"Level", 9}}, {{"OwnerHandle", master}});
  const auto come = Come();
  ASSERT_EQ(come.size(), 3u);
  EXPECT_EQ(come[0]->Level(), 9);
  EXPECT_TRUE(come[0]->HasTag("Minion"));
  // Nobody has been hit yet, so the minions have their first enemy from the wave itself.
  const auto candidates = come[0]->AggroTable()->CandidatesForNextAggroTargets();
  ASSERT_EQ(candidates.size(), 1u);
  EXPECT_EQ(candidates[0].Handle, fight.Player.Handle());
  EXPECT_EQ(candidates[0].Cost, 4);

  map.RemoveWavesByTag({});
  FieldObject &minion = fight.Add("Npc", "Wolf", {4, 0}), &neighbour = fight.Add("Npc", "Wolf", {5, 0});
  for (auto* wolf : {&minion, &neighbour}) wolf->Set("OwnerHandle", master);
  // Both wolves have the same OwnerHandle. The tag is what makes one of them a minion, so the
  // other has to survive.
  minion.AddTag("Minion");
  fight.Run(0.5);
  map.RemoveMinionsByOwnerHandle(master);
  fight.Frame();
  EXPECT_FALSE(minion.IsAlive());
  EXPECT_TRUE(neighbour.IsAlive());
}

TEST_F(WavesTest, SkillAreasEndWithTheirLastHit) {
  const auto add = [&](int32_t owner, const char* key, Vec2 place, double end) {
    SkillArea area;
    area.skillObjKey = key;
    area.skillOwnerHandle = owner;
    area.areaShape = AreaShape::circle;
    area.areaMax = 2;
    area.areaPos = place;
    area.totalHitTime = end;
    map.AddSkillArea(area);
  };
  add(1, "first", {0, 0}, map.Time_Total() + 0.1);
  // The end lies so far ahead that this area outlasts the test.
  add(1, "second", {10, 0}, 1e9);
  Str key;
  double end = 0;
  const auto isHit = [&](Vec2 place) { return map.IsTargetOnTheSkillArea(1, {1, 0}, place, 0.5, key, end); };
  EXPECT_TRUE(isHit({2, 0}));
  EXPECT_EQ(key, "first");
  // The place lies inside the second area, but while the owner's first area lasts, that one alone
  // is checked. A miss also clears the key.
  EXPECT_FALSE(isHit({10, 0}));
  EXPECT_EQ(key, "");
  fight.Frame(0.1);
  // Time now stands at the area's end, which still counts as a hit. One frame later the first area
  // is gone and the second takes its turn.
  EXPECT_TRUE(isHit({2, 0}));
  fight.Frame(0.1);
  EXPECT_TRUE(isHit({10, 0}));
  Vec2 place;
  double offset, range;
  EXPECT_FALSE(map.TryGetSkillArea("first", place, offset, range));
  EXPECT_TRUE(map.TryGetSkillArea("second", place, offset, range));
  EXPECT_EQ(place, Vec2(10, 0));
}

TEST_F(WavesTest, SkillAreasHaveShapes) {
  const struct {
    AreaShape shape;
    double min, max, width, angle, offset;
    Vec2 target;
    bool touches;
  } cases[] = {
      {AreaShape::circle, 3, 5, 0, 0, 0, {1.5, 0}, false},  {AreaShape::circle, 3, 5, 0, 0, 0, {2.5, 0}, true},
      {AreaShape::circle, 3, 5, 0, 0, 0, {6, 0}, true},     {AreaShape::circle, 3, 5, 0, 0, 0, {6.5, 0}, false},
      {AreaShape::circle, 0, 1, 0, 0, 4, {0, 5}, true},     {AreaShape::rectangle, 0, 6, 1, 0, 0, {0, 6.5}, true},
      {AreaShape::rectangle, 0, 6, 1, 0, 0, {6, 0}, false}, {AreaShape::rectangle, 0, 6, 1, -90, 0, {6, 0}, true},
      {AreaShape::fan, 0, 6, 0, 90, 0, {3, 4}, true},       {AreaShape::fan, 0, 6, 0, 90, 0, {4, 3}, false},
      {AreaShape::none, 0, 6, 0, 0, 0, {0, 0}, false},
  };
  for (const auto& c : cases) {
    SkillArea area;
    area.areaShape = c.shape;
    area.areaMin = c.min;
    area.areaMax = c.max;
    area.width = c.width;
    area.angle = c.angle;
    area.offset = c.offset;
    // The pointer difference is the index of the row, which names the failing case.
    EXPECT_EQ(FieldMap::CheckSkillArea(area, {0, 1}, c.target, 1), c.touches) << &c - cases;
  }
}
