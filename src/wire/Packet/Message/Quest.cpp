/*
 * Instantiates Describe for the Quest subject, so other units can link to it.
 */
#include "wire/Packet/Message/Quest.h"

#include "wire/Packet/Describe.h"

namespace Packet {
template void Describe<Subject::Quest>(PacketClass*);
}  // namespace Packet
