// Sends packets to the client of an object, or to all clients near it.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class INetworkingObject {
 public:
  // False without a client.
  virtual bool SendPacket(const Packet::PKS_BASE& pks) { return {}; }
  virtual bool BroadcastPacket_InRange(const Packet::PKS_BASE& pks) { return {}; }

 protected:
  ~INetworkingObject() = default;
};

}  // namespace ZoneServerLib::Contracts
