// The zone server in the client's process, with the modules that it runs on.
#pragma once

#include "client/Fwd.h"
#include "zone/Engine/LocalServer.h"

namespace LocalServer::Kv7 {

class LocalServer_Zelkor : public ZoneServerLib::Hosting::Local::LocalServer {
 public:
  using LocalServer::LocalServer;
  // Once the data tables are loaded. The argument doesn't matter.
  void Init(const Str& argument = {}) override;
};

// Gives the client a zone server and makes it ready; null if it has one. The caller keeps it for as long as the client.
// An error is logged, and the server stays.
std::unique_ptr<LocalServer_Zelkor> LocalServerInit(ClientLib::Client& client);

}  // namespace LocalServer::Kv7
