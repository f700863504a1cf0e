#include "base/Format.h"
#include "services/Chat/Client.h"
#include "services/Chat/Messages.h"
#include "tests/services/LineServer.h"
#include "tests/support/Tables.h"

namespace {

using namespace ClientLib::Chat;
using ChatService::Interface::EChannelType;
using Clients::Client;

class ChatClientTest : public testing::Test {
 protected:
  void SetUp() override {
    client.ExtraLogging = [this](Client::ELogLevel level, const Str& text) { log.push_back(Format("{0} {1}", level, text)); };
    client.PopUpAction = [this](const Str& text) { popUps.emplace_back(text); };
    Connect();
  }
  void Connect() {
    client.Reconnect();
    server.Accept();
    Until([this] { client.PostUpdate(); }, [this] { return client.IsConnected(); });
    ASSERT_EQ(server.Read(), R"(Enter,{"FamilyName":"Me","Field":"Town","GuildName":""})");
  }
  // Lets the client take the lines; the last one, an error report, tells that all are in.
  void Receive(const std::string& lines) {
    const size_t before = log.size();
    server.Write(lines + "Error,{\"ErrorMessage\":\"last\"}\n");
    Until(
        [this] {
          client.PostUpdate();
          client.Update();
        },
        [&] { return log.size() > before && log.back() == "Error last"; });
    log.pop_back();
  }

  LineServer server;
  Client client{"Me", "", "Town", LineServer::Address, server.Port()};
  std::vector<std::string> log, popUps;
};

TEST_F(ChatClientTest, WritesRequestsAsLines) {
  client.ReqChat(EChannelType::World, "안녕 \"you\"\n");
  client.ReqChat(EChannelType::Guild, "no guild yet");
  client.GuildName("Wolves");
  client.GuildName("Wolves");
  client.ReqChat(EChannelType::Guild, "hi", "id1");
  client.FieldName("");
  client.ReqRoomEnter(7, {});
  client.ReqRoomLeave();
  for (const char* line :
       {R"(Chat,{"Type":0,"Message":"안녕 \"you\"\n","Guid":null})", R"(ChangeChannel,{"Type":2,"ChannelName":"Wolves"})",
        R"(Chat,{"Type":2,"Message":"hi","Guid":"id1"})", R"(RoomEnter,{"Handle":7,"PrivateToken":null})", "RoomLeave,{}"})
    EXPECT_EQ(server.Read(), line);
  EXPECT_EQ(client.SelectedRoomHandle(), 7);
}

TEST_F(ChatClientTest, KeepsTheLatestMessagesOfEachChannel) {
  struct : Structures::IBlock {
    bool Contain(std::string_view name) const override { return name == "Pest"; }
  } block;
  client.Block = &block;
  client.SaveLine(201);
  client.SaveLine(5);
  std::string lines = R"(  Chat,{"type":0,"SENDER":"Pest","Message":"buy, buy"})"
                      "\n";
  for (int i = 1; i <= 8; ++i) lines += Format(R"(Chat,{{"Type":0,"Sender":"A","Message":"{0}, or so"}})", i) + "\n";
  Receive(lines + "SystemChat,{\"type\":1,\"Message\":\"AlreadyFull\"}\n");
  auto& world = client.ChattingList.at(EChannelType::World);
  ASSERT_EQ(world.size(), 6u);  // one more than asked for
  EXPECT_EQ(world.front().Message, "3, or so");
  EXPECT_EQ(world.back().Handle, 8);
  ASSERT_EQ(client.SystemMessages.size(), 1u);
  EXPECT_EQ(client.SystemMessages[0].Name, "공지");
  EXPECT_EQ(client.SystemMessages[0].Message, "채널에 인원이 가득 차 있습니다");
}

TEST_F(ChatClientTest, AConversationHoldsBothSides) {
  Receive(
      "DirectChat,{\"IsOk\":true,\"Target\":\"B\",\"Sender\":\"Me\",\"Message\":\"hi\"}\n"
      "DirectChat,{\"IsOk\":true,\"Target\":\"Me\",\"Sender\":\"B\",\"Message\":\"ho\"}\n"
      "DirectChat,{\"IsOk\":false,\"Target\":\"C\",\"Sender\":\"Me\",\"Message\":\"NotFound\"}\n");
  const auto& talk = client.DMList.at({"Me", "B"});  // either way round
  ASSERT_EQ(talk.size(), 2u);
  EXPECT_EQ(talk[1].Message, "ho");
  const auto& lost = client.DMList.at(client.CreateDMKey("C")).at(0);
  EXPECT_EQ(lost.Message, "대상이 존재하지 않습니다");
  EXPECT_TRUE(lost.Failed && lost.ReceiveTime == DateTime());
  EXPECT_EQ(client.DMAllList.size(), 3u);
  EXPECT_TRUE(client.RemoveDM("B"));
  EXPECT_FALSE(client.RemoveDM("B"));
}

