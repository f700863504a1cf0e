// Static NPCs: their answers to clicks, and their effects on players.
#include <gtest/gtest.h>

#include "data/IES/IESTable.h"
#include "data/IES/IESTableManager.h"
#include "navigation/Meshwalk/GridMesh.h"
#include "tests/support/Fight.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "tests/zone/FakeQuests.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Quest.h"
#include "wire/Packet/Message/Social.h"
#include "wire/Packet/Message/World.h"
#include "zone/Combat/BuffInstance.h"
#include "zone/Combat/FocTaskScheduler.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Messages/ScriptMessages.h"
#include "zone/Contracts/MoreLinq.h"

using namespace ZoneServerLib;
using namespace Packet::Message;

namespace {

struct StaticNpcTest : testing::Test {
  Tests::Fight stage;
  FieldObject& player = stage.Player;
  // Stands in for the player's own quest component. Tests set Steps and Completed to choose how
  // far the player is, and Take returns the calls heard since the last Take. It must be declared
  // after stage and player, because its initializer uses them.
  FakeMainQuests& quests = Tests::Replace<FocQuestMain, FakeMainQuests>(player);
  // Counter for the ClassIds that Add hands out. Tests also build names from it: the first name is
  // npc100, its two rows take 101 and 102, and the next name is npc102.
  int32_t rows = 100;

  StaticNpcTest() {
    stage.Data.Add(R"(<idspace id="DIALOG"><class ClassId="901" ClassName="ask"/><class ClassId="902" ClassName="tell" ChoiceBuffName="AttackUp"/>
      <class ClassId="903" ClassName="last"/><class ClassId="904" ClassName="siaul_est_npc1_JumpTaskTalk"/>
      <class ClassId="905" ClassName="hello"/>
      <class ClassId="907" ClassName="siaul_west_swapbox"/><class ClassId="908" ClassName="npc_5vs5_pvp_test"/>
      <class ClassId="909" ClassName="npc_pve_test"/><class ClassId="910" ClassName="npc_pve_test_monchoice"/>
      <class ClassId="911" ClassName="npc_pve_test_episode1"/><class ClassId="912" ClassName="QuestComplete_Error_1"/></idspace>)");
    stage.Data.Add(R"(<idspace id="Quest"><class ClassId="901" ClassName="me02_30" MainQuest="true"/>
      <class ClassId="902" ClassName="me02_180" MainQuest="true"/><class ClassId="903" ClassName="sub03_40" MainQuest="true"/></idspace>)");
    stage.Data.Add(R"(<idspace id="NoticeMsg"><class ClassId="901" ClassName="greeting" StaticNpcName="{greeter}"/>
      <class ClassId="902" ClassName="Dungeon_GimmickBuff_Already"/><class ClassId="903" ClassName="TeamBattle_1" ArgsCount="1"/>
      <class ClassId="904" ClassName="TeamBattle_3"/><class ClassId="905" ClassName="BossBattle_1" ArgsCount="1"/>
      <class ClassId="906" ClassName="BossBattle_9" ArgsCount="1"/><class ClassId="907" ClassName="BossBattle_11" ArgsCount="1"/></idspace>)");
    stage.Data.Add(R"(<idspace id="DialogExtend"><class ClassId="901" ClassName="siaul_out_obj1" PreQuestDialog="{hello}"/></idspace>)");
  }

