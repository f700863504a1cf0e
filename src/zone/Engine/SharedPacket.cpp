/*
 * Encodes a packet at the first send to a client and reuses those bytes for the rest.
 */
#include "zone/Engine/SharedPacket.h"

#include "wire/Packet/Serializer.h"
#include "zone/Engine/Client.h"

namespace ZoneServerLib {

void SharedPacket::SendTo(Ptr<Client> client) {
  if (!client) return;
  // The cast yields the start of the whole object, which is what the dynamic type from typeid
  // describes.
  if (!data_) data_ = Packet::Serializer::Serialize(dynamic_cast<const void*>(&packet_), typeid(packet_));
  client->SendPacket(data_);
}

}  // namespace ZoneServerLib
