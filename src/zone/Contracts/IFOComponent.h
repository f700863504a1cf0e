// A component that knows its object.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IFOComponent {
 public:
  virtual Ptr<IFieldObject> Parent() { return {}; }

 protected:
  ~IFOComponent() = default;
};

}  // namespace ZoneServerLib::Contracts