  FieldObject& Add(const Str& name, std::string_view script, std::string_view properties = "", Vec2 place = {1, 0}) {
    // An NPC without a row here gets one with the dialogue hello, which is what a plain click then
    // shows. The doubled braces are Format's way to write single ones, so the row holds {hello}.
    if (!IES::IESTableManager::GetClass("DialogExtend", name))
      stage.Data.Add(Format(R"(<idspace id="DialogExtend" partial="true"><class ClassId="{0}" ClassName="{1}" PreQuestDialog="{{hello}}"/></idspace>)",
                            ++rows, name));
    // The properties are pasted into the tag as they are, so they must be well-formed XML
    // attributes.
    stage.Data.Add(Format(R"(<idspace id="StaticNpc" partial="true"><category name="StaticNPC">
        <class ClassId="{0}" ClassName="{1}" Script="{2}" Faction="Neutral" {3}/></category></idspace>)",
                          ++rows, name, script, properties));
    return stage.Add("StaticNpc", name, place);
  }
  // The dialogues that the player is shown after a click if it gives those answers in turn: "ask tell ".
  std::string Talk(FieldObject& npc, std::initializer_list<const char*> answers = {}, int32_t quest = 0) {
    // Clicks once, then alternates between running the stage and answering what was shown. The
    // dialogue names are collected in order, each followed by a space.
    InteractionMessage click;
    click.TargetCurrQuestId = quest;
    npc.OnReceiveScriptMsg(&player, ScriptMsg::click, &click);
    std::string shown;
    auto answer = answers.begin();
    while (true) {
      stage.Run(0.5);
      const auto dialogs = stage.Client.Take<PKS_ZC_DIALOGByName>();
      // The talk is over at the first half second without a new dialogue. A script that reopened
      // its dialogue after every answer would keep this loop going forever.
      if (dialogs.empty()) return shown;
      for (const auto& dialog : dialogs) {
        shown += Format("{0} ", dialog.dialogName);
        // The handle ties the answer to the dialogue that waits for it. Once the given answers are
        // used up, each further dialogue gets dialog_end.
        player.Tasks()->Signal(answer != answers.end() ? *answer++ : "dialog_end", dialog.dialogHandle);
      }
    }
  }
  // Taking the notices also removes them, so a call whose result is ignored clears the earlier
  // ones before a step that counts.
  int32_t Notices() { return static_cast<int32_t>(stage.Client.Take<PKS_ZC_NPC_NOTICE>().size()); }
};

TEST_F(StaticNpcTest, Conversations) {
  // In each case, dialogs fills the NPC's ClickDialog list, shown is the exact text from Talk, and
  // quests is a part of what the quest component must hear. With ask as the only dialogue,
  // dadidura_fortune shows nothing, while statue_zemina_normal still shows it.
  const struct {
    const char *script, *dialogs;
    std::initializer_list<const char*> answers;
    const char *shown, *quests;
  } cases[] = {
      {"no_react", "ask", {}, "hello ", ""},
      {"dadidura_fortune", "ask,tell,last", {"1"}, "ask tell ", ""},
      {"dadidura_fortune", "ask,tell", {"1"}, "ask tell ", ""},
      {"dadidura_fortune", "ask,tell", {"2"}, "ask ", ""},
      {"dadidura_fortune", "ask", {"1"}, "", ""},
      {"statue_zemina_normal", "ask,tell", {"1"}, "ask tell ", ""},
      {"statue_zemina_normal", "ask", {"1"}, "ask ", ""},
      {"dungeon_rule_board", "ask", {"2"}, "ask d_cooperation_rule_board_2 ", ""},
      {"siaul_est_npc1", "ask,tell", {"1"}, "tell hello ", "complete_progressChecker:me02_30"},
      {"siaul_est_npc1", "ask,tell", {"2", "1"}, "tell siaul_est_npc1_JumpTaskTalk hello ", ""},
      {"siaul_est_npc1", "ask,tell", {"2", "2"}, "tell siaul_est_npc1_JumpTaskTalk hello ", "me02_180"},
      {"siaul_out_npc1", "ask,tell", {"1"}, "hello ", ""},
  };
  // Quest 901 is me02_30, the one that siaul_est_npc1 completes on the answer 1.
  quests.Steps = {901};
  for (const auto& each : cases) {
    FieldObject& npc = Add(Format("npc{0}", rows), each.script, Format(R"(ClickDialog="{{{0}}}")", each.dialogs));
    // Drops what was heard before the click, so that only this talk is judged.
    quests.Take();
    EXPECT_EQ(Talk(npc, each.answers), each.shown) << each.script;
    const std::string heard = quests.Take();
    // With nothing expected, the search is for "rogress", which finds both progress and Progress.
    if (*each.quests) EXPECT_NE(heard.find(each.quests), std::string::npos) << heard;
    else EXPECT_EQ(heard.find("rogress"), std::string::npos) << heard;
  }
}

