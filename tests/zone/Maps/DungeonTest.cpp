/*
 * Runs dungeon maps through their whole life: made by a message, waiting for players, running
 * under a script, ending won or failed, and closing. In the fixture, Open sends the message, Enter
 * moves a player in, and Run advances the stage's time in half seconds. Results are read from the
 * calls that the fake service noted, the packets a client received and the diary of the probe
 * script. Reading calls or packets empties them, so the checks depend on their order. Later tests
 * use the game's own scripts in place of the probe.
 */
#include <gtest/gtest.h>

#include "base/ProjectDir.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "tests/zone/FakeService.h"
#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/Result.h"
#include "wire/Packet/Message/Shop.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Combat/FocBuffInventory.h"
#include "zone/Contracts/Messages/HitMessage.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/IDungeonMapScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Maps/FieldMapManager.h"
#include "zone/Maps/FieldMap_Dungeon.h"
#include "zone/Objects/FieldObjectTravel.h"
#include "zone/Scripting/InterfacedScriptProvider.h"
#include "zone/Scripting/ScriptProxy.h"
#include "zone/Scripting/ScriptUtil.h"
#include "zone/Scripts/UseSkill.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using ServerConfig::Redis::UserChoiceData;
using Tests::FakeClient;
using Tests::Stage;
using DungeonState = FieldMap_Dungeon::DungeonState;

namespace {

// Notes its calls, and runs the test's action in its next update.
std::string diary;
// The engine makes the script by its name from the table, so a test can't hand it anything; these
// globals connect the two. The fixture clears diary but not plan.
Func<void(FieldMap_Dungeon&)> plan;
struct DungeonProbe : Scripting::IDungeonMapScript {
  void OnStart(Ptr<FieldMap_Dungeon>) override { diary += "start "; }
  void OnUpdate(Ptr<FieldMap> self, double) override {
    // Takes the action out before running it, so it runs once although updates go on.
    if (const auto action = std::exchange(plan, {})) action(*self->AsDungeonMap());
  }
  void OnEnd(Ptr<FieldMap_Dungeon> self, DungeonClearReason reason) override {
    diary += Format("end {0} ", reason);
    // The raid's row alone is cleared from its own end. The 55 passed here turns up again in the
    // service's call.
    if (self->DungeonClass()->ClassName() == "probe_raid") self->ClearDungeon(reason, 55, false);
  }
};
SCRIPT(DungeonProbe);

struct DungeonTest : testing::Test {
  std::shared_ptr<FakeService> service = std::make_shared<FakeService>();
  // The service goes into the stage as one of its modules, so it has to be declared first: members
  // are initialized in the order of their declaration.
  Stage stage{"test_field",
              {service, std::make_shared<Modules::Basic::FileSystemProvider>(Format("{0}/content", ProjectDir)),
               std::make_shared<Scripting::InterfacedScriptProvider>()}};
  FieldMapManager& maps = stage.Engine.FieldMapManager();
  std::shared_ptr<FieldMap> map;

  // The rows share a map, an update interval of 1 and a PlayTime of 60 seconds. They differ in
  // category, ClearType and IsQuest, and the tests tell their ends apart by the calls to the
  // service.
  DungeonTest() {
    stage.Engine.IsLocal(true);
    diary.clear();
    stage.Data.Add(R"xml(<idspace id="Dungeon">
      <category name="TestDungeon">
        <class ClassId="11" ClassName="probe" Script="DungeonProbe" UpdateInterval="1" ZoneName="test_cave_zone" PlayTime="60" DungeonReward="test_reward"/>
        <class ClassId="14" ClassName="probe_war" Script="DungeonProbe" UpdateInterval="1" ZoneName="test_cave_zone" PlayTime="60" ClearType="SanctumWar"/>
      </category>
      <category name="RankingDungeon">
        <class ClassId="12" ClassName="probe_raid" Script="DungeonProbe" UpdateInterval="1" ZoneName="test_cave_zone" PlayTime="60" ClearType="Raid"/>
      </category>
      <category name="QuestDungeon">
        <class ClassId="13" ClassName="probe_quest" Script="DungeonProbe" UpdateInterval="1" ZoneName="test_cave_zone" PlayTime="60" IsQuest="true" ExitZone="test_field"/>
      </category>
    </idspace>)xml");
    stage.Data.Add(R"xml(<idspace id="DungeonEntranceInfo"><class ClassId="21" ClassName="probe"/></idspace>)xml");
  }

