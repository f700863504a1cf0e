#include "zone/Requests/IncomingPacketValidator.h"

namespace ZoneServerLib::Modules {

bool IncomingPacketValidator::IsValidatePacket(const Packet::PKS_BASE&) const { return true; }

}  // namespace ZoneServerLib::Modules
