/*
 * Turns a received body into a packet: the message id selects the class, and the serializer
 * decodes the body as that class. Callers must test for null, which is the only sign of failure
 * they get.
 */
#include "wire/Packet/PacketParser.h"

#include "foundation/Logger/Log.h"
#include "wire/Packet/PacketList.h"
#include "wire/Packet/Serializer.h"

namespace Packet {

using Logger::Log::Error;

Ref<PKS_BASE> PacketParser::Parse(const SocketLib::SocketData& data) {
  const PacketClass* type = PacketList::Get(data.Msg());
  if (!type) {
    Error("PacketHandler", "Packet Parsing for {0} Requested, but no matching parser found.(PacketListCount:{1})", data.Msg(),
          PacketList::Count());
    return nullptr;
  }
  try {
    // Decoding errors arrive as exceptions and end here, so a malformed body costs one message.
    return Serializer::Parse(data.view(), *type);
  } catch (const std::exception& error) {
    Error("PacketHandler", "Packet Parsing error. id:{0}, - len:{1}, e: {2} ", data.Msg(), data.size(), error.what());
    return nullptr;
  }
}

}  // namespace Packet
