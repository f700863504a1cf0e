#include "wire/Packet/Message/Achievement.h"

#include "wire/Packet/Describe.h"

namespace Packet {

template void Describe<Subject::Achievement>(PacketClass*);

namespace Message {

Ref<PKS_BASE> PKS_ZC_FIELDACHIEVEMENT_REWARD::Clone() {
  ShareList(Recipes);
  ShareList(Furnitures);
  ShareList(Items);
  ShareList(FieldAchieveIds);
  return PKS_BASE::Clone();
}

}  // namespace Message
}  // namespace Packet