  // A dungeon for the choices of these players; with "+" the player is a host.
  FieldMap_Dungeon& Open(const Str& name, std::initializer_list<std::string_view> players = {}) {
    Seq<UserChoiceData> choices{empty};
    // "Host+" gives the name Host and true. Without a plus, find returns npos and substr keeps the
    // whole name.
    for (const auto player : players) choices.Add({"", player.substr(0, player.find('+')), player.ends_with('+'), false, false});
    // The field 0-2001-7 carries the 2001 and 7 by which the dungeon is looked up below. The name
    // needs a row in the tables: without one no map is made, and the return would dereference a
    // null pointer.
    stage.Engine.MockMQ()->SendMessage("FieldMapManager", Format("AddDungeon.{0}.0-2001-7.1", name), choices);
    stage.Frame();
    map = maps.TryGetByChannel(2001, 7);
    return static_cast<FieldMap_Dungeon&>(*map);
  }
  // Moves a new player from the stage's first map to the dungeon. The fake service is set before
  // that, so the calls on entering are noted. To count as host or guest, the player needs the name
  // used in the choices.
  FakeClient& Enter(const Str& name = "Solo") {
    auto& client = stage.AddPlayer();
    client.Zone->PersistencyClient(service.get());
    stage.Map->Remove(client.Player(), false);
    client.State = FakeClient::ClientState::Loading;
    client.Player().Set("Name", name);
    client.Player().Set("HP", 1);
    map->Add(client.Player(), nullptr);
    return client;
  }
  void Run(double seconds) { stage.Run(seconds, 0.5); }
  // Runs the action in the dungeon's next update.
  void Do(const Func<void(FieldMap_Dungeon&)>& action) {
    plan = action;
    // One second covers the script's UpdateInterval of 1, so the action has been carried out when
    // Do returns, provided that the dungeon updates its script.
    Run(1);
  }
  // "START_INFO 0": the sequences that the client was sent.
  static std::string Shown(FakeClient& client) {
    std::string text;
    // Takes out all packets, so kinds that aren't listed below are dropped too, and a second call
    // shows just what's new.
    for (const auto& packet : std::exchange(client.Received, {})) {
      if (const auto* step = dynamic_cast<const PKS_ZC_SEQUENCE_DUNGEON*>(packet.get())) text += Format("{0} ", step->sequence);
      for (const std::string_view name : {"START_DUNGEON", "WAIT_USER_DUNGEON", "DUNGEON_REWARD", "DUNGEON_ALERT", "SANCTUMWAR_RESULT"})
        if (packet->ToString().view() == "PKS_ZC_" + std::string(name)) (text += name) += ' ';
      if (const auto* exit = dynamic_cast<const PKS_ZC_EXIT_DUNGEON_ZONE*>(packet.get()))
        text += Format("exit {0} ", exit->QuestDungeonCleared);
      if (const auto* rank = dynamic_cast<const PKS_ZC_RANK_DUNGEON_REWARD*>(packet.get())) text += Format("rank {0} ", rank->hasToWinPose);
    }
    return text;
  }
};

}  // namespace

TEST_F(DungeonTest, IsMadeByMessageAndWaitedFor) {
  LogLines log;
  // Both are asked for before a dungeon exists; further down the first is resolved and the second
  // rejected.
  const auto wait = maps.GetOrWaitFieldMap("0-2001-7"), missing = maps.GetOrWaitFieldMap("0-2001-8");
  // The messages are another command, an unknown dungeon, a code of two parts, an empty code and
  // one with missing fields. The last throws within the frame, which logs it, and later messages
  // still work.
  for (const auto& [message, error] : std::initializer_list<std::pair<const char*, const char*>>{
           {"Something.probe.0-2001-7.1", ""},
           {"AddDungeon.nothing.0-2001-7.1", "E AddDungeonInstance: not found dungeon - nothing\n"},
           {"AddDungeon.probe.0-2001.1", "E FieldMapManager: channelCode is wrong value : 0-2001\n"},
           {"AddDungeon.probe..1", "E FieldMapManager: channelCode is null or empty\n"},
           {"AddDungeon.probe", "E GameEngine: UpdateFrame occur exception.\n\"AddDungeon.probe\" lacks a field.\n"}}) {
    stage.Engine.MockMQ()->SendMessage("FieldMapManager", message);
    stage.Frame();
    EXPECT_EQ(log.Take(), error);
  }
  EXPECT_TRUE(maps.Maps().empty());
  Open("probe");
  // Making the map doesn't settle the promise yet; that happens in the next frame.
  EXPECT_TRUE(wait.IsPending());
  stage.Frame();
  EXPECT_EQ(wait.Value(), map);

  // A player whose program takes long to load may still enter; later the dungeon closes.
  Run(90);
  // The PlayTime of 60 is over, but it doesn't count while nobody has entered. The dungeon gives
  // up between 90 and 105 seconds.
  EXPECT_EQ(maps.RemoveUnusedMaps(1001), 0);
  EXPECT_EQ(maps.Maps().size(), 1u);
  EXPECT_TRUE(missing.IsPending());
  Run(15);
  EXPECT_TRUE(maps.Maps().empty());
  EXPECT_TRUE(missing.IsRejected());
}

