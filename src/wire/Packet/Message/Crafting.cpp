#include "wire/Packet/Message/Crafting.h"

#include "wire/Packet/Describe.h"

namespace Packet {

template void Describe<Subject::Crafting>(PacketClass*);

namespace Message {

Ref<PKS_BASE> PKS_ZC_LOOTBOX_RESULT::Clone() {
  ShareList(createItemsList);
  return PKS_BASE::Clone();
}

}  // namespace Message
}  // namespace Packet
