/*
 * Describes the world packets and gives PKS_ZC_ENTER_ZONE a fuller log text.
 */
#include "wire/Packet/Message/World.h"

#include "base/Format.h"
#include "wire/Packet/Describe.h"

namespace Packet {

template void Describe<Subject::World>(PacketClass*);

namespace Message {

// Leaves out channelCode and the look direction.
Str PKS_ZC_ENTER_ZONE::ToString() const { return Format("{0} = ({1}, {2}, {3})", PKS_BASE::ToString(), zoneID, result, timestamp); }

}  // namespace Message
}  // namespace Packet
