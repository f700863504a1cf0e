// A packet for many clients: encoded for the first one who gets it.
#pragma once

#include "wire/Packet/PKS_BASE.h"
#include "wire/SocketLib/SocketData.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

class SharedPacket {
 public:
  // The packet stays as it is until the last one has got it.
  explicit SharedPacket(const Packet::PKS_BASE& packet) : packet_(packet) {}
  SharedPacket(const SharedPacket&) = delete;

  // A player who is being taken off the map may have no client any more.
  void SendTo(Ptr<Client> client);

 private:
  const Packet::PKS_BASE& packet_;
  SocketLib::SocketData data_;
};

}  // namespace ZoneServerLib
