/*
 * Drives a field map through a small stage and checks its sector grid, the coming and going of
 * objects, its sleep without clients, broadcasts, scripts, fog tiles and teardown. Diary replaces
 * an object's FocFind and writes that object's callbacks into the fixture's text, while StageMap
 * writes the map script's calls into scriptText. A test makes its requests, runs a frame so that
 * queued work is settled, and compares the collected words. Their order in the string is therefore
 * part of what is checked, and Take empties the text between two comparisons.
 */
#include <gtest/gtest.h>

#include "data/IES/IESObject.h"
#include "rules/GameCommon/ZoneExceptions.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "wire/Packet/Message/FieldObject.h"
#include "wire/Packet/Message/Social.h"
#include "zone/Combat/FocFind.h"
#include "zone/Contracts/IScriptProvider.h"
#include "zone/Contracts/Messages/MessageIds.h"
#include "zone/Contracts/Scripting/IFieldMapScript.h"
#include "zone/Contracts/Scripting/ScriptClass.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Maps/Mongen.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using ServiceCommon::ChannelStatus;
using Tests::FakeClient;
using Tests::Stage;

namespace {

// Notes the events of an object on its map.
struct Diary : FocFind {
  std::string& text;
  // Called in the next update.
  Func<void(FieldObject&)> plan;
  explicit Diary(std::string& diary) : text(diary) {}
  void OnUpdate(double) override {
    text += "update ";
    // The plan is emptied before it runs, so it runs once and may itself set a new one for the
    // next update.
    if (const auto action = std::exchange(plan, {})) action(*Parent());
  }
  void OnLateUpdate(double) override { text += "late "; }
  void OnReceiveMsg(Ptr<IMessageTarget>, std::string_view msgId, Ptr<MessageBase>) override { (text += msgId) += ' '; }
  void OnDispose() override { text += "disposed "; }
};

// Notes the script's calls, and whether the player can be found during them.
std::string scriptText;
struct StageMap : Scripting::IFieldMapScript {
  static void Note(std::string_view call, Ptr<FieldMap> map, Ptr<FieldObject> player) {
    // The lookup goes by handle at the moment of the call, which shows on which side of the map's
    // bookkeeping the script is called.
    scriptText += Format("{0} {1} ", call, map->GetFieldObject(player->Handle()) ? "found" : "unknown");
  }
  void OnCreate(Ptr<FieldMap>) override { scriptText += "create "; }
  // One decimal hides the rounding errors of summed frame times, so that three steps of 0.4 read
  // as 1.2.
  void OnUpdate(Ptr<FieldMap>, double elapsed) override { scriptText += Format("{0:0.0} ", elapsed); }
  void OnEnter(Ptr<FieldMap> self, Ptr<FieldObject> player) override { Note("enter", self, player); }
  void OnLeave(Ptr<FieldMap> self, Ptr<FieldObject> player) override { Note("leave", self, player); }
};
SCRIPT(StageMap);

struct Scripts : IServerModule, IScriptProvider {
  Ptr<const Scripting::ScriptClass> GetScriptFunc(std::string_view, std::string_view name) override {
    // The name alone decides and the other argument is ignored. A name other than StageMap gives
    // null.
    return name == "StageMap" ? &StageMap_script : nullptr;
  }
  Seq<Ptr<const Scripting::ScriptClass>> GetScriptFuncs(std::string_view) override { return {}; }
};

struct FieldMapTest : testing::Test {
  // Members are destroyed in reverse order, so this has to stay declared before stage.
  std::string text;  // outlives the objects that write it
  Stage stage;
  FieldMap& map = *stage.Map;

  Diary& Watch(FieldObject& fo) { return Tests::Replace<FocFind, Diary>(fo, text); }
  std::string Take() { return std::exchange(text, ""); }
  // Makes an object without putting it on the map, unlike stage.Add, whose result is already
  // there.
  std::shared_ptr<FieldObject> Make(Vec2 position = {}) { return stage.Make("Npc", "test_boar", position); }
};

}  // namespace