TEST_F(StaticNpcTest, OnlyPlayersClick) {
  FieldObject& gate = Add("gate", "warp_zone", R"(DestZone="test_field" DestPosX="-20" DestPosZ="-20")");
  InteractionMessage click;
  gate.OnReceiveScriptMsg(&stage.Wolf, ScriptMsg::click, &click);
  // A click without its message must do nothing either, even when it comes from a player.
  gate.OnReceiveScriptMsg(&player, ScriptMsg::click);
  stage.Run(0.5);
  EXPECT_EQ(player.Position(), Vec2(0, 0));
  Talk(gate);
  // Only this click came from a player with a message, so the move is due to it. The check leaves
  // open where the player lands.
  EXPECT_NE(player.Position(), Vec2(0, 0));
}

TEST_F(StaticNpcTest, SomeGatesWantAQuestDone) {
  stage.Data.Add(R"(<idspace id="Zone" partial="true"><class ClassId="901" ClassName="beyond" PrecedeQuest="{me02_30}"/></idspace>)");
  LogLines log;
  // Without a DestZone the gate shows no dialogue and logs exactly one error.
  FieldObject& nowhere = Add("nowhere", "warp_ban", R"(DestPosX="5" DestPosZ="5")");
  EXPECT_EQ(Talk(nowhere), "");
  EXPECT_EQ(log.Take(), "E : warp_ban - warp npc has no dest zone\n");
  FieldObject& gate = Add("gate", "warp_ban", R"(DestZone="beyond" DestPosX="5" DestPosZ="5" ClickDialog="{ask}")");
  // The zone beyond asks for me02_30. Until that quest is completed the gate answers with its
  // ClickDialog, and afterwards no dialogue comes up.
  EXPECT_EQ(Talk(gate), "ask ");
  quests.Completed = {901};
  EXPECT_EQ(Talk(gate), "");
}

// Lands lie around their middle. Whoever comes out of a gate finds his companions behind him, not in his way.
TEST(Gates, OpenTowardsTheirLand) {
  const Tests::ContentTables tables;
  int gates = 0;
  for (const auto& row : IES::IESTableManager::GetTable("StaticNpc")->Rows()) {
    if (!row->GetStringOrDefault("Script").view().starts_with("warp_") || !row->ContainsKey("DestPosX")) continue;
    const Vec2 place(row->GetOrDefault("DestPosX"), row->GetOrDefault("DestPosZ"));
    // Dot product of the look direction at the arrival point and the direction from there to the
    // origin. Arriving at (10, 0), a look of (-1, 0) gives 1 and passes, while a look of (0, 1)
    // gives 0 and fails. For a look direction of length one, the limit of 0.5 allows less than 60
    // degrees to either side.
    EXPECT_GT(MoreLinq::GetDirOrDefault(*row, "LookDir") * (Vec2() - place).Normalize(), 0.5) << row->ClassName().view();
    ++gates;
  }
  // Without this count the test would also pass if no row matched the filter.
  EXPECT_GT(gates, 5);
}

TEST_F(StaticNpcTest, ALinkThrowsOncePerVisit) {
  // The raw string needs its own delimiter x, because the closing bracket and quote of
  // DestPosition would otherwise end it.
  stage.Data.Add(R"x(<idspace id="test_field" partial="true"><category name="Link">
      <class ClassId="901" ClassName="far_end" class_group="across" DestPosition="(15,0,15)"/></category></idspace>)x");
  // The link stands at Add's default place (1, 0) with a range of 3, so (0, 0) is inside it and
  // (-10, 0) is outside.
  Add("link", "offmesh_move", R"(Range="3" DestOffMeshLink="{across}" LookDir="0" UpdateInterval="0.1")");
  const auto isThrown = [&](Vec2 place) {
    player.SetPosition(place);
    stage.Run(0.5);
    // A throw is recognised by the fade sent to the client. Taking the packets also clears them
    // for the next step.
    return !stage.Client.Take<PKS_ZC_FADE_IN_OUT>().empty();
  };
  EXPECT_TRUE(isThrown({0, 0}));
  EXPECT_FALSE(isThrown({-10, 0}));
  // The step outside ended the first visit, so the link throws again.
  EXPECT_TRUE(isThrown({0, 0}));
}

