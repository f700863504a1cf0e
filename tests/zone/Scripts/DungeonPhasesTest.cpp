// The scripts for phases and events of dungeons, in a dungeon whose phase the test sets.
#include <gtest/gtest.h>

#include <cmath>

#include "base/ProjectDir.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/INpcScript.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Maps/FieldMap_Dungeon.h"
#include "zone/Scripting/DungeonMapExtensions.h"
#include "zone/Scripting/InterfacedScriptProvider.h"

using namespace ZoneServerLib;
using namespace DungeonMapExtensions;

namespace {

// Gives each test a dungeon in phase 1 with nothing counted, where steps are added and updated by
// hand.
struct DungeonPhasesTest : testing::Test {
  Tests::Stage stage{"test_field",
                     {std::make_shared<Modules::Basic::FileSystemProvider>(Format("{0}/content", ProjectDir)),
                      std::make_shared<Scripting::InterfacedScriptProvider>()}};
  std::shared_ptr<FieldMap> map;
  FieldMap_Dungeon* dungeon = nullptr;
  LogLines log;
  int32_t lastId = 700;

  DungeonPhasesTest() {
    stage.Engine.IsLocal(true);
    stage.Data.Add(R"xml(<idspace id="Dungeon"><category name="TestDungeon">
        <class ClassId="31" ClassName="phases" UpdateInterval="1" ZoneName="test_cave_zone" PlayTime="600" DungeonLevel="7"/>
      </category></idspace>)xml");
    stage.Data.Add(R"xml(<idspace id="DungeonEntranceInfo"><class ClassId="41" ClassName="phases"/></idspace>)xml");
    // The rows above must exist before this message names them. It is handled while the engine
    // runs, hence the frames before the map is looked up by the same 2001 and 7.
    stage.Engine.MockMQ()->SendMessage("FieldMapManager", "AddDungeon.phases.0-2001-7.1", Seq<ServerConfig::Redis::UserChoiceData>(empty));
    stage.Frame();
    stage.Frame();
    map = stage.Engine.FieldMapManager().TryGetByChannel(2001, 7);
    dungeon = map->AsDungeonMap().get();
    SetDungeonPhase(*dungeon, 1);
    SetDungeonCountPerPhase(*dungeon, 0);
  }