TEST_F(DungeonTest, RewardsEachMemberOnce) {
  auto& dungeon = Open("probe");
  Run(5);
  // It stays Waiting while nobody is there. The first player makes it Ready, and five seconds
  // later it's Running.
  EXPECT_EQ(dungeon.State(), DungeonState::Waiting);
  auto& client = Enter();
  Run(1);
  EXPECT_EQ(dungeon.State(), DungeonState::Ready);
  Run(5);
  EXPECT_EQ(dungeon.State(), DungeonState::Running);
  EXPECT_EQ(std::exchange(diary, ""), "start ");
  EXPECT_EQ(Shown(client), "START_DUNGEON ");

  Run(20);
  Do([](FieldMap_Dungeon& self) {
    self.ClearDungeon();
    // Without effect: the dungeon is over with the first call, and the service hears of one end.
    self.ClearDungeon(DungeonClearReason::BossKill);
  });
  EXPECT_EQ(dungeon.State(), DungeonState::End);
  EXPECT_EQ(service->Take(), "end 11 22 3 ");
  Shown(client);
  client.Player().HP(0);  // of poison, perhaps
  // A death after the win changes neither the state nor what was reported.
  client.Player().OnReceiveScriptMsg(ScriptMsg::player_dead);
  Run(3);
  EXPECT_FALSE(client.Player().IsAlive());
  EXPECT_EQ(dungeon.State(), DungeonState::End) << "it stays won";
  EXPECT_EQ(service->Take() + Shown(client), "");
  Web::RegularlyDungeonEnd::Response answer;
  answer.Result = Web::RegularlyDungeonEnd::Response::ResultCode::Success;
  // The client hears of its reward when the service has answered, not when the dungeon ends.
  service->Reward.Resolve(answer);
  EXPECT_EQ(Shown(client), "END_INFO DUNGEON_REWARD ");
  EXPECT_EQ(service->Take(), "quest ");

  // After the end, leaving is no failure, and the map closes.
  dungeon.ReqExitDungeonToUser(&client.Player(), DungeonLeaveMessage::LeaveType::Leave);
  EXPECT_EQ(Shown(client), "exit False ");
  map->Remove(client.Player(), false);
  EXPECT_EQ(service->Take(), "");
  // Empty and over, the dungeon closes with the next frame instead of waiting for latecomers.
  stage.Frame();
  EXPECT_TRUE(maps.Maps().empty());
}

TEST_F(DungeonTest, WhoQuitsHasFailedBeforeTheServiceHearsThatHeLeft) {
  Open("probe");
  auto& client = Enter();
  Run(6);
  service->Take();
  FieldObjectTravel::NotifyLeaveWorldAndSaveData(client.Player());
  const std::string calls = service->Take();
  // If the failure isn't reported at all, find gives npos, the largest value, and the comparison
  // fails too. The removal from the map below must not report it again.
  EXPECT_LT(calls.find("fail Escape "), calls.find("left ")) << calls;
  map->Remove(client.Player(), false);
  EXPECT_EQ(service->Take(), "");
}

TEST_F(DungeonTest, FailsWithoutItsHostOrWhenTimeIsOver) {
  auto& dungeon = Open("probe", {"Host+", "Guest"});
  auto &host = Enter("Host"), &guest = Enter("Guest");
  EXPECT_EQ(Shown(guest), "");
  Run(6);
  EXPECT_EQ(service->Take(), "start 11 True start 11 False ");
  Shown(guest);
  map->Remove(host.Player(), false);
  // The host's leaving ends the dungeon for the guest as well: one call says EscapeHost, the other
  // Escape. When the guest is removed later, no third call follows.
  EXPECT_EQ(service->Take(), "fail EscapeHost fail Escape ");
  Run(1);
  EXPECT_EQ(Shown(guest), "FAILED ");
  EXPECT_EQ(dungeon.State(), DungeonState::End);
  map->Remove(guest.Player(), false);
  EXPECT_EQ(service->Take(), "");

  // Lets the emptied dungeon close, since the next one takes the same channel.
  stage.Frame();
  Open("probe");
  auto& late = Enter();
  Run(70);
  EXPECT_EQ(service->Take(), "fail TimeOver ");
  EXPECT_NE(Shown(late).find("FAILED"), std::string::npos);
  HeldClock(DateTime::UtcNow().AddSeconds(3600));  // the system's clock is changed
  // If the wait were measured by the system's clock, the hour's jump would end it at once. It
  // follows the stage's time: the player is still connected after 200 seconds and sent away by
  // 310.
  Run(200);
  EXPECT_TRUE(late.Connected);
  Run(110);
  EXPECT_FALSE(late.Connected) << "whoever stays is sent away";
}

