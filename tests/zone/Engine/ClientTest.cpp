#include <gtest/gtest.h>

#include "tests/support/LogLines.h"
#include "tests/support/StandInModules.h"
#include "wire/Packet/Message/Dungeon.h"
#include "wire/Packet/Message/World.h"
#include "wire/Packet/PacketList.h"
#include "wire/Packet/Serializer.h"
#include "zone/Engine/Client.h"
#include "zone/Engine/ClientManager.h"
#include "zone/Engine/ClientSeqLog.h"
#include "zone/Engine/ClientStateMachine.h"
#include "zone/Engine/GameEngine.h"
#include "zone/Engine/LocalConnection.h"

using namespace ZoneServerLib;
using namespace Packet::Message;
using ConnectionProvider::LocalConnectionInstance;
using ConnectionProvider::LocalConnectionProvider;

namespace {

// The client program's end of a connection: what it has been sent, as text.
struct Listener {
  std::shared_ptr<IConnectionInstance> connection;
  std::string received;

  explicit Listener(GameEngine& engine) : connection(engine.ConnectionProvider()->Accept({})) {
    connection->ClientDispatchHandler([this](const SocketLib::SocketData& data) {
      (received += Packet::Serializer::Parse(data.view(), *Packet::PacketList::Get(data.Msg()))->ToString()) += ' ';
    });
  }
};

struct ClientTest : testing::Test {
  GameEngine engine{0, {std::make_shared<LocalConnectionProvider>()}};
  ClientManager& clients = engine.ClientMng();

  ClientTest() { ClientSeqLog::Enable = false; }
  ~ClientTest() override { ClientSeqLog::Enable = true; }
};

}  // namespace

TEST_F(ClientTest, JoinsAndLeavesWithTheFrame) {
  const auto client = std::make_shared<Client>(engine), other = std::make_shared<Client>(engine);
  EXPECT_EQ(other->SeqIndex, client->SeqIndex + 1);
  LogLines log;
  clients.AddClient(client);
  clients.AddClient(client);
  clients.AddClient(other);
  EXPECT_EQ(clients.ClientCount(), 0);
  clients.Update(0.1);
  EXPECT_EQ(clients.ClientCount(), 2);
  EXPECT_EQ(log.Take(), "E ClientManager: double login. client : ()\n");
  EXPECT_EQ(clients.FindBySeqIndex(other->SeqIndex), other.get());

  clients.RemoveClient(client);
  clients.RemoveClient(client);
  clients.Update(0.1);
  EXPECT_EQ(clients.Clients(), std::vector{other});
  EXPECT_EQ(log.Take(), "");
  clients.RemoveClient(client);
  clients.Update(0.1);
  EXPECT_EQ(log.Take(), "E ClientManager: remove client is failed. client not found\n");

  // A client that is added and removed between two frames isn't logged as missing.
  clients.AddClient(client);
  clients.RemoveClient(client);
  clients.Update(0.1);
  EXPECT_EQ(clients.Clients(), std::vector{other});
  EXPECT_EQ(log.Take(), "");
}

TEST_F(ClientTest, HearsTheZoneUntilItDisconnects) {
  Listener first(engine), second(engine);
  engine.UpdateFrame(0.1);
  PKS_ZC_PING ping;
  clients.Broadcast(ping);
  EXPECT_EQ(first.received, "PKS_ZC_PING ");
  EXPECT_EQ(second.received, "PKS_ZC_PING ");

  first.connection->ClientDisconnect();
  EXPECT_EQ(clients.ClientCount(), 2);
  clients.Broadcast(ping);
  EXPECT_EQ(first.received, "PKS_ZC_PING ");
  engine.UpdateFrame(0.1);
  engine.UpdateFrame(0.1);
  EXPECT_EQ(clients.ClientCount(), 1);

  const auto left = clients.Clients()[0];
  clients.Clear();
  EXPECT_EQ(second.connection->ConnectState(), ClientState::NotifyLeave);
  EXPECT_EQ(left->EnterState(), ClientState::Closed);
  EXPECT_TRUE(left->ProgressedEnd());
}

