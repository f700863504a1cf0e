/*
 * Instantiates Describe for the reward packets, which fills their table slots.
 */
#include "wire/Packet/Message/Reward.h"

#include "wire/Packet/Describe.h"

namespace Packet {
template void Describe<Subject::Reward>(PacketClass*);
}  // namespace Packet