TEST_F(DungeonTest, QuestDungeonsSaveThePlaceButKeepNobodyIn) {
  for (const bool saves : {true, false}) {
    service->Saves = saves;
    Open("probe_quest");
    auto& client = Enter();
    Run(3);
    Do([](FieldMap_Dungeon& self) { self.ClearDungeon(); });
    // A cleared quest dungeon reports the quest and has no end call, unlike the probe.
    EXPECT_EQ(service->Take(), "quest ");
    Do([](FieldMap_Dungeon&) {});
    // Leaving saves the player's place. Whether that worked shows in the flag of the exit packet,
    // but the packet comes in either case.
    map->AsDungeonMap()->ExitDungeon();
    EXPECT_EQ(service->Take(), "place 1001 ");
    EXPECT_EQ(Shown(client), std::string("START_DUNGEON END_QUEST exit ") + (saves ? "True " : "False "));
    map->Remove(client.Player(), false);
    stage.Frame();
    // The global outlives this round, so an action that didn't run must not reach the next
    // dungeon.
    plan = nullptr;
  }
}

TEST_F(DungeonTest, ARaidEndsByItsScript) {
  auto& dungeon = Open("probe_raid", {"Host+"});
  auto& client = Enter("Host");
  // 66 seconds cover the start and the PlayTime of 60. Running out of time isn't a failure here:
  // OnEnd clears the raid, and the service gets an end call with the 55 instead of a fail.
  Run(66);
  EXPECT_EQ(diary, "start end TimeOver ");
  EXPECT_EQ(dungeon.State(), DungeonState::End);
  EXPECT_EQ(service->Take(), "start 12 end 12 55 7 ");
  Shown(client);
  Web::RankingDungeonEnd::Response answer;
  answer.Result = Web::RankingDungeonEnd::Response::ResultCode::Success;
  service->RankReward.Resolve(answer);
  EXPECT_EQ(Shown(client), "END_INFO rank False ");
}

TEST_F(DungeonTest, ASanctumWarRanksItsWarriors) {
  auto& dungeon = Open("probe_war");
  auto& client = Enter();
  Run(5);
  // A count of 4 for one team ends the war long before its time, with the reason Normal.
  map->Set("DemonSanctumCount", 4);
  Run(1);
  EXPECT_EQ(diary, "start end Normal ");
  EXPECT_EQ(dungeon.State(), DungeonState::End);

  SanctumWarResultMessage result;
  for (auto& team : result.teams) team = Ref<SanctumWarTeam>::New();
  result.teams[1]->won = true;
  result.teams[1]->members = Dict<Str, int32_t>{{"a", 5}, {"b", 9}, {"c", 5}};
  map->SendMsg(map.get(), FieldMapMsg::endSanctumWar, &result);
  Web::RegularlyDungeonEnd::Response answer;
  answer.Result = Web::RegularlyDungeonEnd::Response::ResultCode::Success;
  answer.RewardGameMoney = 70;
  // The packet checked below joins two sources: teams and points from the message above, and the
  // money from this answer.
  service->Reward.Resolve(answer);
  const auto packets = client.Take<PKS_ZC_SANCTUMWAR_RESULT>();
  ASSERT_EQ(packets.size(), 1u);
  EXPECT_EQ(packets[0].gameMoney, 70);
  EXPECT_TRUE(packets[0].Demon->Win);
  std::string ranking;
  for (const auto& [name, points] : packets[0].Demon->members) ranking += Format("{0}{1} ", name, points);
  // Sorted by points downwards; a and c, equal with 5, stay in that order.
  EXPECT_EQ(ranking, "b9 a5 c5 ");
}