TEST_F(ChatClientTest, FollowsTheRoomThatItIsIn) {
  Receive(
      "RoomLoad,{\"Rooms\":[{\"Handle\":3,\"MasterName\":\"A\",\"MemberNames\":[\"A\"]}]}\n"
      "RoomResponse,{\"Type\":1,\"RoomHandle\":3}\n"
      "RoomUpdate,{\"Type\":0,\"Name\":\"Me\"}\n"
      "RoomUpdate,{\"Type\":0,\"Name\":\"Me\"}\n"
      "RoomUpdate,{\"Type\":2,\"Name\":\"Me\"}\n");
  EXPECT_TRUE(client.OnRoomEntered && client.OnRoomUpdated);
  EXPECT_EQ(client.GetRoom().MasterName, "Me");
  EXPECT_EQ(client.GetRoom().MaxCount, 10);
  EXPECT_EQ(client.GetRoom().MemberNames, (Seq<Str>{"A", "Me"}));
  EXPECT_EQ(client.Rooms.at(3).MemberNames.size(), 2u);  // the listed copy sees the newcomer,
  EXPECT_EQ(client.Rooms.at(3).MasterName, "A");         // but not the new master
  ASSERT_EQ(client.RoomChatList.size(), 3u);
  EXPECT_EQ(client.RoomChatList[0].Message, "Me님이 입장하셨습니다");

  Receive("StatusCode,{\"StatusCode\":6}\n");
  EXPECT_EQ(server.Read(), R"(RoomSearch,{"RoomHandle":3})");
  Receive("RoomResponse,{\"Type\":2}\nRoomLoad,{\"Rooms\":[{\"Handle\":4},{\"Handle\":4}]}\n");
  EXPECT_EQ(popUps, std::vector<std::string>{"해당 유저를 찾을 수 없습니다"});
  EXPECT_EQ(client.SelectedRoomHandle(), -1);
  EXPECT_TRUE(client.RoomChatList.empty());
  EXPECT_EQ(client.Rooms.size(), 1u);
  EXPECT_EQ(log.size(), 1u);  // the room that was listed twice
}

TEST_F(ChatClientTest, ABadLineEndsTheConnectionAndItCanBeRestored) {
  Receive("Chat,{\"Type\":1,\"Message\":\"x\"}\n");
  const std::string bad[] = {"Enter,{}", "Chat", "Chat,", "Chat,null", "Chat,{\"Type\":", "RoomChat,[]"};
  for (const std::string& line : bad) {
    log.clear();
    server.Write(line + "\n");
    Until([this] { client.PostUpdate(); }, [this] { return !client.IsConnected(); });
    EXPECT_EQ(server.Read(), "<end>");
    EXPECT_NE(std::find(log.begin(), log.end(), "Error [Client] error - not found packet - " + line), log.end()) << line;
    EXPECT_TRUE(client.ChattingList.empty());
    Connect();
  }
}

TEST_F(ChatClientTest, AnEndedClientHearsNothingMore) {
  client.EndNetwork();
  EXPECT_EQ(server.Read(), "<end>");
  client.ReqRoomLeave();
  EXPECT_EQ(client.ConnectState(), Client::State::Disconnect);

  // Also when it was still connecting: nobody is left behind on the other side.
  client.Reconnect();
  client.EndNetwork();
  server.Accept();
  EXPECT_EQ(server.Read(), "<end>");
}

TEST(ChatMessages, KeysWithoutATextStayAsTheyAre) {
  const ClientLib::IESChattingServerMsgParser table;
  EXPECT_EQ(table.GetMsg("NotFound"), "NotFound");  // no such table yet
  const Tests::Tables tables{
      R"(<idspace id="ChattingServerMessage"><class ClassId="1" ClassName="NotFound" Text="Nobody there"/></idspace>)"};
  EXPECT_EQ(table.GetMsg("NotFound"), "Nobody there");
  EXPECT_EQ(table.GetSender("System"), "System");
  EXPECT_EQ(ChatService::Interface::DefaultMessageTable().GetMsg("NotChannel"), "NotChannel");
}

}  // namespace