  // Makes a new row for each object; the number in the name keeps rows of one script apart. A step
  // may leave the map in an update, so take its handle before if it is needed afterwards.
  FieldObject& Add(std::string_view type, std::string_view script, std::string_view columns) {
    const std::string name = Format("{0}_{1}", script, ++lastId);
    stage.Data.Add(Format(
        R"(<idspace id="{0}" partial="true"><category name="Any"><class ClassId="{1}" ClassName="{2}" Script="{3}" {4}/></category></idspace>)",
        type, lastId, name, script, columns));
    const auto fo = stage.Make(type, name, {0, 0});
    map->Add(*fo, nullptr);
    return *fo;
  }
  // Calls the script directly with 1 as the elapsed time, so that numbers of updates can be
  // compared with the intervals and limits in the columns. The frame lets the map take in or drop
  // objects.
  void Update(FieldObject& step, int32_t times = 1) {
    for (int32_t i = 0; i < times; ++i) step.ScriptClass()->OnUpdate(1);
    stage.Frame();
  }
  // Matches the exact class name. A boss made by Add extends Wolf but is called NpcBase with a
  // number, so it isn't counted.
  Seq<Ptr<FieldObject>> Monsters(std::string_view className = "Wolf") {
    return map->GetFieldObjects([&](FieldObject& fo) { return fo.ClassName() == className; });
  }
};

TEST_F(DungeonPhasesTest, AModuleActsInItsPhaseAndEndsWithItsMonsters) {
  FieldObject& module = Add("StaticNpc", "MongenDungeonPhase",
                            R"(MonsterName="{Wolf}" PhaseGenCount="3" ActivePhase="2" GenRange="2" PhaseClearCheck="True")");
  Update(module);
  EXPECT_EQ(Monsters().size(), 0u);
  SetDungeonPhase(*dungeon, 2);
  Update(module, 2);
  ASSERT_EQ(Monsters().size(), 3u) << log.Take();
  EXPECT_EQ(Monsters()[0]->Level(), 7);
  // Each message counts as one dead monster, though none is killed here. The division gives 0, 0
  // and 1, so the phase count rises only with the third of three.
  for (int32_t dead = 1; dead <= 3; ++dead) {
    module.OnReceiveScriptMsg(Monsters()[0], ScriptMsg::dungeonPhaseCount);
    EXPECT_EQ(GetDungeonCountPerPhase(*dungeon), dead / 3);
  }
}

TEST_F(DungeonPhasesTest, MonstersComeInIntervals) {
  FieldObject& module =
      Add("StaticNpc", "MongenDungeonPhase",
          R"(MonsterName="{Wolf}" PhaseGenCount="2" ActivePhase="1" MongenType="Interval" GenInterval="3" PhaseClearCheck="True")");
  std::string counts;
  for (int32_t i = 0; i < 8; ++i) {
    Update(module);
    counts += Format("{0}", Monsters().size());
  }
  // With an interval of 3 the wait comes before the first wolf too: one is there at the third
  // update, two at the sixth.
  EXPECT_EQ(counts, "00111222") << log.Take();
}

TEST_F(DungeonPhasesTest, AnEventIsWonOnceAllItsMonstersAreDead) {
  stage.Data.Add(R"(<idspace id="Buff"><class ClassId="950" ClassName="Weak"/></idspace>)");
  FieldObject& boss = Add("Npc", "NpcBase", R"(Extend="Wolf")");
  boss.Set("IsRankDungeonBoss", true);
  FieldObject& controller =
      Add("StaticNpc", "RankDungeonEventController_AllKill",
          R"(EventType="AllKill" EventTime="30" EventNpcName="{test_boar}" EventObjBaseCount="3" EventBossBuff="Weak")");
  Update(controller, 51);
  const auto monsters = Monsters("test_boar");
  ASSERT_EQ(monsters.size(), 3u) << log.Take();
  // Raising the end count stands for a death; the boars themselves live on. Two of three aren't
  // enough for the buff. The third ends the event, which takes the boars away and sets the count
  // back to 0.
  for (int32_t i = 0; i < 3; ++i) {
    EXPECT_FALSE(boss.HasBuff("Weak"));
    RankDungeon_IncreaseEndCount(*dungeon);
    Update(controller);
  }
  EXPECT_TRUE(boss.HasBuff("Weak"));
  EXPECT_EQ(Monsters("test_boar").size(), 0u);
  EXPECT_EQ(map->GetInt("EventEndCount"), 0);
}

// It is logged once, and there is no event.
TEST_F(DungeonPhasesTest, EventsWithMisfitDataDoNotCome) {
  // The first row names no NPC, the second has a time of 0, and the type of the third isn't its
  // controller's. The row for SameTargetKill has an empty list of buffs, and the last names an
  // unknown NPC.
  for (const auto& [kind, columns] : std::initializer_list<std::pair<const char*, const char*>>{
           {"AllKill", R"(EventType="AllKill" EventTime="30")"},
           {"AllKill", R"(EventType="AllKill" EventTime="0" EventNpcName="{test_boar}")"},
           {"AllKill", R"(EventType="Kill" EventTime="30" EventNpcName="{test_boar}")"},
           {"TargetKill", R"(EventType="TargetKill" EventTime="30" EventNpcName="{test_boar}" EventObjBaseCount="5")"},
           {"SameTargetKill",
            R"(EventType="SameTargetKill" EventTime="30" EventNpcName="{test_boar}" EventObjBaseCount="5" EventBuffName="{}")"},
           {"CreateObject", R"(EventType="CreateObject" EventTime="30" EventNpcName="{nobody}")"}}) {
    log.Take();
    FieldObject& controller = Add("StaticNpc", Format("RankDungeonEventController_{0}", kind), columns);
    // Longer than the 51 updates after which a fitting event has come, so missing boars aren't
    // merely late, and an error repeated in each update would show.
    Update(controller, 60);
    const std::string lines = log.Take();
    EXPECT_EQ(lines.find("raise exception"), std::string::npos) << lines;
    const std::string start = Format("E RankDungeonEventController_{0}: ", kind);
    EXPECT_NE(lines.find(start), std::string::npos) << columns << lines;
    // Equal places mean a single error. They would also be equal if nothing were found, which the
    // check before this rules out.
    EXPECT_EQ(lines.find(start), lines.rfind(start)) << lines;
    EXPECT_EQ(Monsters("test_boar").size(), 0u);
  }
}

TEST_F(DungeonPhasesTest, WallsHurtOncePerUpdateAndOpen) {
  FieldObject& wall = Add("StaticNpc", "Wall_Phase", R"(DeactivatePhase="3" CollisionDamage="True")");
  FieldObject& boar = Add("Npc", "NpcBase", R"(Extend="Wolf")");
  const double before = boar.HP();
  // Two collisions without an update between them cost HP once: a twentieth, rounded down, so 250
  // HP would lose 12.
  for (int32_t i = 0; i < 2; ++i) wall.OnReceiveScriptMsg(&boar, ScriptMsg::collided);
  EXPECT_EQ(before - boar.HP(), std::floor(before * 0.05)) << log.Take();
  const int32_t handle = wall.Handle();
  // Phase 2 leaves the wall standing. Phase 4 opens it although phase 3 was skipped, so the wall
  // can't wait for exactly 3.
  for (const int32_t phase : {2, 4}) {
    SetDungeonPhase(*dungeon, phase);
    Update(wall);
    EXPECT_EQ(map->GetFieldObject(handle) != nullptr, phase < 3);
  }
}

// Each step, with the number of its reports in three updates with a player near it, and in another phase.
TEST_F(DungeonPhasesTest, StepsWaitForPlayers) {
  struct Case {
    const char *script, *columns;
    // reports is the phase count expected after three updates; phases is how far the phase itself
    // has moved on.
    int32_t reports, phases;
  };
  Tests::FakeClient& client = stage.AddPlayer({0, 0});
  FieldObject& player = client.Player();
  FieldMap* place = stage.Map.get();
  // place follows the player, since the next move has to remove him from the map he is on.
  const auto moveTo = [&](FieldMap& to) {
    place->Remove(player, false);
    client.State = Tests::FakeClient::ClientState::Loading;
    to.Add(player, nullptr);
    place = &to;
  };
  for (const auto& [script, columns, reports, phases] :
       std::initializer_list<Case>{{"MoveDungeonPhase", "", 1, 0},
                                   {"MovieDungeonPhase_Trigger_Single", "ActiveRange=\"4\"", 3, 0},
                                   {"MovieDungeonPhase_Trigger_Rank", "ActiveRange=\"4\"", 0, 1},
                                   {"OffMeshDungeonPhase", "DestPos=\"(3,0,2)\"", 1, 0}}) {
    // The step before left the dungeon in phase 9 and may have counted, so both start anew.
    SetDungeonPhase(*dungeon, 1);
    SetDungeonCountPerPhase(*dungeon, 0);
    FieldObject& step = Add("StaticNpc", script, Format("ActivePhase=\"1\" PhaseClearCheck=\"True\" {0}", columns));
    if (std::string_view(script) != "OffMeshDungeonPhase") Update(step);
    EXPECT_EQ(GetDungeonCountPerPhase(*dungeon), 0) << script;
    moveTo(*map);
    player.Position({0, 0});
    // A count of 1 means that a step reports once and is done, 3 that it reports in each update.
    // The trigger for Rank moves the phase on instead of counting.
    Update(step, 3);
    EXPECT_EQ(GetDungeonCountPerPhase(*dungeon), reports) << script << log.Take();
    EXPECT_EQ(GetDungeonPhase(*dungeon), 1 + phases) << script;
    SetDungeonPhase(*dungeon, 9);
    Update(step);
    EXPECT_EQ(GetDungeonCountPerPhase(*dungeon), reports) << script;
    moveTo(*stage.Map);
  }
}

TEST_F(DungeonPhasesTest, TimedModulesKeepTheirLimitAndTakeTheirMonstersAlong) {
  FieldObject& module = Add("StaticNpc", "MongenDungeonPhase_TimeLimit",
                            R"(MonsterName="{Wolf,test_boar}" ActivePhase="1" PhaseGenTimeLimit="3" PhaseClearCheck="True" GenRange="2")");
  Update(module, 3);
  // One monster for each of three updates. The kinds are added up, as the columns don't say how
  // many of each come.
  EXPECT_EQ(Monsters().size() + Monsters("test_boar").size(), 3u) << log.Take();
  Update(module, 2);
  EXPECT_EQ(Monsters().size() + Monsters("test_boar").size(), 0u);
  EXPECT_EQ(GetDungeonCountPerPhase(*dungeon), 2);
}

TEST_F(DungeonPhasesTest, TargetsBearTheMarkOfTheBoss) {
  stage.Data.Add(R"(<idspace id="Buff"><class ClassId="950" ClassName="Weak"/><class ClassId="951" ClassName="Sun"/>
      <class ClassId="952" ClassName="Moon"/></idspace>)");
  FieldObject& boss = Add("Npc", "NpcBase", R"(Extend="Wolf")");
  boss.Set("IsRankDungeonBoss", true);
  FieldObject& controller = Add("StaticNpc", "RankDungeonEventController_SameTargetKill",
                                R"(EventType="SameTargetKill" EventTime="30" EventNpcName="{test_boar}" EventObjBaseCount="5"
                                   EventBossBuff="Weak" EventBuffName="{Sun,Moon}")");
  Update(controller, 51);
  // The script picks one of the two marks, so the test reads which. A boss with neither would fail
  // the next check.
  const char* mark = boss.HasBuff("Sun") ? "Sun" : "Moon";
  EXPECT_TRUE(boss.HasBuff(mark));
  int32_t targets = 0;
  // Adds 1 for a match. Five boars share two marks, so the boss's mark is on 2 or on 3 of them.
  for (const auto& fo : Monsters("test_boar")) targets += fo->GetString("SelfEventBuff") == mark;
  EXPECT_TRUE(targets == 2 || targets == 3) << targets << log.Take();
  // The marked boars are enough: 2 or 3 deaths end the event, not five.
  RankDungeon_SetEndCount(*dungeon, targets);
  Update(controller);
  EXPECT_TRUE(boss.HasBuff("Weak"));
  EXPECT_FALSE(boss.HasBuff(mark));
}

}  // namespace
