#include <optional>

#include "base/Format.h"
#include "services/Chat/Client.h"
#include "services/LocalServices/ChatServer.h"
#include "tests/services/LineServer.h"

namespace {

using ChatService::Interface::EChannelType;
using ClientLib::Chat::Clients::Client;
using LocalServices::ChatServer;

constexpr char kBoth[] = "Me to Me: hi\nMe to You: hi\n";

struct ChatServerTest : testing::Test {
  std::optional<ChatServer> server{std::in_place};
  const int32_t port = server->Port();
  Client me{"Me", "Wolves", "Town", LineServer::Address, port}, you{"You", "Wolves", "Forest", LineServer::Address, port};
  std::string heard;

  void SetUp() override {
    for (Client* each : {&me, &you}) {
      each->ExtraLogging = [](auto&&...) {};
      each->ReceiveChatEvent = [this, each](const auto& message) {
        heard += Format("{0} to {1}: {2}\n", message.Name, each->FamilyName(), message.Message);
      };
    }
    UpdateUntil([this] { return !me.CurrentPublicChannels.empty() && !you.CurrentPublicChannels.empty(); });
  }
  // With lost connections restored, as their owner does.
  void UpdateUntil(Func<bool()> done) {
    Until(
        [this] {
          for (Client* each : {&me, &you}) {
            if (each->ConnectState() == Client::State::Disconnect) each->Reconnect();
            each->PostUpdate();
            each->Update();
          }
        },
        done);
  }
  // All that I said has arrived when a whisper after it has. Either may hear it first.
  std::string Heard() {
    const size_t mine = me.DMAllList.size(), yours = you.DMAllList.size();
    me.ReqDirectChat("You", "?");
    UpdateUntil([&] { return me.DMAllList.size() > mine && you.DMAllList.size() > yours; });
    const std::string all = std::exchange(heard, "");
    return all == "Me to You: hi\nMe to Me: hi\n" ? kBoth : all;
  }
};

TEST_F(ChatServerTest, WhoIsInTheChannelHearsIt) {
  constexpr char kAlone[] = "Me to Me: hi\n";
  const auto say = [&](EChannelType channel) {
    me.ReqChat(channel, "hi");
    return Heard();
  };
  EXPECT_EQ(say(EChannelType::World), kBoth);
  EXPECT_EQ(say(EChannelType::Guild), kBoth);
  EXPECT_EQ(say(EChannelType::Zone), kAlone);
  me.FieldName("Forest");
  EXPECT_EQ(say(EChannelType::Zone), kBoth);
  me.GuildName("Bears");
  EXPECT_EQ(say(EChannelType::Guild), kAlone);

  me.ReqChangePublicChannel(2);
  EXPECT_EQ(say(EChannelType::World), kAlone);
  EXPECT_EQ(me.CurrentPublicChannel(), 2);
  me.ReqChangePublicChannel(99);
  EXPECT_EQ(say(EChannelType::World), kAlone);
  EXPECT_EQ(me.CurrentPublicChannel(), 2);
}

TEST_F(ChatServerTest, WhispersReachOneFamilyOrFail) {
  me.ReqDirectChat("Nobody", "hi");
  UpdateUntil([this] { return !me.DMAllList.empty(); });
  EXPECT_TRUE(me.DMList.at(me.CreateDMKey("Nobody"))[0].Failed);
  Heard();
  you.ReqDirectChat("Me", "ho");
  UpdateUntil([this] { return me.DMAllList.size() == 3; });
  const auto& talk = me.DMList.at(me.CreateDMKey("You"));
  EXPECT_EQ(Format("{0}: {1} {2}: {3}", talk[0].Name, talk[0].Message, talk[1].Name, talk[1].Message), "Me: ? You: ho");
}

TEST_F(ChatServerTest, RoomsAreEnteredAsTheirMasterLikes) {
  std::string told;
  const auto listen = [&told](Client& client, bool accepts) {
    client.PopUpAction = [&told, &client](const Str& text) { told += Format("{0}: {1}\n", client.FamilyName(), text); };
    client.YesOrNoAction = [&client, accepts](const auto& question) {
      const bool isInvited = question.Type == ClientLib::Chat::Clients::EYesOrNo::Invite;
      (client.*(isInvited ? &Client::ReqRoomInviteResponse : &Client::ReqRoomEnterAccept))(accepts, question.RequesterName);
    };
  };
  const auto await = [this](Client& client, bool isInRoom) { UpdateUntil([&] { return client.OnRoomEntered == isInRoom; }); };
  const auto awaitText = [&, this](std::string_view text) {
    UpdateUntil([&] { return told.ends_with(text); });
    told.clear();
  };
  listen(me, true);
  listen(you, true);

  me.ReqRoomCreate(false, 2);
  await(me, true);
  you.ReqRoomLoad(12, 1);
  UpdateUntil([this] { return you.Rooms.size() == 1; });
  const int32_t handle = you.Rooms.begin()->first;
  EXPECT_EQ(you.Rooms.at(handle).MasterName, "Me");

  you.ReqRoomEnter(handle, "");
  awaitText("잘못 된 요청입니다\n");
  you.ReqRoomEnterRequest(handle);  // the master accepts
  await(you, true);
  EXPECT_EQ(you.GetRoom().MemberNames, (Seq<Str>{"Me", "You"}));
  you.ReqRoomChat("hi");
  UpdateUntil([this] { return me.RoomChatList.back().Message == "hi"; });
  EXPECT_EQ(me.GetRoom().MemberNames, you.GetRoom().MemberNames);

  me.ReqRoomLeave();
  await(me, false);
  UpdateUntil([this] { return you.GetRoom().MasterName == "You"; });
  you.ReqRoomInviteRequest("Me");  // I accept
  await(me, true);
  me.ReqRoomMemberKick("You");
  awaitText("방장만 할 수 있습니다\n");
  you.ReqRoomMemberKick("Me");
  await(me, false);
  awaitText("추방당했습니다\n");
  you.ReqRoomInviteRequest("Me");
  awaitText("추방 당한 방에 들어 갈 수 없습니다\n");

  // A family that loses its connection leaves its room.
  server.reset();
  UpdateUntil([this] { return !me.IsConnected() && !you.IsConnected(); });
  server.emplace(port);
  await(you, false);
  me.ReqRoomLoad(12, 1);
  UpdateUntil([this] { return std::exchange(me.OnRoomUpdated, false) && me.Rooms.empty(); });
}

TEST_F(ChatServerTest, NonsenseHarmsOnlyItsSender) {
  const std::string nonsense[] = {"\n",
                                  "\xff\xfe{}\n",
                                  "Chat,{\"Type\":0,\"Message\":\"who?\"}\n",
                                  "Enter,{\"FamilyName\":null}\n",
                                  "Enter,{\"FamilyName\":\"Pest\"}\nEnter,{\"FamilyName\":\"Me\"}\n",
                                  "Enter,{\"FamilyName\":\"Pest\"}\nChat,{\"Type\":\n",
                                  std::string(100000, 'x')};
  for (const std::string& text : nonsense) {
    SCOPED_TRACE(text.substr(0, 80));
    asio::ip::tcp::iostream peer;
    peer.expires_after(std::chrono::seconds(5));
    peer.connect(LineServer::Address, std::to_string(port));
    peer << text << std::flush;
    while (peer.get() != EOF) {
    }
    EXPECT_NE(peer.error(), asio::error::operation_aborted) << "it is still there";
  }
  asio::ip::tcp::iostream half(LineServer::Address, std::to_string(port));
  half << "Enter,{\"FamilyName\":\"Me" << std::flush;
  me.ReqChat(EChannelType::World, "hi");
  EXPECT_EQ(Heard(), kBoth);
  half.close();
  me.ReqChat(EChannelType::World, "hi");
  EXPECT_EQ(Heard(), kBoth);
}

TEST_F(ChatServerTest, TheyMeetAgainWhenItHasBeenAway) {
  me.FieldName("Forest");
  server.reset();
  UpdateUntil([this] { return !me.IsConnected() && !you.IsConnected(); });
  server.emplace(port);
  UpdateUntil([this] { return !me.CurrentPublicChannels.empty() && !you.CurrentPublicChannels.empty(); });
  me.ReqChat(EChannelType::Zone, "hi");
  EXPECT_EQ(Heard(), kBoth);
}

}  // namespace
