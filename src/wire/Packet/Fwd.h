// Declares every packet class.
#pragma once

namespace Packet {

struct PKS_BASE;

namespace Message {
#define PACKET(id, subject, name) struct name;
#include "wire/Packet/Packets.def"
#undef PACKET
}  // namespace Message

}  // namespace Packet
