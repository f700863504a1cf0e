/*
 * Instantiates Describe for movement and gives its packets their text forms and, for action
 * states, a deep copy. The texts start with the PKS_BASE text.
 */
#include "wire/Packet/Message/Movement.h"

#include "base/Format.h"
#include "wire/Packet/Describe.h"

namespace Packet {

template void Describe<Subject::Movement>(PacketClass*);

namespace Message {

Str PKS_CZ_FIELDOBJECT_MOVEDIR::ToString() const { return Format("{0} - Dir({1:F3},{2:F3})", PKS_BASE::ToString(), dx, dy); }

Str PKS_ZC_FIELDOBJECT_MOVE_INFO::ToString() const {
  return Format("{0} - Pos({1:F2}, {2:F2}) {3}, ts:{4}", PKS_BASE::ToString(), x, y, moveType, timestamp);
}

Str PKS_ZC_FIELDOBJECT_ACTIONFSM::ToString() const {
  return Format("{0} = {1} : {2}, {3}, killer:{4} hasAttacker: {5}, hasAttach: {6}", PKS_BASE::ToString(), handle, action, timestamp,
                killerHandle, !attack_info.IsNull(), !attached_info.IsNull());
}

Ref<PKS_BASE> PKS_ZC_FIELDOBJECT_ACTIONFSM::Clone() {
  // Copying *this copies the references too, so both packets would share their details; the next
  // two lines replace them with copies of their own.
  auto copy = Ref<PKS_ZC_FIELDOBJECT_ACTIONFSM>::New(*this);
  copy->attack_info = CopyOf(attack_info);
  copy->attached_info = CopyOf(attached_info);
  return copy;
}

}  // namespace Message
}  // namespace Packet
