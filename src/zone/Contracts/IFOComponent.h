// A component that knows its object.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IFOComponent {
 public:
  Ptr<IFieldObject> Parent() { return ParentView(); }

 protected:
  ~IFOComponent() = default;
  // Behind Parent, which the components' own base declares anew with a closer type.
  virtual Ptr<IFieldObject> ParentView() { return {}; }
};

}  // namespace ZoneServerLib::Contracts
