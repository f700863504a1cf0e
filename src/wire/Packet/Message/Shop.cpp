/*
 * Describes the shop packets and clones a trade result together with its nested record.
 */
#include "wire/Packet/Message/Shop.h"

#include "wire/Packet/Describe.h"

namespace Packet {

template void Describe<Subject::Shop>(PacketClass*);

namespace Message {

Ref<PKS_BASE> PKS_ZC_SHOP_TRADERESULT::Clone() {
  auto copy = Ref<PKS_ZC_SHOP_TRADERESULT>::New(*this);
  // Replaces the Ref taken over by the copy constructor, so the copy has its own record.
  copy->shopInfo = CopyOf(shopInfo);
  return copy;
}

}  // namespace Message
}  // namespace Packet
