// Received message bodies as packet objects.
#pragma once

#include "wire/Packet/PKS_BASE.h"
#include "wire/SocketLib/SocketData.h"

namespace Packet::PacketParser {

// Null, with a line in the log, for an unknown id and for a body that doesn't decode as its packet.
Ref<PKS_BASE> Parse(const SocketLib::SocketData& data);

}  // namespace Packet::PacketParser