TEST_F(StaticNpcTest, RareMonstersComeBetweenTwoDates) {
  const auto wolves = [&] { return stage.Map->GetFieldObjectsCount([](FieldObject& fo) { return fo.ClassName() == "Wolf"; }); };
  // The first two cases only fit a stage clock between the end of 2023 and the start of February
  // 2024. The case that brings wolves has to stay last, because they remain on the map and would
  // raise the count for any case after it.
  const struct {
    const char *start, *close;
    int32_t wolves;
  } cases[] = {
      {"2023-12-01 00:00:00", "2023-12-31 00:00:00", 1},  // over
      {"2024-02-01 00:00:00", "2024-03-01 00:00:00", 1},
      {"", "2024-03-01 00:00:00", 1},
      {"2023-12-01 00:00:00", "2024-03-01 00:00:00", 3},  // one is there already
  };
  for (const auto& each : cases) {
    FieldObject& trigger = Add(Format("trigger{0}", rows), "RareMonsterEventTrigger",
                               Format(R"(StartDateTime="{0}" CloseDateTime="{1}" MonsterName="Wolf" GenRange="3" MongenCount="3"
                                 MongenInterval="5" MaxGenCount="1" UpdateInterval="0.2")",
                                      each.start, each.close));
    stage.Run(2);
    EXPECT_EQ(wolves(), each.wolves) << each.start;
    // Compares a number with a truth value: the total is 1 after the open period and 0 otherwise.
    // It counts groups and not wolves, since two came for that 1.
    EXPECT_EQ(trigger.GetInt("TotalGenCount"), each.wolves > 1) << each.start;
  }
}

TEST_F(StaticNpcTest, AClickMayCompleteAQuest) {
  struct Triggered : FakeMainQuests {
    // Offers whatever quest the click names. For the id 0 there is no row, so the NPC falls back
    // to its usual hello.
    Ptr<IESClass> GetCompletableTriggerQuest(std::string_view, std::string_view, int32_t id) override {
      return IES::IESTableManager::GetClass("Quest", id);
    }
  };
  // From here on the player's quest component is this one, so the test must set and read triggered
  // and not the fixture's quests.
  auto& triggered = Tests::Replace<FocQuestMain, Triggered>(player);
  stage.Data.Add(R"(<idspace id="Quest" partial="true">
      <class ClassId="910" ClassName="errand" MainQuest="true" StartDialog="tell"/>
      <class ClassId="911" ClassName="for_warriors" MainQuest="true" StartDialog_Job="{Warrior:last}"/></idspace>)");
  FieldObject& npc = Add("villager", "no_react");
  const struct {
    int32_t quest;
    bool hasItems;
    const char* shown;
    bool isDone;
  } cases[] = {{910, true, "tell ", true}, {911, true, "last ", true}, {910, false, "QuestComplete_Error_1 ", false}, {0, true, "hello ", false}};
  // Quest 910 has one start dialogue for everybody, while 911 picks last by the player's job,
  // Warrior. Without the items, 910 shows the error dialogue and the NPC isn't notified.
  for (const auto& each : cases) {
    triggered.Held.clear();
    if (each.hasItems) triggered.Held = {910, 911};
    triggered.Take();
    EXPECT_EQ(Talk(npc, {}, each.quest), each.shown);
    EXPECT_EQ(triggered.Take().find("NotifyTriggerNpc") != std::string::npos, each.isDone) << each.shown;
  }
}

