// Tells the player of services and connections that fail. Where nothing can go on, the button leads back to the login.
#pragma once

#include "base/Event.h"

namespace ClientLib {
class Client;
}

class ServiceErrors {
 public:
  // As long as it lives.
  explicit ServiceErrors(ClientLib::Client& client);

 private:
  const Subscription web_, webNotice_, state_, version_;
};

// The zone is lost: the game starts anew.
void OnForcedZoneServerDisconnect();