TEST_F(ClientTest, ARefusedRequestEndsTheFramesRequests) {
  struct Door : Tests::StandInDoor {
    std::string asked;
    bool IsValidatePacket(const Packet::PKS_BASE& request) override {
      (asked += request.ToString()) += ' ';
      return typeid(request) != typeid(PKS_CZ_ENTER_TESTMODE);
    }
  } door;
  Packet::PacketHandler handler;
  const auto client = std::make_shared<Client>(engine);
  LocalConnectionInstance connection(client, handler, door);
  client->Init({std::shared_ptr<void>(), &connection});
  connection.ConnectState(ClientState::Completed);

  connection.ClientSendPacket(Ref<PKS_CZ_PING>::New());
  connection.ClientSendPacket(Ref<PKS_CZ_ENTER_TESTMODE>::New());
  connection.ClientSendPacket(Ref<PKS_CZ_PING>::New());
  EXPECT_THROW(connection.ClientSendPacket(nullptr), ArgumentNullError);
  LogLines log;
  client->ProcessPacketMsgQueue();
  EXPECT_EQ(door.asked, "PKS_CZ_PING PKS_CZ_ENTER_TESTMODE ");
  EXPECT_EQ(log.Take(),
            "E ProcessPacketMsgQueue: impossible dispatch - Completed : PKS_CZ_ENTER_TESTMODE\n"
            "E LocalConnectionInstance: Packet Validation Failed. PKS_CZ_ENTER_TESTMODE\n");
  EXPECT_EQ(connection.ConnectState(), ClientState::NotifyLeave);
  client->ProcessPacketMsgQueue();
  EXPECT_EQ(door.asked, "PKS_CZ_PING PKS_CZ_ENTER_TESTMODE PKS_CZ_PING ");
  client->Dispose();
}

TEST_F(ClientTest, AnswersHowThePlayerLeaves) {
  Listener player(engine);
  engine.UpdateFrame(0.1);
  Client& client = *clients.Clients()[0];
  PKS_CZ_LEAVE_WORLD request;
  client.OnLeaveWorld(request);
  EXPECT_EQ(std::exchange(player.received, ""), "PKS_ZC_LEAVE_WORLD ");
  EXPECT_FALSE(client.ProgressedEnd());
  request.reason = static_cast<PKS_CZ_LEAVE_WORLD::REASON>(7);
  client.OnLeaveWorld(request);
  EXPECT_EQ(player.received, "PKS_ZC_SERVER_EXIT ");
  EXPECT_TRUE(client.ProgressedEnd());
}

TEST(ClientStateMachine, KnowsWhatEachStateTakes) {
  using enum ClientState;
  using ClientStateMachine::IsDispatch, ClientStateMachine::SetState;
  const PKS_CZ_ONLOAD_ZONE loaded;
  const PKS_CZ_PING ping;
  for (auto [state, previous, takesLoaded, takesPing] :
       std::initializer_list<std::tuple<ClientState, ClientState, bool, bool>>{{Incomplete, Incomplete, true, true},
                                                                               {Loading, Incomplete, true, true},
                                                                               {Completed, Loading, false, true},
                                                                               {NotifyLeave, Completed, false, false},
                                                                               {Closing, Completed, false, true},
                                                                               {Closing, NotifyLeave, false, false},
                                                                               {Closed, Closing, false, false}}) {
    EXPECT_EQ(IsDispatch(state, previous, loaded), takesLoaded) << static_cast<int>(state);
    EXPECT_EQ(IsDispatch(state, previous, ping), takesPing) << static_cast<int>(state);
  }
  EXPECT_TRUE(SetState(Completed, Loading));
  EXPECT_FALSE(SetState(Loading, NotifyLeave));
  EXPECT_FALSE(SetState(Closed, Loading));
}
