// A packet for many clients, which is encoded once, when it is first sent.
#pragma once

#include "wire/Packet/PKS_BASE.h"
#include "wire/SocketLib/SocketData.h"
#include "zone/Fwd.h"

namespace ZoneServerLib {

class SharedPacket {
 public:
  // The packet must not change until it has been sent to all.
  explicit SharedPacket(const Packet::PKS_BASE& packet) : packet_(packet) {}
  SharedPacket(const SharedPacket&) = delete;

  // Does nothing for null: a player who is being removed from the map may have no client any more.
  void SendTo(Ptr<Client> client);

 private:
  const Packet::PKS_BASE& packet_;
  SocketLib::SocketData data_;
};

}  // namespace ZoneServerLib