TEST_F(FieldMapTest, GridCoversTheMesh) {
  EXPECT_EQ(map.SectorGridWidth(), 6);
  EXPECT_EQ(map.SectorGridHeight(), 6);
  // Lists the neighbours as column and row digits. The sector itself is not among them: (1, 1)
  // gives eight without "11", a corner three, and (5, 3) on the last column five.
  const auto around = [&](int32_t x, int32_t y) {
    std::string names;
    for (Sector* sector : map.GetSector(x, y)->Around()) names += Format("{0}{1} ", sector->X(), sector->Y());
    return names;
  };
  EXPECT_EQ(around(1, 1), "00 01 02 10 12 20 21 22 ");
  EXPECT_EQ(around(0, 0), "01 10 11 ");
  EXPECT_EQ(around(5, 3), "42 43 44 52 54 ");

  // Positions round to whole numbers, halves to the even one.
  const int32_t x = -map.XBegin();
  // Offsets count from the point where the position plus XBegin is 0. 14.4 becomes 14 and stays in
  // column 0, 15.6 becomes 16 and falls into column 1. Below the start, -7 still gives 0 and -20
  // gives -1.
  const auto column = [&](double offset) {
    int32_t i, j;
    map.GetSectorCoordinate({x + offset, 0}, i, j);
    return i;
  };
  EXPECT_EQ(column(-7), 0);
  EXPECT_EQ(column(14.4), 0);
  EXPECT_EQ(column(15.6), 1);
  EXPECT_EQ(column(-20), -1);
  // Indices outside 0 to 5 give null instead of a sector, so callers have to check the result.
  EXPECT_FALSE(map.GetSector(-1, 0));
  EXPECT_FALSE(map.GetSector(0, 6));
}

TEST_F(FieldMapTest, ObjectsFollowTheirPositionThroughTheSectors) {
  FieldObject& fo = stage.Add("Npc", "test_boar", {0, 0});
  auto& player = stage.AddPlayer({0, 0});
  const auto center = fo.Sector();
  EXPECT_EQ(center->Objects().size(), 2u);
  EXPECT_EQ(center->ClientCount(), 1);
  // A client in the sector itself is counted by ClientCount and not here, yet it is enough to make
  // CloseToClient true.
  EXPECT_EQ(center->CloseToClientCount(), 0);
  EXPECT_TRUE(center->CloseToClient());

  fo.Position({30, 30});
  EXPECT_EQ(fo.Sector(), center) << "until the next frame";
  stage.Frame();
  EXPECT_EQ(fo.Sector(), map.GetSector(fo.Position()));
  EXPECT_EQ(center->Objects().size(), 1u);
  fo.Position({500, 0});
  stage.Frame();
  EXPECT_EQ(fo.Sector(), map.GetSector(Vec2(30, 30))) << "outside the grid it stays";

  // This removal works at once: the sector loses its client and the player its sector without
  // another frame.
  map.Remove(player.Player(), false);
  EXPECT_FALSE(center->HasClient());
  EXPECT_FALSE(player.Player().Sector());
}

TEST_F(FieldMapTest, ObjectsComeAndGoAtTheEndOfTheFrame) {
  auto fo = Make();
  Diary& diary = Watch(*fo);
  // The object is told at once that it is entering, but it joins Objects in the next frame.
  map.AddFieldObject(fo);
  EXPECT_TRUE(map.Objects().empty());
  EXPECT_EQ(Take(), "_entering_map ");
  stage.Frame();
  EXPECT_EQ(map.GetFieldObject(fo->Handle()), fo.get());
  EXPECT_EQ(Take(), "_entered_map ") << "updates begin in the next frame";

  // Without a client nearby the boar would get no update, and its plan would not run.
  stage.AddPlayer();
  diary.plan = [](FieldObject& self) {
    // The second call is a duplicate on purpose. The messages of leaving must still come once.
    self.Suicide();
    self.Suicide();
  };
  const std::weak_ptr<FieldObject> memory = fo;
  // Drops the test's own reference, so that the weak pointer shows how long the map keeps the
  // object.
  fo.reset();
  stage.Frame();
  EXPECT_EQ(Take(), "update _leavingmap_map _leavedMap_map disposed ") << "no late update for one that leaves";
  EXPECT_EQ(map.Objects().size(), 1u);
  EXPECT_FALSE(memory.expired()) << "others may have met it in this frame";
  stage.Frame();
  EXPECT_TRUE(memory.expired());
}

TEST_F(FieldMapTest, OthersHearOnceOfAllThatCameOrWent) {
  std::string heard;
  const auto listening =
      stage.Engine.OnFieldObjectListChanged.Subscribe([&](int32_t, int32_t, const Seq<int32_t>& left, const Seq<int32_t>& came) {
        // One call writes one "-left +came" pair, so the text shows the number of calls as well as
        // their sizes. Three additions in a frame must give a single "-0 +3".
        heard += Format("-{0} +{1} ", left.size(), came.size());
      });
  std::vector<std::shared_ptr<FieldObject>> boars{Make(), Make(), Make()};
  for (const auto& boar : boars) map.AddFieldObject(boar);
  stage.Frame();
  for (const auto& boar : boars) map.RemoveFieldObject(*boar, true);
  stage.Frame();
  EXPECT_EQ(heard, "-0 +3 -3 +0 ");
}

