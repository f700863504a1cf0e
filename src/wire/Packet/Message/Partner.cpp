/*
 * Instantiates Describe for the Partner subject, so other units can link to it.
 */
#include "wire/Packet/Message/Partner.h"

#include "wire/Packet/Describe.h"

namespace Packet {
template void Describe<Subject::Partner>(PacketClass*);
}  // namespace Packet
