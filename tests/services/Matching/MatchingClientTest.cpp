/*
 * Drives a matching client over a local socket against a scripted server and checks the packets it
 * writes, the messages it raises and when it leaves. SetUp subscribes, hands over the character
 * with Init and connects. After that the client takes in what has arrived when Update is called,
 * which Until repeats until a condition holds. A packet is one line: a name, an @ and JSON.
 */
#include "base/EnumInfo.h"
#include "base/Format.h"
#include "services/Matching/MatchingClient.h"
#include "tests/services/LineServer.h"

namespace {

using namespace ClientLib::Matching;
using Clients::MatchingClient;
using State = MatchingClient::ConnectState;

class MatchingClientTest : public testing::Test {
 protected:
  void SetUp() override {
    client.ExtraLogging = [this](MatchingClient::ELogLevel level, const Str& text) { log.push_back(Format("{0} {1}", level, text)); };
    client.OnMatchingMessage.SubscribeForever([this](MatchingMessage type, const IMatchMessage* message) {
      std::string text = Format("{0}", type);
      // The type decides which class the pointer is cast to. Members[0] is read without a check,
      // so the client must not raise an update that has no members.
      if (type == MatchingMessage::MATCH_UPDATE)
        text += Format(" {0}", static_cast<const MatchUpdateMessage*>(message)->Members[0].FamilyName);
      if (type == MatchingMessage::MATCH_SUCCESS) text += Format(" {0}", static_cast<const MatchSuccessMessage*>(message)->ChannelCode);
      // The state is read inside the callback, so " off" proves that the client had left before it
      // told its subscribers.
      messages.push_back(text + (client.ConnectedState() == State::CONNECT ? " on" : " off"));
    });
    client.Init("Me", "Hero", 5, 2, 900);
    Connect();
  }
  void Connect() { Connect(server); }
  void Connect(LineServer& to) {
    client.Connect(LineServer::Address, to.Port());
    to.Accept();
    // Zero seconds let the client work without bringing the next ping closer.
    Until([this] { client.Update(0); }, [this] { return client.ConnectedState() == State::CONNECT; });
  }
  void Receive(std::string_view lines, size_t count) { Receive(lines, count, server); }
  void Receive(std::string_view lines, size_t count, LineServer& from) {
    // Cleared before writing, so count covers only messages raised from here on.
    messages.clear();
    from.Write(lines);
    Until([this] { client.Update(0); }, [&] { return messages.size() >= count; });
  }

  LineServer server;
  MatchingClient client;
  std::vector<std::string> log, messages;
};

TEST_F(MatchingClientTest, TurnsPacketsIntoMessagesAndLeavesWhenTheMatchIsMade) {
  client.ReqMatchStart(3, "Me", "Hero", true, false, {});
  // The last three values come from Init, which takes the level (5) before the job (2). The empty
  // keyword is sent as null.
  EXPECT_EQ(server.Read(),
            "MatchStart@{\"DungeonId\":3,\"FamilyName\":\"Me\",\"PlayerName\":\"Hero\",\"IsHost\":true,"
            "\"IsAdditionalReward\":false,\"Keyword\":null,\"LastJobId\":2,\"LastLevel\":5,\"LastCombatPower\":900}");
  // Five lines give three messages: the ping raises none and the update without members is only
  // logged. Leading spaces are accepted, and the @ inside "a@b" must not split the packet again.
  Receive(
      "MatchStart@{\"IsSuccess\":true}\n  Ping@{}\nMatchUpdate@{}\nMatchUpdate@{\"Members\":[{\"FamilyName\":\"a@b\"}]}\n"
      "MatchResult@{\"ip\":\"h\",\"port\":1,\"channelCode\":\"1-2-3\"}\n",
      3);
  EXPECT_EQ(messages, (std::vector<std::string>{"MATCH_START on", "MATCH_UPDATE a@b on", "MATCH_SUCCESS 1-2-3 off"}));
  EXPECT_EQ(log.size(), 1u);  // the update without members
  EXPECT_EQ(server.Read(), "<end>");
}

TEST_F(MatchingClientTest, PingsEveryTenSecondsOfConnection) {
  client.Update(9.5);
  client.Update(0.5);
  EXPECT_EQ(server.Read(), "Ping@{}");
  // The count stands still while disconnected but is kept for the next connection: 8 + 1.5 = 9.5
  // sends nothing, so the cheat arrives first, and another 0.5 brings the ping.
  client.Update(8);
  client.Disconnect();
  client.Update(100);
  Connect();
  client.Update(1.5);
  client.ReqCheat("start");
  EXPECT_EQ(server.Read(), "Cheat@{\"Cheat\":\"start\"}");
  client.Update(0.5);
  EXPECT_EQ(server.Read(), "Ping@{}");
}

// The answer to a cancellation may come when the next match has begun.
TEST_F(MatchingClientTest, AnEarlierConnectionDoesNotEndTheNextMatch) {
  client.ReqMatchCancel("Me");
  // Cancelling changes the state at once, while the socket stays open for the answer.
  EXPECT_EQ(client.ConnectedState(), State::DISCONNECT);
  EXPECT_TRUE(client.SocketState());
  LineServer next;
  Connect(next);
  // Both the late answer and the close happen on the old connection. Neither may raise a message
  // or turn the new connection off.
  server.Write("MatchCancel@{\"playerName\":\"Hero\"}\n");
  server.Close();
  Receive("Error@{\"ErrorCode\":0}\n", 1, next);
  EXPECT_EQ(messages, std::vector<std::string>{"MATCH_ERROR on"});
}

TEST_F(MatchingClientTest, LeavesWhenRefusedOrNotUnderstood) {
  Receive("MatchStart@{\"isSuccess\":false}\n", 1);
  EXPECT_EQ(messages, std::vector<std::string>{"MATCH_START off"});
  // In turn: no @, a name that is not accepted, broken JSON and JSON null. Each ends the
  // connection with the same log text.
  for (const char* line : {"Hello", "MatchEnter@{}", "Ping@[", "Ping@null"}) {
    Connect();
    log.clear();
    server.Write(std::string(line) + "\n");
    Until([this] { client.Update(0); }, [this] { return client.ConnectedState() == State::DISCONNECT; });
    ASSERT_FALSE(log.empty());
    EXPECT_EQ(log[0], std::string("Fatal MatchingClient error - not found packet - ") + line);
  }
}

}  // namespace
