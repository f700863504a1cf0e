#include <gtest/gtest.h>

#include <thread>

#include "base/Promise.h"
#include "client/Control/SkillRequests.h"
#include "client/Session/Exceptions.h"
#include "client/Session/WorldClock.h"
#include "client/Session/ZoneRequests.h"
#include "foundation/Util/Ping.h"
#include "foundation/Util/Time.h"
#include "tests/client/FakeZone.h"
#include "tests/support/LogLines.h"
#include "wire/Packet/Message/Social.h"
#include "wire/Packet/Message/World.h"
#include "wire/Packet/SetHandler.h"
#include "wire/SocketLib/ListenSocket.h"

namespace ClientLib {
namespace {

using namespace Packet::Message;

struct ConnectionTest : testing::Test {
  LogLines log;
  Tests::FakeZone zone;
  Client client;
  ConnectionTest() { client.Init(); }

  void Connect() {
    client.ConnectToPrivate(zone);
    client.Mode(ServerMode::ZONE);
    client.PingSoon();
    client.Update(0.1);
    zone.Take();
  }
  // The number of pings in so many frames.
  int CountPings(
      int frames, double seconds, const Func<void()>& each = [] {}) {
    int pings = 0;
    for (int i = 0; i < frames; ++i) {
      each();
      client.Update(seconds);
      const std::string sent = zone.Take();
      for (size_t at = 0; (at = sent.find("PING", at)) != sent.npos; ++at) ++pings;
    }
    return pings;
  }
};

struct Listener {
  std::string heard;
  void OnPacketReceive(PKS_ZC_PING& pks) { heard += "ping "; }
  void OnPacketReceive(PKS_ZC_KICKOUT& pks) { throw Error("broken"); }
};

TEST_F(ConnectionTest, PacketsReachAllHandlersWithTheNextFrame) {
  Connect();
  Listener listener, second;
  client.AddPacketHandler(listener);
  client.AddPacketHandler(second);  // of the same class: ignored
  std::string events;
  const auto subscription = client.OnPacketReceived.Subscribe([&](const auto& args) { events += args.Packet->ToString().view(); });

  PKS_ZC_PING ping;
  ping.timestamp = 50;
  zone.Say(ping);
  std::thread([&] { zone.Say(PKS_ZC_PING()); }).join();
  EXPECT_EQ(listener.heard, "");
  client.Update(0.25);
  EXPECT_EQ(listener.heard, "ping ping ");
  EXPECT_EQ(second.heard, "");
  EXPECT_EQ(events, "PKS_ZC_PINGPKS_ZC_PING");
  EXPECT_EQ(client.Clock->Now(), 0);  // the last one's

  // A packet that the client raises for itself during a frame comes with the next one.
  client.ReceiveVirtualPacket(ping);
  EXPECT_TRUE(client.RemovePacketHandler(second));
  client.Update(0.25);
  EXPECT_EQ(client.Clock->Now(), 50);
  EXPECT_EQ(listener.heard, "ping ping ");
}

TEST_F(ConnectionTest, TheNextSessionHearsNothingOfTheLast) {
  Connect();
  Listener listener;
  client.AddPacketHandler(listener);
  zone.Say(PKS_ZC_PING());
  client.Restart();
  client.Update(0.1);
  EXPECT_EQ(listener.heard, "");
}

TEST_F(ConnectionTest, PingsKeepTheConnectionAlive) {
  Connect();
  EXPECT_EQ(CountPings(40, 0.25), 10);
  client.PingSoon();
  EXPECT_EQ(CountPings(1, 0.01), 1);
  // Other requests put the next one off, but not for ever.
  EXPECT_EQ(CountPings(125, 0.5, [&] { ReqZoneGuildReload(client, PKS_CZ_GUILD_RELOAD::EReloadType::INFO); }), 2);
  client.PingAlways(true);
  EXPECT_GT(CountPings(20, 0.5, [&] { ReqZoneGuildReload(client, PKS_CZ_GUILD_RELOAD::EReloadType::INFO); }), 5);
}

TEST_F(ConnectionTest, RequestsOfAKindCanBeSpacedOut) {
  static double now;
  now = 1000;
  Util::Time::BootTimeSource = [] { return now; };
  EXPECT_TRUE(client.QueryAbleToSendPacket<PKS_CZ_PING>(0.5));
  EXPECT_FALSE(client.QueryPacketSendTime<PKS_CZ_PING>());
  ReqZonePing(client);  // goes nowhere, and counts all the same
  EXPECT_FALSE(client.QueryAbleToSendPacket<PKS_CZ_PING>(0.5));
  EXPECT_TRUE(client.QueryAbleToSendPacket<PKS_CZ_ONLOAD_ZONE>(0.5));
  EXPECT_TRUE(client.QueryPacketSendTime<PKS_CZ_PING>());
  now += 0.6;
  EXPECT_TRUE(client.QueryAbleToSendPacket<PKS_CZ_PING>(0.5));
  Util::Time::BootTimeSource = nullptr;

  client.Clock->Set(5);
  EXPECT_FALSE(client.SkillRequests->IsDuplicate(7, 70));
  EXPECT_TRUE(client.SkillRequests->IsDuplicate(7, 70));
  client.Clock->Set(5.2);
  EXPECT_FALSE(client.SkillRequests->IsDuplicate(7, 70));
  client.SkillRequests->Await(70);
  EXPECT_TRUE(client.SkillRequests->IsDuplicate(8, 70));
}

// A remote zone: real sockets.
struct RemoteTest : ConnectionTest {
  using Stream = std::shared_ptr<SocketLib::StreamSocket::IStreamSocket>;
  struct Accepted {
    std::mutex lock;
    Stream stream;
    std::vector<uint16_t> received;
  };
  const std::shared_ptr<Accepted> accepted = std::make_shared<Accepted>();
  SocketLib::ListenSocket server;

