// The characters of a family.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class ICharInventory {
 public:
  virtual int32_t HighestLevel() { return {}; }

 protected:
  ~ICharInventory() = default;
};

}  // namespace ZoneServerLib::Contracts