TEST_F(FieldMapTest, RequestsThatCrossAreSettled) {
  LogLines log;
  const auto first = Make(), twin = Make(), cancelled = Make();
  const int32_t handle = first->Handle();
  // The handle is the key of the map, so the twin now collides with the first boar although it is
  // another object.
  twin->Handle(handle);
  map.AddFieldObject(first);
  // Adding the same object again is harmless and leaves one entry. A different object under the
  // same handle is logged and disposed, and the earlier one stays.
  map.AddFieldObject(first);
  map.AddFieldObject(twin);
  EXPECT_NE(log.Take().find("duplicated. prev_obj:test_boar, curr_obj:test_boar"), std::string::npos);
  EXPECT_EQ(twin->Handle(), 0) << "disposed";
  map.AddFieldObject(cancelled);
  // The addition is still waiting for the frame, so the removal cancels it and disposes the object
  // at once.
  map.RemoveFieldObject(*cancelled, true);
  EXPECT_EQ(cancelled->Handle(), 0);
  map.RemoveFieldObject(*Make(), true);  // was never added
  stage.Frame();
  EXPECT_EQ(map.Objects().size(), 1u);
  EXPECT_EQ(map.GetFieldObject(handle), first.get());
}

TEST_F(FieldMapTest, BrokenObjectsStopOnlyThemselves) {
  // Both callbacks throw, which shows that a failed update does not spare the object its late
  // update in the same frame.
  struct Broken : FocFind {
    void OnUpdate(double) override { throw InvalidOperationError("update"); }
    void OnLateUpdate(double) override { throw InvalidOperationError("late"); }
  };
  LogLines log;
  stage.AddPlayer();
  Tests::Replace<FocFind, Broken>(stage.Add("Npc", "test_boar"));
  FieldObject& other = stage.Add("Npc", "test_boar");
  Watch(other);
  const auto fo = Make();
  map.AddFieldObject(fo);
  // Subscribed after the other objects have entered, so the exception comes with the entry of fo
  // alone.
  map.FieldObjectEntered.SubscribeForever([](Ptr<FieldObject>) { throw InvalidOperationError("entry"); });
  stage.Frame();
  EXPECT_EQ(Take(), "update late ");
  // The lines follow the order of a frame: updates, late updates, then entries. The failing
  // listener must not keep fo from getting its map and sector.
  EXPECT_EQ(log.Take(), "E FieldMap: update\nE FieldMap: late\nE FieldMap: entry\n");
  EXPECT_EQ(fo->CurrentMap(), &map);
  EXPECT_TRUE(fo->Sector());
}

TEST_F(FieldMapTest, OnlyWhatIsNearAClientIsUpdated) {
  FieldObject& far = stage.Add("Npc", "test_boar", {-40, -40});
  Watch(far);
  auto& client = stage.AddPlayer({40, 40});
  Take();
  stage.Run(3);
  EXPECT_EQ(Take(), "");
  // This brings the client close enough to the boar. The move has to count in the very next frame,
  // without a frame's delay.
  client.Player().Position({-20, -40});
  stage.Frame();
  EXPECT_EQ(Take(), "update late ");
}

TEST_F(FieldMapTest, SleepsWithoutClients) {
  auto& client = stage.AddPlayer();
  stage.Frame(1);
  map.Remove(client.Player(), false);
  // As long as the map is awake, an object that moves changes its sector.
  FieldObject& fo = stage.Add("Npc", "test_boar");
  int frames = 0;
  // Counts the frames in which the sector still follows the position. The limit of 20 ends the
  // loop if the map doesn't fall asleep.
  for (bool isAwake = true; isAwake && frames < 20; frames += isAwake) {
    // The two places are 20 apart, more than a sector is wide, so an awake map has to change the
    // sector in each round.
    fo.Position({frames % 2 ? 0.0 : 20.0, 0});
    stage.Frame(1);
    isAwake = fo.Sector() == map.GetSector(fo.Position()).get();
  }
  // The eighth round is the first in which the sector lags behind, so 7 are counted, while
  // NoClientTime has taken in all eight seconds.
  EXPECT_EQ(frames, 7);
  EXPECT_EQ(map.NoClientTime, 8);
  // A client that is merely expected is enough to set the time without clients back to 0.
  map.AddReserveClient();
  stage.Frame(1);
  EXPECT_EQ(map.NoClientTime, 0);
}

