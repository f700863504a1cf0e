// An item that belongs to the family.
#pragma once

#include "data/IES/MessageTarget.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IFamilyItemInstance : public IMessageTarget {
 public:
  virtual Ptr<IFieldObject> Owner() { return {}; }
  virtual int32_t StackCount() { return {}; }
};

}  // namespace ZoneServerLib::Contracts
