// What makes an object an item on the ground.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts::Component {

class IFieldItem {
 public:
  virtual void Init(Ptr<IESClass> baseClass) {}

 protected:
  ~IFieldItem() = default;
};

}  // namespace ZoneServerLib::Contracts::Component