// The kinds of dungeons: how they end, and the rank for it.
TEST_F(DungeonTest, KindsEndAsTheirRowsSay) {
  int32_t id = 100;
  using Act = Func<void(FieldMap_Dungeon&)>;
  // With PhaseCountArray {2}, count(5) reaches the 2 and leads to phase 2, past the last entry,
  // which ends the dungeon. count(1) falls short, and phase 1 goes on.
  const auto count = [](int32_t counted) { return Act([=](FieldMap_Dungeon& self) { self.Set("CountPerPhase", counted); }); };
  // Leaves the boar that part of its HP and completes the phase. Half the HP is enough for rank 3
  // with a condition of 50; with 0 the target is dead, and the completed phase doesn't win.
  const auto hurt = [](double part) {
    return Act([=](FieldMap_Dungeon& self) {
      const auto boar = self.GetFieldObject([](FieldObject& fo) { return fo.ClassName() == "test_boar"; });
      boar->HP(boar->MaxHP() * part);
      self.Set("CountPerPhase", 1);
    });
  };
  const Act nothing = [](FieldMap_Dungeon&) {};
  const Act removeBoss = [](FieldMap_Dungeon& self) {
    self.GetFieldObject([](FieldObject& fo) { return fo.ClassName() == "test_boar"; })->Suicide();
  };
  const Act hitBoss = [](FieldMap_Dungeon& self) {
    DamageMessage hit;
    // With conditions of 10 for rank 3 and 9 for rank 2, a damage of 10.9 earns rank 2: the
    // fraction above 10 isn't enough.
    hit.damage = 10.9;
    self.HandleMsg(FieldMapMsg::bossPoint, &hit);
    self.HandleMsg(FieldMapMsg::allUserAnnihilated);
  };
  for (
      const auto& [attributes, act, expected] : std::initializer_list<std::tuple<const char*, Act, const char*>>{
          // The row doesn't suit the script, so the dungeon fails at its start.
          {R"x(Script="ClearTime_Single" ClearType="ClearTime" MaxPlayer="2")x", nothing, "fail Unknown rank 0 phase 0"},
          {R"x(Script="ClearTime_Multiple" ClearType="ClearTime" MaxPlayer="1")x", nothing, "fail Unknown rank 0 phase 0"},
          {R"x(Script="ClearTime_Single" ClearType="NoCondition" MaxPlayer="1")x", nothing, "fail Unknown rank 0 phase 0"},
          {R"x(Script="ClearTime_Single" ClearType="ClearTime" MaxPlayer="1" PhaseCountArray="{2}" DungeonRank3Condition="100")x", count(5),
           "end rank 3 phase 2"},
          {R"x(Script="ClearTime_Single" ClearType="ClearTime" MaxPlayer="1" PhaseCountArray="{2}" DungeonRank2Condition="100")x", count(5),
           "end rank 2 phase 2"},
          {R"x(Script="ClearTime_Single" ClearType="ClearTime" MaxPlayer="1" PhaseCountArray="{2}")x", count(1), "rank 0 phase 1"},
          {R"x(Script="NoCondition_Single" ClearType="NoCondition" MaxPlayer="1")x", nothing, "end rank 3 phase 1"},
          {R"x(Script="Defense_Single" ClearType="DefenseObject" MaxPlayer="1")x", nothing, "fail DefenseTargetDead rank 0 phase 1"},
          {R"x(Script="Defense_Single" ClearType="DefenseObject" MaxPlayer="1" PhaseCountArray="{1}" DefenseTarget="test_boar" DungeonRank3Condition="50")x",
           hurt(0.5), "end rank 3 phase 2"},
          {R"x(Script="Defense_Single" ClearType="DefenseObject" MaxPlayer="1" PhaseCountArray="{1}" DefenseTarget="test_boar" DungeonRank3Condition="50")x",
           hurt(0), "fail DefenseTargetDead rank 0 phase 2"},
          {R"x(Script="Dungeon_quest_boss" ClearType="ClearTime" MaxPlayer="1" BossName="test_boar" BossGenPos="(10,0,10)")x", nothing,
           "rank 0 phase 1"},
          {R"x(Script="Dungeon_quest_boss" ClearType="ClearTime" MaxPlayer="1" BossName="test_boar" BossGenPos="(10,0,10)")x", removeBoss,
           "end rank 0 phase 1"},
          {R"x(Script="Raid_Single" ClearType="Raid" MaxPlayer="1" BossName="test_boar" BossGenPos="(10,0,10)" DungeonRank3Condition="10" DungeonRank2Condition="9")x",
           hitBoss, "end rank 2 phase 0"}}) {
    // Rows are added to those already there, so each case needs an id and a name of its own; the
    // first is 101.
    stage.Data.Add(Format(R"xml(<idspace id="Dungeon" partial="true"><category name="TestDungeon">
        <class ClassId="{0}" ClassName="case{0}" UpdateInterval="1" ZoneName="test_cave_zone" PlayTime="600" DungeonReward="test_reward" {1}/>
      </category></idspace>)xml",
                          ++id, attributes));
    stage.Data.Add(
        Format(R"xml(<idspace id="DungeonEntranceInfo" partial="true"><class ClassId="{0}" ClassName="case{0}"/></idspace>)xml", id));
    LogLines log;
    auto& dungeon = Open(Format("case{0}", id));
    auto& client = Enter();
    dungeon.Set("RewardRank", 0);
    // The object to defend has to be there before the dungeon starts, or it would fail with
    // DefenseTargetDead like the case without a target.
    if (dungeon.DungeonClass()->ContainsKey("DefenseTarget")) ScriptLib::Util::CreateNPC(dungeon, "test_boar", {5, 5}, 0, 1);
    Run(6);
    // Rows that don't suit their script have failed by now, and there is nothing to act on.
    if (dungeon.State() == DungeonState::Running) act(dungeon);
    Run(5);
    const std::string calls = service->Take();
    const size_t failure = calls.find("fail ");
    // Keeps the text from the first failure on, cuts a win down to "end " without its numbers, and
    // leaves nothing for a dungeon that still runs.
    const std::string result = failure != std::string::npos ? calls.substr(failure) : calls.find("end ") != std::string::npos ? "end " : "";
    const Str properties = Format("rank {0} phase {1}", dungeon.GetIntOrDefault("RewardRank"), dungeon.GetIntOrDefault("DungeonPhase"));
    EXPECT_EQ(result + std::string(properties.view()), expected) << attributes << "\n" << log.Take();
    map->Remove(client.Player(), false);
    // Leaving a dungeon that still runs may add calls, which must not show in the next case.
    service->Take();
    stage.Frame();
  }
}

