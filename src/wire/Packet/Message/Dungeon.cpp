#include "wire/Packet/Message/Dungeon.h"

#include "wire/Packet/Describe.h"

namespace Packet {
template void Describe<Subject::Dungeon>(PacketClass*);
}  // namespace Packet
