// Answers the requests of one client.
#pragma once

#include "zone/Objects/Fwd.h"

namespace Packet {
class PacketHandler;
}

namespace ZoneServerLib::ClientPacketDispatchers {

class ClientPacketDispatcher {
 public:
  // The table of requests, which all clients share.
  static void Register(Packet::PacketHandler& handler);

  explicit ClientPacketDispatcher(Client& client) : m_client(client) {}

 private:
  Client& m_client;
};

}  // namespace ZoneServerLib::ClientPacketDispatchers
