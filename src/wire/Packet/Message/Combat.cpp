#include "wire/Packet/Message/Combat.h"

#include "wire/Packet/Describe.h"

namespace Packet {

template void Describe<Subject::Combat>(PacketClass*);

namespace Message {

Ref<PKS_BASE> PKS_ZC_FIELDOBJECT_DAMAGE::Clone() {
  ShareList(ExtraDamages);
  return PKS_BASE::Clone();
}

}  // namespace Message
}  // namespace Packet
