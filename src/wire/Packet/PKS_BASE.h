// The base of every packet between client and zone. Packets are plain records
// named by their direction: CZ from client to zone, ZC from zone to client, CC
// within the client.
#pragma once

#include <cstdint>

#include "base/Ref.h"
#include "base/Str.h"

namespace Packet {

struct PKS_BASE {
  // For logs: the name of the class, for a record in a packet that of the packet.
  virtual Str ToString() const;
  // A copy of every field; null for a class without an id. A few packets share
  // their lists with the copy.
  virtual Ref<PKS_BASE> Clone();

 protected:
  PKS_BASE() = default;
  PKS_BASE(const PKS_BASE&) = default;
  PKS_BASE& operator=(const PKS_BASE&) = default;
  ~PKS_BASE() = default;
};

}  // namespace Packet