TEST_F(StaticNpcTest, PlayersWakeMonstersOutsideTheClient) {
  FieldObject& trigger = Add("lair", "MongenTrigger_LocalField",
                             R"(MonsterName="Wolf" ActiveRange="5" MonsterLevel="3" MonsterGenCount="2" UpdateInterval="0.2")");
  trigger.Faction("Law");
  player.Faction("Law");
  const auto wolves = [&] { return stage.Map->GetFieldObjectsCount([](FieldObject& fo) { return fo.ClassName() == "Wolf"; }); };
  // While the engine is local the trigger stays idle, although the player stands well within its
  // range of 5. The one wolf counted is the stage's own.
  stage.Engine.IsLocal(true);
  stage.Run(1);
  EXPECT_EQ(wolves(), 1);
  stage.Engine.IsLocal(false);
  stage.Run(5);
  // The stage's wolf and the two of MonsterGenCount.
  EXPECT_EQ(wolves(), 3);
}

TEST_F(StaticNpcTest, SomeObjectsDoNotLast) {
  stage.Data.Add(R"(<idspace id="Buff" partial="true"><class ClassId="901" ClassName="RankDungeon_Helgasercle_Buff" Extend="AttackUp"/></idspace>)");
  const auto isThere = [&](const char* name) {
    return stage.Map->GetFieldObjectsCount([&](FieldObject& fo) { return fo.ClassName() == name; }) > 0;
  };
  Add("totem", "BossCardObj_BubeTotem", R"(LifeTime="3" UpdateInterval="1")");
  // The lifetime of 3 lies between the two checks, at 2.5 and at 5.
  stage.Run(2.5);
  EXPECT_TRUE(isThere("totem"));
  stage.Run(2.5);
  EXPECT_FALSE(isThere("totem"));
  // Each gift vanishes once it has been taken and raises the same buff by one level, so the second
  // finds it at 1 and leaves it at 2.
  for (const int32_t level : {1, 2}) {
    const Str name = Format("gift{0}", level);
    Add(name, "EventObject_RankDungeon_Helgasercle", R"(UpdateInterval="0.1")");
    stage.Run(0.5);
    EXPECT_FALSE(isThere(name.c_str()));
    EXPECT_EQ(player.FindBuff("RankDungeon_Helgasercle_Buff")->Level(), level);
  }
}

TEST_F(StaticNpcTest, GreetsOnceUntilAllHaveLeft) {
  // The name matters: the greeting row in NoticeMsg refers to the NPC as greeter.
  Add("greeter", "common_speech", R"(UpdateInterval="0.1")");
  Notices();
  // Each step lasts ten updates, so a single notice means that the greeting isn't repeated. Moving
  // to (0.5, 0) stays in reach, (15, 0) leaves it, and only the return earns a second greeting.
  const struct {
    Vec2 place;
    int32_t notices;
  } steps[] = {{{0, 0}, 1}, {{0.5, 0}, 0}, {{15, 0}, 0}, {{0, 0}, 1}};
  for (const auto& step : steps) {
    player.SetPosition(step.place);
    stage.Run(1);
    EXPECT_EQ(Notices(), step.notices) << step.place.X;
  }
}

TEST_F(StaticNpcTest, QuestMonstersComeInOneGroupAtATime) {
  stage.Data.Add(R"(<idspace id="Npc" partial="true"><category name="Monster">
      <class ClassId="101" ClassName="jukopus_siaulai_out" Extend="Wolf"/></category></idspace>)");
  // Moves the test to a ground from -100 to 100 on both axes. The old map is kept in small,
  // because the player must be taken off it before joining the new one.
  const auto small = std::exchange(stage.Map, stage.MakeMap("test_field", 1, Meshwalk::MakeGroundMesh({-100, -100, 100, 100}, {})));
  small->Remove(player, false);
  stage.Client.State = ClientState::Loading;
  stage.Map->Add(player, nullptr);
  FieldObject& npc = Add("siaul_out_obj1", "f_zarododu_basic");
  const auto monsters = [&] {
    return stage.Map->GetFieldObjectsCount([](FieldObject& fo) { return fo.ClassName() == "jukopus_siaulai_out"; });
  };
  Talk(npc);
  // Without a step of the quest sub03_40, which is 903, a click brings no monsters.
  EXPECT_EQ(monsters(), 0);
  quests.Steps = {903};
  Talk(npc);
  // The size of a group is left to the script. Later clicks are compared with this first one.
  const int32_t group = monsters();
  EXPECT_GT(group, 0);
  Talk(npc);
  EXPECT_EQ(monsters(), group);
  for (const auto& fo : stage.Map->GetFieldObjects())
    if (fo->ClassName() == "jukopus_siaulai_out") fo->Suicide();
  // The dead need time to leave the map, or they would still be counted with the next group.
  stage.Run(1);
  Talk(npc);
  EXPECT_EQ(monsters(), group);
}

