/*
 * Instantiates Describe for the Family subject, so other units can link to it.
 */
#include "wire/Packet/Message/Family.h"

#include "wire/Packet/Describe.h"

namespace Packet {
template void Describe<Subject::Family>(PacketClass*);
}  // namespace Packet
