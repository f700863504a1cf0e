/*
 * Instantiates Describe for results and deep-copies the SanctumWar result, whose three teams are
 * held by reference.
 */
#include "wire/Packet/Message/Result.h"

#include "wire/Packet/Describe.h"

namespace Packet {

template void Describe<Subject::Result>(PacketClass*);

namespace Message {

Ref<PKS_BASE> PKS_ZC_SANCTUMWAR_RESULT::Clone() {
  auto copy = Ref<PKS_ZC_SANCTUMWAR_RESULT>::New(*this);
  // The copied references still point to the original's teams, hence a copy of each.
  copy->Goddess = CopyOf(Goddess);
  copy->Demon = CopyOf(Demon);
  copy->Human = CopyOf(Human);
  return copy;
}

}  // namespace Message
}  // namespace Packet
