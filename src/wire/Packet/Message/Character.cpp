#include "wire/Packet/Message/Character.h"

#include "base/Format.h"
#include "wire/Packet/Describe.h"

namespace Packet {

template void Describe<Subject::Character>(PacketClass*);

namespace Message {

Str PKS_ZC_DEBUGMSG_FSM::ToString() const { return Format("{0} - {1} : {2}", PKS_BASE::ToString(), actionState, casterState); }

}  // namespace Message
}  // namespace Packet
