// Checks what the zone takes from its clients.
#pragma once

#include "zone/Contracts/IServerModule.h"

namespace ZoneServerLib::Modules {

class IncomingPacketValidator final : public IServerModule {
 public:
  bool IsValidatePacket(const Packet::PKS_BASE& packet) const;
};

}  // namespace ZoneServerLib::Modules
