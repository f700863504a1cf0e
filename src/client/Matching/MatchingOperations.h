// Finding others for a dungeon.
#pragma once

#include "client/Fwd.h"
#include "services/Matching/MatchingClient.h"

namespace ClientLib {

// What the matching service tells the client.
inline void OnMatchingMessage(Client& client, Matching::MatchingMessage type, const Matching::IMatchMessage* message) {}

}  // namespace ClientLib
