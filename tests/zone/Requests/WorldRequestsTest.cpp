/*
 * Sends requests of a player's client to the zone and checks what comes back: reply packets, log
 * lines and the state of the connection. The fixture shares one fake service, one stage and one
 * player between the steps of a test, and Ask gives a packet object straight to the dispatcher.
 * Taking replies or log lines also removes them, so a later check sees only what is new. The last
 * test uses no fixture and sends serialized packets through a local connection.
 */
#include <gtest/gtest.h>

#include "rules/ServiceCommon/Services.h"
#include "tests/support/LogLines.h"
#include "tests/support/Stage.h"
#include "tests/zone/FakeService.h"
#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/World.h"
#include "wire/Packet/PacketList.h"
#include "wire/Packet/Serializer.h"
#include "zone/Engine/LocalConnection.h"
#include "zone/Requests/ClientPacketDispatcher.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using FeeAnswer = Web::DungeonFeeReset::Response;

namespace {

struct Service : FakeService {
  Promise<FeeAnswer> Fee;
  Service() {
    // Captures this and not the promise, so a request gets the promise that Fee holds at that
    // moment. A test has to replace Fee before it asks.
    On([this](const Web::DungeonFeeReset&) { return Fee; });
  }
};

struct WorldRequestsTest : testing::Test {
  std::shared_ptr<Service> service = std::make_shared<Service>();
  // Needs service to be declared above it, as members are initialised in that order; client in
  // turn refers to the stage.
  Tests::Stage stage{"test_field", {service}};
  Tests::FakeClient& client = stage.AddPlayer();
  LogLines log;

  void Ask(const auto& request) { client.Zone->PacketDispatchInst().OnPacketReceive(request); }
};

}  // namespace

TEST_F(WorldRequestsTest, AConnectionEntersOnce) {
  client.State = ClientState::Incomplete;
  PKS_CZ_ENTER_WORLD enter;
  enter.AccessToken = "token";
  Ask(enter);
  EXPECT_EQ(client.State, ClientState::Loading);
  EXPECT_TRUE(client.Zone->PersistencyClient());
  // Empties the log and the received packets, so that what follows comes from the second request
  // alone.
  log.Take();
  client.Received.clear();
  Ask(enter);
  EXPECT_EQ(log.Take(), "I PKS_CZ_ENTER_WORLD: channel 0\nE PKS_CZ_ENTER_WORLD: dup req\n");
  EXPECT_TRUE(client.Received.empty());
  Ask(PKS_CZ_ENTER_DUNGEON());
  EXPECT_EQ(client.Take<PKS_ZC_BACK_LAST_SERVER>().size(), 1u);

  client.Zone->ZoneLoadFinish = false;
  Ask(PKS_CZ_ONLOAD_ZONE());
  EXPECT_TRUE(client.Zone->ZoneLoadFinish);
}

TEST_F(WorldRequestsTest, ADungeonThatNeverComesSendsThePlayerBack) {
  PKS_CZ_ENTER_DUNGEON enter;
  enter.ChannelCode = "0-2001-9";
  enter.SameDaemon = true;
  Ask(enter);
  // Nothing is sent back after 98, one packet after 98 + 4 = 102: the wait has to end between the
  // two.
  stage.Run(98, 1);
  EXPECT_TRUE(client.Take<PKS_ZC_BACK_LAST_SERVER>().empty());
  stage.Run(4, 1);
  EXPECT_EQ(client.Take<PKS_ZC_BACK_LAST_SERVER>().size(), 1u);
  EXPECT_NE(log.Take().find("E PKS_CZ_ENTER_DUNGEON: Timeout:waiting dungeon\n"), std::string::npos);
}

