/*
 * Instantiates Describe for the Item subject, so other units can link to it.
 */
#include "wire/Packet/Message/Item.h"

#include "wire/Packet/Describe.h"

namespace Packet {
template void Describe<Subject::Item>(PacketClass*);
}  // namespace Packet
