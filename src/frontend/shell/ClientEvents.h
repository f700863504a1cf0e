// What the player and the device learn from the client's own events: messages of guild and mailbox, a lost connection, the access token
// that the next start needs.
#pragma once

#include "base/DateTime.h"
#include "base/Event.h"
#include "base/Seq.h"
#include "services/WebGameService/Fwd.h"

namespace ClientLib {
class Client;
}

class ClientEvents {
 public:
  // As long as it lives.
  explicit ClientEvents(ClientLib::Client& client);

 private:
  void Tell(const Seq<WebGameService::Contracts::Models::UserEventData>& events);
  void UpdateAccessToken(bool isLogout);

  ClientLib::Client& client_;
  DateTime nextSave_ = DateTime::UtcNow();  // of the settings
  Subscription session_, disconnected_, replaced_, answered_, mode_;
};