  // The stream's handler holds what holds the stream. The stream's end waits for a running handler, which may wait for the lock.
  ~RemoteTest() override {
    server.Disconnect();
    Stream last;
    const std::lock_guard guard(accepted->lock);
    last.swap(accepted->stream);
  }

  RemoteTest() {
    server.OnAccept([to = accepted](Stream stream) {
      stream->OnReceive([to](SocketLib::SocketData data) {
        const std::lock_guard guard(to->lock);
        to->received.push_back(data.Msg());
      });
      const std::lock_guard guard(to->lock);
      to->stream = stream;
    });
    server.Init(0);
  }
  template <class Condition>
  bool RunUntil(Condition condition) {
    for (int i = 0; i < 60'000 && !condition(); ++i) {
      client.Update(0.001);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return condition();
  }
  Stream Peer() {
    const std::lock_guard guard(accepted->lock);
    return accepted->stream;
  }
};

TEST_F(RemoteTest, ConnectsTalksAndDisconnects) {
  const Promise<> connected = client.ConnectToPublic("127.0.0.1", server.Port());
  EXPECT_EQ(client.State(), NetState::CONNECTING);
  EXPECT_THROW(client.ConnectToPublic("127.0.0.1", server.Port()), Error);
  EXPECT_THROW(client.Disconnect(ServerMode::NONE), Error);
  ASSERT_TRUE(RunUntil([&] { return connected.IsResolved() && Peer(); }));
  EXPECT_FALSE(client.IsConnectLocalServer());

  ReqZoneLoadFinish(client, 5);
  EXPECT_TRUE(RunUntil([&] {
    const std::lock_guard guard(accepted->lock);
    return accepted->received == std::vector<uint16_t>{7};
  }));
  PKS_ZC_PING ping;
  ping.timestamp = 500;
  Peer()->Send(Packet::Serializer::Serialize(ping), "ping");
  EXPECT_TRUE(RunUntil([&] { return client.Clock->Now() >= 500; }));

  client.Mode(ServerMode::ZONE);
  int forced = 0;
  client.OnForcedDisconnected.SubscribeForever([&] { ++forced; });
  const Promise<> ended = client.Disconnect(ServerMode::BARRACK);
  EXPECT_EQ(client.Mode(), ServerMode::BARRACK);
  ASSERT_TRUE(RunUntil([&] { return ended.IsResolved(); }));
  EXPECT_EQ(client.State(), NetState::DISCONNECTED);
  EXPECT_EQ(forced, 0);
}

TEST_F(RemoteTest, ADropDuringPlayIsReported) {
  int forced = 0;
  client.OnForcedDisconnected.SubscribeForever([&] { ++forced; });
  const Promise<> connected = client.ConnectToPublic("127.0.0.1", server.Port());
  ASSERT_TRUE(RunUntil([&] { return connected.IsResolved() && Peer(); }));
  client.Mode(ServerMode::ZONE);
  Peer()->Disconnect("test");
  EXPECT_TRUE(RunUntil([&] { return forced == 1; }));
  EXPECT_EQ(client.State(), NetState::DISCONNECTED);
  EXPECT_EQ(client.Connection(), ConnectType::None);
}

TEST_F(RemoteTest, ASilentZoneIsLeft) {
  int forced = 0;
  client.OnForcedDisconnected.SubscribeForever([&] { ++forced; });
  const Promise<> connected = client.ConnectToPublic("127.0.0.1", server.Port());
  ASSERT_TRUE(RunUntil([&] { return connected.IsResolved() && Peer(); }));
  client.Mode(ServerMode::ZONE);
  client.Update(1000);  // the machine has slept
  for (int i = 0; i < 88; ++i) client.Update(1);
  EXPECT_EQ(client.State(), NetState::CONNECTED);
  PKS_ZC_PING ping;
  ping.timestamp = 1e6;
  Peer()->Send(Packet::Serializer::Serialize(ping), "ping");
  ASSERT_TRUE(RunUntil([&] { return client.Clock->Now() >= 1e6; }));
  for (int i = 0; i < 89; ++i) client.Update(1);
  EXPECT_EQ(forced, 0);
  for (int i = 0; i < 2; ++i) client.Update(1);
  EXPECT_EQ(forced, 1);
  EXPECT_EQ(client.State(), NetState::DISCONNECTED);
}

TEST_F(RemoteTest, AFloodEndsTheConnection) {
  const Promise<> connected = client.ConnectToPublic("127.0.0.1", server.Port());
  ASSERT_TRUE(RunUntil([&] { return connected.IsResolved() && Peer(); }));
  client.Mode(ServerMode::ZONE);
  SocketLib::SocketData frame = Packet::Serializer::Serialize(PKS_ZC_PING());
  frame.Resize(900'000);
  for (int i = 0; i < 80; ++i) Peer()->Send(frame, "flood");
  const auto isRefused = [&] { return log.Take().find("The zone sends more than can be handled") != std::string::npos; };
  for (int i = 0; i < 60'000 && !isRefused(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  client.Update(0.01);
  EXPECT_EQ(client.State(), NetState::DISCONNECTED);
}

TEST_F(RemoteTest, AConnectionThatComesTooLateIsClosed) {
  const Promise<> late = client.ConnectToPublic("127.0.0.1", server.Port());
  for (int i = 0; i < 60'000 && !Peer(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  // Its notice waits, but the step of the timer comes first.
  client.Update(31);
  ASSERT_TRUE(late.IsRejected());
  client.ConnectToPrivate(zone);
  EXPECT_TRUE(RunUntil([&] { return !Peer()->IsConnected(); }));
  ReqZoneLoadFinish(client, 5);
  EXPECT_EQ(client.State(), NetState::CONNECTED);
  EXPECT_TRUE(client.IsConnectLocalServer());
  EXPECT_EQ(accepted->received.size(), 0u);
  EXPECT_EQ(zone.Take(), "PKS_CZ_ONLOAD_ZONE ");
}

TEST_F(RemoteTest, ARefusedConnectionRejects) {
  const int32_t port = server.Port();
  server.Disconnect();
  for (const char* host : {"127.0.0.1", "no.such.host.invalid"}) {
    const Promise<> refused = client.ConnectToPublic(host, port);
    ASSERT_TRUE(RunUntil([&] { return refused.IsRejected(); })) << host;
    refused.Catch([](const std::exception& error) { EXPECT_STREQ(error.what(), "Connected Fail - DISCONNECTED"); });
    EXPECT_EQ(client.Connection(), ConnectType::None);
  }
  EXPECT_THROW(client.ConnectToPublic("", port), ArgumentError);
  EXPECT_THROW(client.ConnectToPublic("a", -1), ArgumentError);
}

}  // namespace
}  // namespace ClientLib
