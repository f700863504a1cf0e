/*
 * Describes the social packets and prepares the lists of two of them for cloning.
 */
#include "wire/Packet/Message/Social.h"

#include "wire/Packet/Describe.h"

namespace Packet {

template void Describe<Subject::Social>(PacketClass*);

namespace Message {

Ref<PKS_BASE> PKS_ZC_NPC_NOTICE::Clone() {
  // Comes first because the base then copies this object as it stands.
  ShareList(args);
  return PKS_BASE::Clone();
}

Ref<PKS_BASE> PKS_ZC_CHECK_EVENT::Clone() {
  ShareList(rewardItems);
  return PKS_BASE::Clone();
}

}  // namespace Message
}  // namespace Packet