// The event's fellow enters the map after the dungeon first looks for it.
TEST_F(DungeonTest, AJobQuestBringsAFellow) {
  stage.Data.Add(R"xml(<idspace id="Dungeon" partial="true"><category name="TestDungeon">
      <class ClassId="99" ClassName="job" Script="JobQuestDungeon_Common" ClearType="ClearTime" MaxPlayer="1" UpdateInterval="1" ZoneName="test_cave_zone"
        PlayTime="600" PhaseCountByQuestClear="first" EventStartByQuestClear="second" EventCoolTime="1" PhaseCountArray="{3}" FadePhase="2"
        EventSuppertFellow="test_boar"/></category></idspace>)xml");
  stage.Data.Add(R"xml(<idspace id="DungeonEntranceInfo" partial="true"><class ClassId="99" ClassName="job"/></idspace>)xml");
  auto& dungeon = Open("job");
  auto& client = Enter();
  Run(6);
  const auto fellows = [&] { return dungeon.GetFieldObjectsCount([](FieldObject& fo) { return fo.ClassName() == "test_boar"; }); };
  // The event's quest, second, is completed before the one that counts for the phase, first. After
  // second alone there is still no fellow; it appears within five seconds of the other.
  for (const auto quest : {"second", "first"}) {
    Run(3);
    EXPECT_EQ(fellows(), 0);
    dungeon.m_dungeonScript()->CompleteQuest(&dungeon, &client.Player(), quest);
  }
  Run(5);
  EXPECT_EQ(fellows(), 1);
  EXPECT_EQ(dungeon.State(), DungeonState::Running);
  dungeon.GetFieldObject([](FieldObject& fo) { return fo.ClassName() == "test_boar"; })->Suicide();
  Run(2);
  EXPECT_EQ(service->Take(), "fail SupporterFellowDead ");
}

struct BattlegroundTest : DungeonTest {
  BattlegroundTest() {
    stage.Data.Add(R"xml(<idspace id="Dungeon" partial="true"><category name="TestDungeon">
        <class ClassId="98" ClassName="war" Script="SanctumWar" ClearType="SanctumWar" MaxPlayer="12" UpdateInterval="1" ZoneName="test_cave_zone"
          PlayTime="600" GoddessTeamStartPos="(1,1)" DemonTeamStartPos="(2,2)" HumanTeamStartPos="(3,3)"/></category></idspace>)xml");
  }
};

