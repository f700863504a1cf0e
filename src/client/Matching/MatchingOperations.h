// Finding others for a dungeon. The matching service tells of the party through events of client.MClient; a complete one takes the player
// to the dungeon.
#pragma once

#include "base/Promise.h"
#include "client/Fwd.h"
#include "services/Matching/MatchingClient.h"

namespace ClientLib {

// Whether the wish was sent. Connects to the service first if need be, which needs an access token.
Promise<bool> AddMatching(Client& client, int32_t dungeonId, bool isHost, bool isAdditionalReward, const Str& keyword);
void CancelMatching(Client& client);

// Settles when the connection is up or has failed; it has 10 seconds.
Promise<> MatchingConnectAsync(Client& client, const Str& ip, int32_t port);
void MatchingDisconnect(Client& client);
// Handles the messages of the matching service.
void OnMatchingMessage(Client& client, Matching::MatchingMessage type, const Matching::IMatchMessage* message);

}  // namespace ClientLib
