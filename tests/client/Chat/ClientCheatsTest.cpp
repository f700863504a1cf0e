// Cheats as the client writes them, and what it keeps of the player's quests for them.
#include "base/Text.h"
#include "client/Chat/ClientCheats.h"
#include "client/Quests/QuestLog.h"
#include "client/Session/TestMode.h"
#include "client/Web/ContentsRequests.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "services/WebGameService/AllRecords.h"
#include "tests/client/Web/Online.h"
#include "tests/support/LogLines.h"
#include "tests/support/Tables.h"
#include "wire/Packet/Message/Character.h"
#include "wire/Packet/Message/Social.h"

namespace ClientCheatLib {
namespace {

using namespace WebGameService::Contracts;

// Records every chat message the client sends, one to a line, so that a test can compare the exact
// command text. The tables reuse the ids 3 and 7, so a command that looks in the wrong table shows
// a wrong name or none.
struct ClientCheatsTest : Tests::Online {
  const Tests::Tables tables{
      R"(<idspace id="Item"><category name="Food"><class ClassId="7" ClassName="Apple"/></category></idspace>)",
      R"(<idspace id="Npc"><category name="Beasts"><class ClassId="7" ClassName="Wolf" Rank="5"/></category></idspace>)",
      R"(<idspace id="Quest"><class ClassId="1" ClassName="Crown" MainQuest="true"/><class ClassId="2" ClassName="Bread"/>
         <class ClassId="3" ClassName="Salt" SaveDB="false"/><class ClassId="4" ClassName="Milk"/></idspace>)",
      R"(<idspace id="Vidaru"><class ClassId="3" ClassName="Iri"/></idspace>)",
      R"(<idspace id="Unlock"><class ClassId="3" ClassName="Shop"/></idspace>)",
      R"(<idspace id="Achievement"><class ClassId="3" ClassName="First"/></idspace>)",
      R"(<idspace id="FamilyBuff"><class ClassId="3" ClassName="Luck"/></idspace>)",
      R"(<idspace id="SyncFamilyProperties"><category name="Tutorial"><class ClassId="3" ClassName="Move"/></category>
         <category name="Other"><class ClassId="4" ClassName="Bag"/></category></idspace>)",
      R"(<idspace id="Weather"><class ClassId="1" ClassName="Rain" Command="@@rain"/><class ClassId="2" ClassName="Snow"/></idspace>)",
      R"(<idspace id="CHEAT"><class ClassId="1" ClassName="Heal" Command="@@heal"/>
         <class ClassId="2" ClassName="ETC_QuestLoadLatest" Command="@@pushquestrecord"/>
         <class ClassId="3" ClassName="ETC_ClearCapture" Command="@@x"/></idspace>)"};
  std::string sent;

  ClientCheatsTest() {
    client.Receiver([this](const Ref<Packet::PKS_BASE>& packet) {
      if (const auto* chat = dynamic_cast<const Packet::Message::PKS_CZ_CHAT*>(packet.get())) sent += Format("{0}\n", chat->message);
    });
    // Captured quests are kept outside the client, so they would carry over from one test to the
    // next unless cleared here.
    ZoneCheat::ClearCaptureData();
  }
  // Reading also empties the record, so each check sees only what was sent since the last one.
  std::string Take() { return std::exchange(sent, ""); }
};

TEST_F(ClientCheatsTest, EachTableHasItsCommand) {
  struct {
    const char *category, *table;
    int32_t id, value, value2;
    // A value of 0 means that none was given, and each command fills in its own default: one
    // Apple, a Wolf at its Rank of 5, an unlock to 1. Negative values pass through as they are.
    // Nothing is sent for a row outside the Tutorial category, a Weather row without a Command, a
    // missing row or a missing table.
    const char *text, *line;
  } const cases[] = {
      {"Item", "Item", 7, 0, 0, "", "@@createitem 7 1\n"},
      {"Item", "Item", 7, -3, 0, "", "@@createitem 7 -3\n"},
      {"Npc", "Npc", 7, 0, 0, "", "@@createmonster Wolf 5 1\n"},
      {"Npc", "Npc", 7, 7, 2, "", "@@createmonster Wolf 7 2\n"},
      {"NpcCategory", "Npc", 7, 0, 0, "", "@@createnpccategory Beasts 1 1\n"},
      {"Vidaru", "Vidaru", 3, 0, 0, "", "@@createkupole Iri 0\n"},
      {"Quest", "Quest", 1, 0, 0, "", "@@changequest Crown\n"},
      {"Quest_Sub", "Quest", 2, 0, 0, "", "@@startsubquest Bread\n"},
      {"Unlock", "Unlock", 3, 0, 0, "", "@@unlock Shop 1\n"},
      {"Achievement", "Achievement", 3, 0, 0, "", "@@achievement_complete 3 \n"},
      {"FamilyBuff", "FamilyBuff", 3, -1, 0, "", "@@addfamilybuff 3 -1\n"},
      {"Tutorial", "SyncFamilyProperties", 3, 0, 0, "", "@@tutorial_reset 3\n"},
      {"Tutorial", "SyncFamilyProperties", 4, 0, 0, "", ""},
      {"Weather", "Weather", 1, 5, 0, "", "@@rain\n"},
      {"Weather", "Weather", 2, 5, 0, "", ""},
      {"CHEAT", "CHEAT", 1, 0, 0, "all", "@@heal all\n"},
      {"Item", "Item", 8, 0, 0, "", ""},
      {"Sky", "Sky", 8, 0, 0, "", ""},
  };
  for (const auto& each : cases) {
    // The text goes before the second value here, unlike the order of the fields in the cases.
    ZoneCheat::Request(client, each.category, each.table, each.id, each.value, each.text, each.value2);
    EXPECT_EQ(Take(), each.line) << each.table << " " << each.id;
  }
}