TEST_F(BattlegroundTest, DraftsPlayersAndFindsTheWinner) {
  LogLines log;
  auto& dungeon = Open("war");
  std::vector<FakeClient*> clients;
  for (int32_t i = 0; i < 7; ++i) clients.push_back(&Enter(Format("P{0}", i)));
  Run(30);
  // Seven players over three teams make two each, and the one left over goes to the first team.
  EXPECT_EQ(Format("{0} {1} {2}", dungeon.GetInt("GoddessTeamCount"), dungeon.GetInt("DemonTeamCount"), dungeon.GetInt("HumanTeamCount")),
            "3 2 2")
      << log.Take();
  FakeClient& client = *clients[0];

  struct Case {
    int32_t scores[3];
    const char* first;
    int32_t kills[3], deaths[3];
    const char* notice;
  };
  // The highest score wins (_1), whoever was first. With two teams tied at 200, the first to
  // acquire wins (_4) if it has points: Human does with 100, but not with 0. Then the most kills
  // count (_2), 5 for Demon. Human's 5 kills are no use with a score of 0, so the fewest deaths
  // (_3) choose Goddess with 3. With everything equal it's a defeat.
  for (const Case& each :
       {Case{{300, 200, 100}, "HumanSanctum", {}, {}, "SanctumWar_GoddessWon_1"},
        Case{{100, 200, 300}, "", {}, {}, "SanctumWar_HumanWon_1"}, Case{{200, 200, 100}, "HumanSanctum", {}, {}, "SanctumWar_HumanWon_4"},
        Case{{200, 200, 0}, "HumanSanctum", {1, 5, 2}, {}, "SanctumWar_DemonWon_2"},
        Case{{200, 200, 0}, "", {1, 2, 5}, {3, 4, 5}, "SanctumWar_GoddessWon_3"},
        Case{{}, "", {1, 1, 1}, {2, 2, 2}, "SanctumWar_Defeat"}}) {
    int32_t i = 0;
    for (const std::string_view team : {"Goddess", "Demon", "Human"}) {
      dungeon.Set(Format("{0}TeamScore", team), each.scores[i]);
      dungeon.Set(Format("SanctumWar_KillPoint_{0}", team), each.kills[i]);
      dungeon.Set(Format("SanctumWar_DeathPoint_{0}", team), each.deaths[i++]);
    }
    dungeon.Set("FirstAcquireTeam", each.first);
    client.Received.clear();
    // A new script per case, so nothing is left of the last result. OnEnd runs twice because one
    // notice must come even if it's called again.
    const auto script = Scripting::NewScript<Scripting::IDungeonMapScript>(stage.Engine, "SanctumWar");
    for (int32_t time = 0; time < 2; ++time) script->OnEnd(&dungeon, DungeonClearReason::TimeOver);
    const auto notices = client.Take<PKS_ZC_NPC_NOTICE>();
    ASSERT_EQ(notices.size(), 1u) << each.notice;
    EXPECT_EQ(IES::IESTableManager::GetClass("NoticeMsg", notices[0].noticeMsgId)->ClassName(), each.notice);
  }
}

TEST_F(BattlegroundTest, SellsBuffs) {
  stage.Data.Add(R"xml(<idspace id="SanctumWarShop">
      <class ClassId="1" ClassName="Own" ResourcePoint="10" CoolDown="5" CoolDownType="Self" ShopBuffName="AttackUp" ShopBuffLevel="1" ShopBuffTarget="{Self}"/>
      <class ClassId="2" ClassName="Late" AvailableTime="60"/>
      <class ClassId="3" ClassName="Wrong" CoolDown="5" CoolDownType="Nobody"/>
      <class ClassId="4" ClassName="Free" ShopBuffGroup="{AttackUp}"/></idspace>)xml");
  auto& dungeon = Open("war");
  auto& client = Enter();
  FieldObject& player = client.Player();
  Run(30);
  player.Set("SanctumWarResourcePoint", 15);
  client.Received.clear();
  std::string answers;
  // The first purchase leaves 15 - 10 = 5 points. The second couldn't be paid either, but
  // FAILED_COOLDOWN shows that the cooldown is tested before the price. 2 wants 60 seconds and
  // about 30 have passed, 3 names an unknown cooldown type, 4 is refused for its buff group, and 9
  // has no row.
  for (const int32_t item : {1, 1, 2, 3, 4, 9}) {
    dungeon.m_dungeonScript()->SanctumWar_ShopBuy(&dungeon, &player, item);
    for (const auto& answer : client.Take<PKS_ZC_SANCTUM_WAR_SHOP_BUY>()) answers += Format("{0} ", answer.result);
  }
  EXPECT_EQ(answers, "SUCCESS FAILED_COOLDOWN FAILED_AVAILABLETIME INVALID_COOLDOWN_TYPE FAILED_BUFFGROUP INVALID_CLASSID ");
  EXPECT_TRUE(player.HasBuff("AttackUp"));
  EXPECT_EQ(player.GetInt("SanctumWarResourcePoint"), 5);
  // Six seconds outlast the cooldown of 5, so now the reason is the 5 points left against a price
  // of 10.
  Run(6);
  dungeon.m_dungeonScript()->SanctumWar_ShopBuy(&dungeon, &player, 1);
  EXPECT_EQ(client.Take<PKS_ZC_SANCTUM_WAR_SHOP_BUY>()[0].result, PKS_ZC_SANCTUM_WAR_SHOP_BUY::RESULT::FAILED_RESOURCE);
}