TEST_F(FieldMapTest, FillsUp) {
  map.ClientCountLimit = 2;
  auto& first = stage.AddPlayer();
  stage.Frame();
  EXPECT_TRUE(map.PlayerAcceptable());
  // One player on the map and one reserved place make 2, the limit, so nobody else is accepted.
  map.AddReserveClient();
  EXPECT_FALSE(map.PlayerAcceptable());
  map.RemoveReserveClient();
  // One removal too many must leave the count at 0 and not at -1.
  map.RemoveReserveClient();
  EXPECT_EQ(map.ReserveClientCount(), 0);
  stage.AddPlayer();
  stage.Frame();
  // Status is brought up to date by the frame, in both directions: full with two players, open
  // again with one.
  EXPECT_EQ(map.Status, ChannelStatus::Max_ClientCount);
  map.Remove(first.Player(), false);
  stage.Frame();
  EXPECT_EQ(map.Status, ChannelStatus::Open);
  // A map with this status refuses the request with an exception instead of queueing it.
  map.Status = ChannelStatus::Close_NoClient;
  EXPECT_THROW(map.AddFieldObject(Make()), AddFieldObjectException);
}

TEST_F(FieldMapTest, EntryNeedsAClientThatStillLoads) {
  LogLines log;
  const auto player = stage.Make("PC", "Warrior");
  FakeClient gone;
  gone.State = ClientState::NotifyLeave;
  Client client(stage.Engine);
  // The fake client lives on the stack, so the shared pointer gets a deleter that does nothing.
  client.Init(std::shared_ptr<FakeClient>(&gone, [](FakeClient*) {}));
  player->Client(&client);
  // The client is already in NotifyLeave, so the player is refused and disposed, as its handle of
  // 0 shows, and the reason is logged.
  map.Add(*player, nullptr);
  EXPECT_TRUE(map.Objects().empty());
  EXPECT_EQ(player->Handle(), 0);
  EXPECT_EQ(log.Take(), "E ExecuteAddition: ClientState has changed. - ExecuteAddition NotifyLeave\n");
}

TEST_F(FieldMapTest, EntryOffTheMeshIsMoved) {
  // Neither a near miss nor a far one is refused. The object enters at a walkable place, so its
  // position may differ from the one asked for.
  EXPECT_TRUE(map.IsWalkableAt(stage.Add("Npc", "test_boar", {50, 0}).Position()));
  EXPECT_TRUE(map.IsWalkableAt(stage.Add("Npc", "test_boar", {5000, 0}).Position()));
}

TEST_F(FieldMapTest, BroadcastsReachThoseWhoAreNear) {
  auto& near = stage.AddPlayer({0, 0});
  auto& next = stage.AddPlayer({15, 0});
  auto& far = stage.AddPlayer({40, 0});
  auto& leaving = stage.AddPlayer({0, 0});
  // From here on the player can't be found by handle and gets no broadcasts, although it stands
  // right beside the sender.
  map.MoveToOtherMapRequest(leaving.Player());
  EXPECT_FALSE(map.GetFieldObject(leaving.Player().Handle()));
  PKS_ZC_CHAT chat;
  chat.message = "hello";
  // One digit per client in the order near, next, far, leaving. Taking the packets removes them,
  // so each count starts afresh. "1100" means that the sender hears itself and next hears it too.
  const auto counts = [&] {
    std::string text;
    for (FakeClient* client : {&near, &next, &far, &leaving}) text += std::to_string(client->Take<PKS_ZC_CHAT>().size());
    return text;
  };
  near.Player().BroadcastPacket_InRange(chat);
  EXPECT_EQ(counts(), "1100");
  near.Player().BroadcastPacket(chat);
  EXPECT_EQ(counts(), "1110");
  far.Player().Position({15, 15});
  stage.Frame();
  near.Player().BroadcastPacket_InRange(chat);
  EXPECT_EQ(counts(), "1110");
}

TEST_F(FieldMapTest, ClientsAreToldOfTheMapsProperties) {
  map.AddPacketProperty("Phase");
  map.AddPacketProperty("Points");
  map.Set("Phase", 0.0004);
  map.Set("Points", 7);
  // Not registered with AddPacketProperty, so it must not turn up in a packet.
  map.Set("Secret", 7);
  const auto text = [](FakeClient& client) {
    std::string all;
    for (const auto& packet : client.Take<PKS_ZC_FIELDMAP_IES>()) {
      // The brackets mark one packet each, which tells an empty packet from none at all.
      all += '(';
      for (const auto& property : packet.Properties) all += Format("{0}={1:0.####} ", property.name, property.value);
      all += ')';
    }
    return all;
  };
  auto& client = stage.AddPlayer();
  EXPECT_EQ(text(client), "(Points=7 )") << "what is about 0 is left out";
  stage.Frame();
  EXPECT_EQ(text(client), "(Phase=0.0004 Points=7 )") << "what changed before anybody was there";
  stage.Frame();
  EXPECT_EQ(text(client), "");
}