TEST_F(WorldRequestsTest, FeesAreResetByTheService) {
  using enum PKS_ZC_RESET_DUNGEON_FEE::ErrorCode;
  client.Zone->InitializePersistency("token");
  PKS_CZ_RESET_DUNGEON_FEE request;
  request.dungeonType = 3;
  // The numbers are cast to the service's result codes; 1 becomes OK, while 0 and 5 both become
  // UNKNOWN. The first pair fixes the element type for the braced ones after it.
  for (auto [result, error] : {std::pair(0, UNKNOWN), {1, OK}, {2, NOT_ENOUGH_TP}, {3, NOT_FOUND}, {4, OVER_RESET_COUNT}, {5, UNKNOWN}}) {
    // The promise of the last round is resolved already. A new one keeps this request open, which
    // the next check relies on.
    service->Fee = {};
    Ask(request);
    EXPECT_TRUE(client.Take<PKS_ZC_RESET_DUNGEON_FEE>().empty());
    service->Fee.Resolve({.Result = static_cast<FeeAnswer::ResultCode>(result)});
    const auto replies = client.Take<PKS_ZC_RESET_DUNGEON_FEE>();
    ASSERT_EQ(replies.size(), 1u);
    EXPECT_EQ(replies[0].error, error);
    // The answer above sets only Result, so the 3 has to come from the request.
    EXPECT_EQ(replies[0].dungeonType, 3);
  }

  // The client has gone: no reply is sent.
  service->Fee = {};
  Ask(request);
  // Keeps the player object alive while the connection lets go of it.
  const auto player = client.Zone->Player().get()->shared_from_this();
  client.Zone->Player(nullptr);
  log.Take();
  service->Fee.Resolve({});
  EXPECT_EQ(log.Take(), "E ClientPacketDispatcher: Client Disposed\n");
  service->Fee = {};
  auto other = std::make_shared<Client>(stage.Engine);
  other->Init(std::make_shared<Tests::FakeClient>());
  other->InitializePersistency("token");
  other->PacketDispatchInst().OnPacketReceive(request);
  // Here the connection itself goes while the answer is pending, not just its player.
  other.reset();
  log.Take();
  service->Fee.Resolve({});
  EXPECT_EQ(log.Take(), "E ClientPacketDispatcher: Client Disposed\n");
  EXPECT_TRUE(client.Take<PKS_ZC_RESET_DUNGEON_FEE>().empty());
}

TEST_F(WorldRequestsTest, APlayerMayGoToADungeonAlone) {
  client.Zone->InitializePersistency("token");
  PKS_CZ_MOVE_DUNGEON request;
  request.DungeonId = 1;
  Ask(request);
  EXPECT_EQ(service->Take(), "dungeon 1 ");
}

TEST_F(WorldRequestsTest, WhoAsksToLeaveWithoutAHeroIsRefused) {
  client.Zone->Player(nullptr);
  Ask(PKS_CZ_MOVE_DUNGEON());
  Ask(PKS_CZ_LEAVE_CHANNEL());
  const auto replies = client.Take<PKS_ZC_LEAVE_CHANNEL>();
  ASSERT_EQ(replies.size(), 2u);
  for (const auto& reply : replies) EXPECT_FALSE(reply.ReadyToMove);
}

// From the player's program to a handler and back, each in its own frame.
TEST(Requests, GoThroughTheConnectionToTheirHandlers) {
  Tests::EngineTables tables;
  GameEngine engine(0, {std::make_shared<ConnectionProvider::LocalConnectionProvider>()});
  engine.AfterInit();
  const auto connection = engine.ConnectionProvider()->Accept({});
  std::vector<std::string> received;
  connection->ClientDispatchHandler([&](const SocketLib::SocketData& data) {
    received.emplace_back(Packet::Serializer::Parse(data.view(), *Packet::PacketList::Get(data.Msg()))->ToString());
  });
  engine.UpdateFrame(0.1);
  connection->ClientSendPacket(Ref<PKS_CZ_PING>::New());
  connection->ClientSendPacket(Ref<PKS_CZ_LEAVE_WORLD>::New());
  // Sent packets wait for the next UpdateFrame, which answers both in the order they were sent.
  EXPECT_TRUE(received.empty());
  engine.UpdateFrame(0.1);
  EXPECT_EQ(received, (std::vector<std::string>{"PKS_ZC_PING", "PKS_ZC_LEAVE_WORLD"}));
}