// From the first wolf to the won dungeon, with arrows that split and lightning that leaps.
TEST_F(DungeonTest, APhaseClearsOnceSkillsHaveKilledItsMonsters) {
  stage.Data.Add(R"xml(<idspace id="Dungeon" partial="true"><category name="TestDungeon">
      <class ClassId="91" ClassName="wolves" Script="ClearTime_Single" ClearType="ClearTime" MaxPlayer="1" PhaseCountArray="{1}"
             UpdateInterval="1" ZoneName="test_cave_zone" PlayTime="600" DungeonLevel="1" DungeonReward="test_reward"/></category></idspace>)xml");
  stage.Data.Add(R"(<idspace id="DungeonEntranceInfo" partial="true"><class ClassId="91" ClassName="wolves"/></idspace>)");
  stage.Data.Add(R"(<idspace id="StaticNpc" partial="true"><category name="Any"><class ClassId="91" ClassName="wolf_phase"
      Script="MongenDungeonPhase" UpdateInterval="1" MonsterName="{Wolf}" PhaseGenCount="3" ActivePhase="1" GenRange="2"
      PhaseClearCheck="True"/></category></idspace>)");
  stage.Data.Add(R"(<idspace id="Skill" partial="true"><class ClassId="91" ClassName="Barrage" Extend="Hit"/>
      <class ClassId="92" ClassName="Electrocute" Extend="Hit"/></idspace>)");
  stage.Data.Add(R"(<idspace id="SkillObject" partial="true"><class ClassId="91" ClassName="Barrage" Extend="Hit" Script="Barrage"/>
      <class ClassId="92" ClassName="BarrageSplit" Extend="Hit" Script="BarrageSplit"/>
      <class ClassId="93" ClassName="Electrocute" Extend="Hit" Script="Electrocute" IsTargetExclusionOnHitTarget="true"/></idspace>)");
  stage.OnMade = [](FieldObject& fo) {
    if (fo.HasTag(EFOTag::FieldChar)) fo.HP(fo.MaxHP());
  };
  LogLines log;
  auto& dungeon = Open("wolves");
  FieldObject& player = Enter().Player();
  // The generator has to be put into the map by hand; its PhaseGenCount of 3 gives the three
  // wolves expected below.
  map->Add(*stage.Make("StaticNpc", "wolf_phase"), nullptr);
  Run(8);
  // Looks anew at each call, so a wolf that died in the meantime is no longer aimed at.
  const auto wolves = [&] { return map->GetFieldObjects([](FieldObject& fo) { return fo.ClassName() == "Wolf" && fo.IsAlive(); }); };
  ASSERT_EQ(wolves().size(), 3u) << log.Take();
  EXPECT_EQ(dungeon.GetInt("DungeonPhase"), 1);

  // The lightning reaches all wolves.
  Scripting::UseSkillExistTarget(&player, wolves()[0], "Electrocute", "Electrocute");
  Run(2);
  for (const auto& wolf : wolves()) EXPECT_LT(wolf->HP(), wolf->MaxHP()) << log.Take();
  // The limit of 100 uses makes the test fail instead of hang if the skills don't kill. They take
  // turns, Barrage at even numbers, and the phase must stay 1 as long as a wolf lives.
  for (int32_t use = 0; use < 100 && !wolves().empty(); ++use) {
    EXPECT_EQ(dungeon.GetInt("DungeonPhase"), 1);
    const char* skill = use % 2 ? "Electrocute" : "Barrage";
    Scripting::UseSkillExistTarget(&player, wolves()[0], skill, skill);
    Run(1);
  }
  EXPECT_TRUE(wolves().empty()) << log.Take();
  Run(6);
  // PhaseCountArray has a single entry, so phase 2 lies past the last one and the dungeon is won.
  EXPECT_EQ(dungeon.GetInt("DungeonPhase"), 2) << log.Take();
  EXPECT_EQ(dungeon.State(), DungeonState::End);
}