TEST_F(ClientCheatsTest, QuestsAreCaptured) {
  // Adds a record with a given status. In the captured text status 2 comes out as started and 7 as
  // completed.
  const auto record = [&](int32_t quest, double status) {
    ClientLib::QuestRecord added{.questId = quest, .questClass = IES::IESTableManager::GetClass("Quest", quest)};
    added.Set("Status", status);
    client.Quests->AddRecord(added);
  };
  const LogLines errors;
  // This row sends its Command followed by the latest capture. With no capture the argument is
  // empty, but the space before it remains.
  ZoneCheat::Request(client, "CHEAT", "CHEAT", 2);  // there is none yet
  EXPECT_EQ(Take(), "@@pushquestrecord \n");

  // Capturing without any records still counts as a capture: the latest becomes {}, whereas an
  // empty string means that there was none.
  ZoneCheat::CaptureQuest(client);
  EXPECT_EQ(ZoneCheat::LoadQuest_Latest(), "{}");
  EXPECT_EQ(ZoneCheat::LoadQuest_Previous(), "");
  record(1, 2), record(2, 7), record(3, 7), record(4, 2);  // the main story's comes from what is under way, Salt isn't stored
  // A new capture moves the last one to previous, so {} is found there afterwards.
  ZoneCheat::CaptureQuest(client);
  EXPECT_EQ(ZoneCheat::LoadQuest_Latest(), R"({"Started":["Milk"],"Completed":["Bread"]})");
  EXPECT_EQ(ZoneCheat::LoadQuest_Previous(), "{}");
  ZoneCheat::Request(client, "CHEAT", "CHEAT", 2);
  EXPECT_EQ(Take(), "@@pushquestrecord {\"Started\":[\"Milk\"],\"Completed\":[\"Bread\"]}\n");
  // This row is handled by the client itself: it clears the captures and sends nothing, although
  // it has a Command.
  ZoneCheat::Request(client, "CHEAT", "CHEAT", 3);
  EXPECT_EQ(Take(), "");
  EXPECT_EQ(ZoneCheat::LoadQuest_Latest(), "");
}

TEST_F(ClientCheatsTest, TheServiceIsAskedByOtherWords) {
  std::string asked;
  server.On<CheatCommand>([&](LocalServices::Account&, const CheatCommand& request) {
    // Null arguments are told apart from an empty list, because RemoveCharacters sends no list at
    // all.
    asked += Format("{0}: {1}\n", request.Command, request.Args.IsNull() ? Str("none") : Join(" ", request.Args));
    return CheatCommand::Response{};
  });
  // Tp needs an amount and Dance is no known cheat, so neither reaches the service. For an unknown
  // cheat the returned promise is resolved at once, so a caller who waits for it isn't stuck.
  WebCheat::Request(client, "Tp", {});
  WebCheat::Request(client, "Dance", {"1"});
  EXPECT_TRUE(WebCheat::RequestAsync(client, "Dance", {}).IsResolved());
  // The service's own word for the cheat is sent as the command and again as the first argument.
  // UnlockShop has no argument of its own and sends 1.
  WebCheat::Request(client, "Tp", {"50"});
  WebCheat::Request(client, "UnlockShop", {});
  WebCheat::Request(client, "RemoveCharacters", {});
  // This is the last request, and waiting for it lets the earlier ones arrive before the text is
  // compared.
  Wait(WebCheat::RequestAsync(client, "FamilyMail", {}));
  EXPECT_EQ(asked,
            "addfamilyproperty: addfamilyproperty TP 50\nfamilyproperty: familyproperty UnlockShop 1\nremovecharacters: none\n"
            "familymailcheat: familymailcheat\n");
}

TEST_F(ClientCheatsTest, NobodyAnswersInTestMode) {
  // Test mode counts as authorised, but requests get no answer: after ten updates both are still
  // pending, neither resolved nor failed.
  ClientLib::InitWebClient_TestMode(client);
  EXPECT_TRUE(client.IsAuthorized());
  const auto list = ClientLib::WebReqDailyEventsList(client);
  const auto cheat = WebCheat::RequestAsync(client, "FamilyMail", {});
  for (int i = 0; i < 10; ++i) client.Update(1);
  EXPECT_TRUE(list.IsPending());
  EXPECT_TRUE(cheat.IsPending());
  // A row of the Item table is not something a dungeon test can start from, and it is refused by
  // an exception.
  EXPECT_THROW(ClientLib::StartDungeonTest(client, IES::IESTableManager::GetClass("Item", 7)), InvalidCastError);
  // Test mode is switched off before the fixture is torn down.
  client.IsTestMode(false);
}

TEST_F(ClientCheatsTest, ADumpTellsWhatWaits) {
  const std::string before(ClientLib::FullDump(client));
  EXPECT_NE(before.find("\nm_packets : 0\nm_packetHandler : 0\n"), before.npos) << before;
  // The client isn't updated after this, so the packet is still in the queue when it is counted.
  client.ReceiveVirtualPacket(Packet::Message::PKS_ZC_CHAT{});
  EXPECT_EQ(ClientLib::CountPackets(client).Waiting, 1u);
}

}  // namespace
}  // namespace ClientCheatLib
