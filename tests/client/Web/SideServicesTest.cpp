/*
 * Checks the client's chat, matching, market and zone trades against peers on this machine: a line
 * server for chat and matching, an HTTP server for the market and a fake zone for trades. The
 * tests step the client's frames themselves, with Update for an exact amount of time or RunUntil
 * for an event. Matching takes two steps: the web game service names a host and port, and the
 * client then connects there and sends its start.
 */
#include "client/Chat/ChatOperations.h"
#include "client/Market/MarketOperations.h"
#include "client/Matching/MatchingOperations.h"
#include "client/World/FieldMap.h"
#include "client/World/FieldObject.h"
#include "rules/ServiceCommon/Services.h"
#include "services/LocalServices/HttpServer.h"
#include "services/WebGameService/Account.h"
#include "tests/client/Web/Online.h"
#include "tests/services/LineServer.h"
#include "tests/support/Tables.h"
#include "wire/Packet/Message/Shop.h"

namespace ClientLib {
namespace {

using LocalServices::Account;
using WebGameService::Contracts::GetMatchingServer;

// The services beside the web game service.
struct SideServicesTest : Tests::Online {
  Tests::Tables tables{R"(<idspace id="Dungeon"><class ClassId="3" ClassName="Crypt"/></idspace>)",
                       R"(<idspace id="Zone"><class ClassId="1" ClassName="Meadow"/><class ClassId="2" ClassName="Cave"/></idspace>)",
                       R"(<idspace id="PC"><class ClassId="1" ClassName="Warrior"/></idspace>)"};
  LineServer service;