TEST_F(StaticNpcTest, ABoardGivesOneBuff) {
  FieldObject& board = Add("board", "RandomAddBuffBoard", R"(ClickDialog="{ask,last,tell}")");
  // The answer is an index into ClickDialog, where 0 is the question itself. So 1 picks last,
  // which has no buff, 2 picks tell with its AttackUp, and -1, 3 and cancel pick nothing.
  for (const char* answer : {"cancel", "-1", "3", "0", "1"}) {
    EXPECT_EQ(Talk(board, {answer}), "ask ");
    EXPECT_FALSE(player.HasBuff("AttackUp")) << answer;
  }
  Talk(board, {"2"});
  EXPECT_TRUE(player.HasBuff("AttackUp"));
  Notices();
  // Whoever has the buff gets a notice instead of the question.
  EXPECT_EQ(Talk(board, {"2"}), "");
  EXPECT_EQ(Notices(), 1);
}

TEST_F(StaticNpcTest, TeamsOfATestBattle) {
  FieldObject& menu = Add("menu", "npc_5vs5_pvp_test");
  Notices();
  Talk(menu, {"1"});
  // A place holds the handle of its player, and 0 means that it is free.
  EXPECT_EQ(menu.GetInt("BlueTeam1"), player.Handle());
  EXPECT_EQ(Notices(), 1);
  Talk(menu, {"2"});  // the player has a place already
  EXPECT_EQ(menu.GetInt("RedTeam1"), 0);
  EXPECT_EQ(Notices(), 0);
  Talk(menu, {"4"});
  // The answer 4 gives the place back.
  EXPECT_EQ(menu.GetInt("BlueTeam1"), 0);
  Talk(menu, {"3"});
  EXPECT_EQ(stage.Map->GetInt("PVPSequence"), 1);
  // After the start by answer 3 the menu no longer opens.
  EXPECT_EQ(Talk(menu), "");
}

TEST_F(StaticNpcTest, ABossOfTheirChoice) {
  stage.Data.Add(R"(<idspace id="Npc" partial="true"><category name="Monster">
      <class ClassId="101" ClassName="woodspirit_questdungeon_zarododu" Extend="Wolf" MaxHPFix="10"/></category></idspace>)");
  FieldObject& menu = Add("menu", "npc_pve_test");
  EXPECT_EQ(Talk(menu, {"2"}), "npc_pve_test ");  // not yet in the party
  EXPECT_EQ(Talk(menu, {"1"}), "npc_pve_test ");
  // The answers lead through the menus: 2 opens the choice of monsters, 1 the first episode and 2
  // picks the boss. Then the first menu returns and is closed by dialog_end.
  EXPECT_EQ(Talk(menu, {"2", "1", "2"}), "npc_pve_test npc_pve_test_monchoice npc_pve_test_episode1 npc_pve_test ");
  const auto boss = stage.Map->GetFieldObject(menu.GetInt("MonHandle"));
  ASSERT_TRUE(boss);
  EXPECT_EQ(boss->ClassName(), "woodspirit_questdungeon_zarododu");
  // The row's 10 has been raised to somewhere from 40 to 50, and the HP must be filled up to the
  // new maximum.
  EXPECT_NEAR(boss->Get("MaxHPFix"), 45, 5);
  EXPECT_EQ(boss->HP(), boss->MaxHP());
  Talk(menu, {"4"});
  // The answer 4 makes the menu forget its boss.
  EXPECT_EQ(menu.GetInt("MonHandle"), 0);
}

}  // namespace
