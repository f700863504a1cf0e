#include "zone/Requests/ClientPacketDispatcher.h"

#include "wire/Packet/SetHandler.h"

namespace ZoneServerLib::ClientPacketDispatchers {

void ClientPacketDispatcher::Register(Packet::PacketHandler& handler) { handler.SetHandler<ClientPacketDispatcher>(); }

}  // namespace ZoneServerLib::ClientPacketDispatchers
