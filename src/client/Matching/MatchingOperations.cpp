/*
 * Puts the player up for a dungeon match and follows up when a party is found. AddMatching checks
 * the request and packs it into a Wish, which is sent at once over a live connection. Otherwise
 * the web service is asked for the server, its host is resolved, Connect waits for the connection,
 * and then the wish goes out. The match itself comes later as a message, which the subscription
 * made in the constructor passes on to MatchingToPublic.
 */
#include "client/Matching/MatchingOperations.h"

#include "base/PromiseTimer.h"
#include "client/Account/FamilyInfo.h"
#include "client/Session/ZoneConnections.h"
#include "client/Web/WebCall.h"
#include "client/World/FieldObject.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "services/Sockets/AddressSearch.h"
#include "services/WebGameService/Account.h"

namespace ClientLib {

using Matching::Clients::MatchingClient;
using State = MatchingClient::ConnectState;
using WebGameService::Contracts::GetMatchingServer;

namespace {

constexpr float kConnectTimeout = 10;  // seconds

Str PlayerName(const Client& client) { return client.Player && !client.Player->Name.empty() ? client.Player->Name : ""; }

// A request for a match. The names are those at the time of the request.
struct Wish {
  // Held by value, because the wish is copied into callbacks that run after AddMatching has
  // returned.
  int32_t DungeonId;
  Str FamilyName, PlayerName;
  bool IsHost, IsAdditionalReward;
  Str Keyword;

  void Send(MatchingClient& matching) const {
    matching.ReqMatchStart(DungeonId, FamilyName, PlayerName, IsHost, IsAdditionalReward, Keyword);
  }
};

// Settles when the connection is up or has failed.
Promise<> Connect(Client& client, const Str& address, int32_t port) {
  MatchingClient& matching = client.Matching->Service();
  const auto player = client.Player;
  // Comes before the check below, so the player's details are handed over even if a connection
  // came up while the address was being looked up. Without a player the name is empty and the
  // numbers are 0.
  matching.Init(client.FamilyData->FamilyName, PlayerName(client), player ? player->Level() : 0,
                player && player->JobClass ? player->JobClass->ClassId() : 0, player ? player->GetIntOrDefault("OverAllPoint") : 0);
  if (client.Matching->IsConnected()) return Promise<>::Resolved();
  // In place of a connection whose match was cancelled: from here on the state is that of the new one.
  matching.Connect(address, port);
  // Ends in one of three ways: connected with a working socket, disconnected, or out of time. The
  // disconnect is tested before the time, so a failed connection is reported as such and not as a
  // timeout.
  return client.WaitUntil([&matching](const TimeData& time) {
    if (matching.ConnectedState() == State::CONNECT && matching.SocketState()) {
      Logger::Log::Debug("MatchingConnectAsync", "Matching server connected");
      return true;
    }
    if (matching.ConnectedState() == State::DISCONNECT) throw Error("MatchingServer connect fail");
    if (time.ElapsedTime > kConnectTimeout) throw Error("Matching time out");
    return false;
  });
}

// Asks where the service is, and connects to it.
Promise<bool> EnterMatchingServer(Client& client, const Wish& wish) {
  // The Catch below covers only connecting and sending, which give false. If the web call fails or
  // the host has no address, the caller's promise is rejected instead.
  return WebCall(client, GetMatchingServer{}).Then([&client, wish](const GetMatchingServer::Response& server) {
    // A closed service is an ordinary answer: false, with nothing logged.
    if (!server.IsOpened) return Promise<bool>::Resolved(false);
    const Sockets::AddressSearch search(server.Ip);
    return client.WaitUntil([search](const TimeData&) { return search.IsOver(); }).Then([&client, search, server, wish] {
      return Connect(client, search.Address(), server.Port)  // a host without an address is an error of its own
          .Then([&client, wish] {
            wish.Send(client.Matching->Service());
            return true;
          })
          .Catch([server](const std::exception& error) {
            Logger::Log::Error("MatchingServerRequest", "ip:{0}, port:{1}, ex:{2}", server.Ip, server.Port, error.what());
            return false;
          });
    });
  });
}

}  // namespace

// The message type tells which class the message has, so the cast is valid only after the check
// for MATCH_SUCCESS. The subscription is declared after the service and is therefore destroyed
// before it.
MatchingLink::MatchingLink(Client& client)
    : Subject(client),
      messages_(service_.OnMatchingMessage.Subscribe([&client](Matching::MatchingMessage type, const Matching::IMatchMessage* message) {
        if (type != Matching::MatchingMessage::MATCH_SUCCESS || !message) return;
        const auto& dungeon = static_cast<const Matching::MatchSuccessMessage&>(*message);
        MatchingToPublic(client, PlayerName(client), dungeon.Ip, dungeon.Port, dungeon.ChannelCode);
      })) {}

bool MatchingLink::IsConnected() const { return service_.ConnectedState() == State::CONNECT; }

void MatchingLink::Forget(Ended what) {
  // Other endings, such as that of a zone, keep the connection, so that a wish can outlast a
  // change of zone.
  if (what == Ended::Session) service_.Disconnect();
}

// Rejected for an unknown dungeon or without a player. True means that the request went out, not
// that a party was found.
Promise<bool> AddMatching(Client& client, int32_t dungeonId, bool isHost, bool isAdditionalReward, const Str& keyword) {
  if (!IES::IESTableManager::GetClass("Dungeon", dungeonId)) {
    const Str message = Format("dungeon class id is wrong : {0}", dungeonId);
    return Promise<bool>::Rejected(OutOfRangeError("dungeonId", message));
  }
  if (!client.Player) return Promise<bool>::Rejected(Error("player is null!"));
  const Wish wish{dungeonId, client.FamilyData->FamilyName, client.Player->Name, isHost, isAdditionalReward, keyword};
  if (!client.Matching->IsConnected()) return EnterMatchingServer(client, wish);
  // Here the wish is sent within the call, so an exception is turned into false, as the Catch does
  // on the longer way.
  try {
    wish.Send(client.Matching->Service());
    return Promise<bool>::Resolved(true);
  } catch (const std::exception& error) {
    Logger::Log::Error("Client", "AddMatching - {0}", error.what());
    return Promise<bool>::Resolved(false);
  }
}

void CancelMatching(Client& client) {
  if (client.Matching->IsConnected()) {
    // The request names only the family, not a dungeon. The connection stays open.
    client.Matching->Service().ReqMatchCancel(client.FamilyData->FamilyName);
  } else {
    Logger::Log::Debug("Client_Matching CancelMatching()", "MatchingServer is not connected.");
  }
}

}  // namespace ClientLib