TEST(FieldMap, ScriptRunsAtItsInterval) {
  // The script provider has to be handed to the stage when it is built, so this test can't use the
  // fixture.
  Stage stage("test_field", {std::make_shared<Scripts>()});
  stage.Map->Set("Script", "StageMap");
  stage.Map->Set("UpdateInterval", 1);
  scriptText.clear();
  stage.Map->InitScript();
  auto& client = stage.AddPlayer();
  // The boar leaves no trace in scriptText, since OnEnter and OnLeave are called for players.
  stage.Add("Npc", "test_boar");
  stage.Run(2, 0.4);
  stage.Map->Remove(client.Player(), false);
  // Five frames of 0.4: the third reaches 1.2 and calls the script, 0.2 is kept, and two more
  // frames make 1.0. The player can't be found yet in OnEnter, but still can in OnLeave.
  EXPECT_EQ(scriptText, "create enter unknown 1.2 1.0 leave found ");
  scriptText.clear();
  stage.Frame(3.5);
  stage.Frame(0.1);
  // 3.5 brings one call and takes off one interval of 1. The remaining 2.5 and the next 0.1 give
  // 2.6.
  EXPECT_EQ(scriptText, "3.5 2.6 ") << "one call a frame, and the rest is carried over";
}

TEST_F(FieldMapTest, FogTilesShareTheirRadius) {
  stage.Data.Add(R"xml(<idspace id="foggy_mapfog"><category name="MapFogData">
    <class ClassId="1" Rect="{0,0}" GroupID="1" CenterPos="(5,5)"/>
    <class ClassId="2" Rect="{0,0,6,8}" GroupID="1" CenterPos="(3,4)"/>
    <class ClassId="3" Rect="{0,0,60,80}" GroupID="2" CenterPos="(30,40)"/></category></idspace>)xml");
  const auto zones = stage.Data.Add(R"(<idspace id="FogZone"><class ClassId="1" ClassName="foggy" UseMapFog="true"/>
    <class ClassId="2" ClassName="clear"/></idspace>)");
  LogLines log;
  Modules::FieldMapFogManager fog;
  const auto tiles = fog.GetOrCreateMapFogTilesByGroup(zones->Get("foggy"));
  // The first Rect has two values instead of four. Its tile is reported and left out, so group 1
  // keeps one tile.
  EXPECT_EQ(log.Take(), "W MapFogTile: rectArray wrong data, value : 2\n");
  EXPECT_EQ(tiles->Find(1)->size(), 1u);
  // The radius is half the diagonal of the first good Rect: 6 by 8 gives 10 / 2 = 5. The tile of
  // 60 by 80 takes over this 5 rather than its own 50.
  EXPECT_EQ((*tiles->Find(2))[0]->Radius(), 5);
  // A second request returns the same tiles and doesn't build them again. A zone without UseMapFog
  // gives null.
  EXPECT_EQ(fog.GetOrCreateMapFogTilesByGroup(zones->Get("foggy")), tiles);
  EXPECT_FALSE(fog.GetOrCreateMapFogTilesByGroup(zones->Get("clear")));
}

TEST_F(FieldMapTest, GeneratorsHearOfTheirObjectsEnd) {
  struct Generator : IMongen {
    int removed = 0;
    void Init(IESClass&, IESClass&, const Seq<Ptr<IESClass>>&) override {}
    bool OnUpdate(double) override { return false; }
    void OnRemove() override { ++removed; }
  };
  const auto generator = std::make_shared<Generator>();
  FieldObject& fo = stage.Add("Npc", "test_boar");
  fo.Generator = generator;
  fo.Suicide();
  stage.Frame();
  // The generator hears of the end once, by the time the frame is over.
  EXPECT_EQ(generator->removed, 1);
}

TEST_F(FieldMapTest, ExitLeavesNothing) {
  Watch(stage.Add("Npc", "test_boar"));
  stage.AddPlayer();
  std::string left;
  map.FieldObjectLeave.SubscribeForever([&](Ptr<FieldObject> fo) { (left += fo->ClassName()) += ' '; });
  // Drops what the boar noted while the player came in.
  Take();
  map.Exit();
  EXPECT_EQ(left, "test_boar Warrior ");
  // Exit works without a frame and skips the _leavingmap_map message that an ordinary removal
  // sends first.
  EXPECT_EQ(Take(), "_leavedMap_map disposed ");
  EXPECT_TRUE(map.Objects().empty());
}
