// An ability that a character has learned.
#pragma once

#include "base/Ref.h"
#include "data/IES/MessageTarget.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

// A base class must be complete, so MessageTarget.h is included here, while Fwd.h is enough for
// the types that are only pointed to.
class IAbilityInstance : public IMessageTarget {
 public:
  virtual Ptr<IFieldObject> Owner() { return {}; }
  virtual int32_t Level() { return {}; }
  virtual bool IsActivated() { return {}; }
  virtual int32_t Reinforce() { return {}; }
  // Null, like the update packet, unless a class overrides it.
  virtual Ref<PKS_ZC_IESOBJECT> GetAddPacket() { return {}; }
  virtual Ref<PKS_ZC_IESOBJECT> GetUpdatePacket() { return {}; }
};

}  // namespace ZoneServerLib::Contracts