  void Update(double elapsed = 0) { client.Update(elapsed); }
  // Only swaps the map; the chat notices the new zone in the updates that follow.
  void Enter(int32_t zoneId) { client.CurrentFieldMap = Ref<FieldMap>::New(IES::IESTableManager::GetClass("Zone", zoneId), client); }
};

// Chat.

TEST_F(SideServicesTest, AddressesOfTheChatService) {
  client.Chat->Address(" chat.example:77 ");
  EXPECT_EQ(client.Chat->ServiceInfo(), "tcp://chat.example:77");
  // No port, a port that is no number, too many colons, and nothing: they are logged and leave the
  // good address in place.
  for (const char* wrong : {"chat.example", "host:port", "::1:80", ""}) {
    log.Take();
    client.Chat->Address(wrong);
    EXPECT_EQ(log.Take(), "E Client: chat client init error - unknown ip type : " + std::string(wrong) + "\n");
  }
  EXPECT_EQ(client.Chat->ServiceInfo(), "tcp://chat.example:77");
}

TEST_F(SideServicesTest, WithoutAChatClientNothingIsKnown) {
  // No address has been set, so there is no chat client to enter with. The calls below must cope
  // with that and give -1, false and an empty list.
  client.Chat->Enter();
  EXPECT_EQ(log.Take(), "E Client: not found chatting server endPoints\n");
  ReqChatRoomEnterAccept(client, true, "Who");
  EXPECT_EQ(CurrentChannel(client), -1);
  EXPECT_FALSE(IsConnectedChatService(client));
  EXPECT_TRUE(ChatOf(client).Rooms.empty());
}

TEST_F(SideServicesTest, AChatThatIsNowhereHoldsNobodyUp) {
  client.Chat->Address(std::string(80, 'x') + ":77");  // no name is as long: nobody is asked for it
  // A name that can't be found must not throw here; it shows as a log line instead. Take empties
  // the log, so the pieces are gathered in lines.
  EXPECT_NO_THROW(client.Chat->Enter());
  std::string lines;
  RunUntil([&] { return (lines += log.Take()).find("isn't known") != std::string::npos; });
  EXPECT_FALSE(IsConnectedChatService(client));
}

TEST_F(SideServicesTest, ChatFollowsThePlayer) {
  client.Chat->Address(Format("{0}:{1}", LineServer::Address, service.Port()));
  Enter(1);
  client.Chat->Enter();
  service.Accept();
  RunUntil([&] { return IsConnectedChatService(client); });
  EXPECT_EQ(service.Read().find("Enter,"), 0u);
  // The chat isn't told of this; it finds the new name during the next update and passes it on.
  family.Guild.Name = "Owls";
  Update();
  const std::string guild = service.Read();
  EXPECT_NE(guild.find("Owls"), guild.npos) << guild;
  Enter(2);
  Update();
  Update();
  const std::string zoneChannel = service.Read();
  EXPECT_NE(zoneChannel.find("Cave"), zoneChannel.npos) << zoneChannel;

  // Nobody is there any more; 5 seconds later it tries again.
  service.Close();
  RunUntil([&] { return !IsConnectedChatService(client); });
  EXPECT_FALSE(ReqChatDirectChat(client, "Ann", "lost"));
  // 4.9 seconds are short of the 5, and 0.2 more make 5.1, so the attempt starts in the second
  // update.
  Update(4.9);
  EXPECT_EQ(client.Chat->Service()->ConnectState(), Chat::Clients::Client::State::Disconnect);
  Update(0.2);
  service.Accept();
  RunUntil([&] { return IsConnectedChatService(client); });
  while (service.Read().find("Enter,") != 0) {
  }
  EXPECT_TRUE(ReqChatDirectChat(client, "Ann", "heard"));
  const std::string said = service.Read();
  EXPECT_NE(said.find("heard"), said.npos) << said;
  client.Chat->Leave();
  EXPECT_FALSE(client.Chat->Service());
}

// Matching.

struct MatchingTest : SideServicesTest {
  MatchingTest() {
    client.Init();
    client.Player = Ref<FieldObject>::New(IES::IESTableManager::GetClass("PC", 1), 1, client);
    client.Player->Name = "Ada";
    SetServer(true, service.Port());
    // Drops what the setup has logged, since a test compares the whole log with nothing.
    log.Take();
  }
  void SetServer(bool isOpened, int32_t port, const Str& host = LineServer::Address) {
    server.On<GetMatchingServer>([=](Account&, const GetMatchingServer&) { return GetMatchingServer::Response{isOpened, host, port}; });
  }
  Promise<bool> Add() { return AddMatching(client, 3, true, false, "fun"); }
  Promise<bool> AddAndAccept() {
    const auto promise = Add();
    // The port comes from the web game service, so no connection can arrive until that answer is
    // in; Accept follows once the client has left DISCONNECT.
    RunUntil([&] { return client.Matching->Service().ConnectedState() != Matching::Clients::MatchingClient::ConnectState::DISCONNECT; });
    service.Accept();
    return promise;
  }
};

TEST_F(MatchingTest, FindsTheServiceOnce) {
  EXPECT_TRUE(Wait(AddAndAccept()));
  EXPECT_EQ(service.Read().find(R"(MatchStart@{"DungeonId":3,"FamilyName":"Us","PlayerName":"Ada","IsHost":true)"), 0u);
  // The connection is there already: the promise is resolved without a frame, and the start is
  // sent again.
  EXPECT_TRUE(Add().Value());  // at once
  EXPECT_EQ(service.Read().find("MatchStart@"), 0u);
  EXPECT_EQ(ErrorOf(AddMatching(client, 4, true, false, "")), "dungeon class id is wrong : 4");
}

TEST_F(MatchingTest, AfterACancellationANewConnectionIsMade) {
  Wait(AddAndAccept());
  service.Read();
  CancelMatching(client);
  EXPECT_EQ(service.Read().find("MatchCancel@"), 0u);
  // The service is slow to close the old one.
  EXPECT_TRUE(Wait(AddAndAccept()));
  EXPECT_EQ(service.Read().find("MatchStart@"), 0u);
}

TEST_F(MatchingTest, WithoutAService) {
  SetServer(false, 0);
  // A closed service is a plain false without a log line; a port where nobody listens is also
  // false, but logged as an error.
  EXPECT_FALSE(Wait(Add()));
  EXPECT_EQ(log.Take(), "");
  SetServer(true, 1);
  EXPECT_FALSE(Wait(Add()));
  EXPECT_NE(log.Take().find("E MatchingServerRequest: ip:127.0.0.1, port:1, ex:MatchingServer connect fail\n"), std::string::npos);
  SetServer(true, 1, std::string(80, 'x'));  // no name is as long: nobody is asked for it
  EXPECT_NE(ErrorOf(Add()), "");
}

// The market.

TEST_F(SideServicesTest, OneMarketSearchAtATime) {
  LocalServices::HttpServer market([](const auto& request) {
    return LocalServices::HttpServer::Answer{
        200, request.Query.find("page=3") == std::string::npos ? R"({"result":0,"ItemList":[{}]})" : R"({"result":5,"message":"no"})"};
  });
  client.Market->Address(market.Url());
  int32_t rejected = 0;
  client.Market->OnReject.SubscribeForever([&] { ++rejected; });
  const auto search = [&](int32_t page) { return client.Market->Search("Weapon", "", page, "", "", ""); };
  // Still on its way when the next search comes, which is refused as a duplicate. Between the two,
  // OnReject is raised once, and after the failure a search is accepted again.
  const auto first = search(3);
  EXPECT_EQ(ErrorOf(search(1)), "dup request");
  EXPECT_NE(ErrorOf(first).find("no"), std::string::npos);
  EXPECT_EQ(rejected, 1);
  EXPECT_EQ(Wait(search(1)).size(), 1u);
  EXPECT_EQ(rejected, 1);
}

TEST_F(SideServicesTest, TradesGoByName) {
  ReqZoneMarketAction(client, ServiceCommon::EMarketServiceAction::buySome, 7, 3);
  const auto& action = zone.LastRequest<Packet::Message::PKS_CZ_MARKET_ACTION>();
  // The action travels as the name of the enumerator, not as its number.
  EXPECT_EQ(action.Action, "buySome");
  EXPECT_EQ(action.MarketIdx, 7u);
  EXPECT_EQ(action.Amount, 3);
}

}  // namespace
}  // namespace ClientLib
