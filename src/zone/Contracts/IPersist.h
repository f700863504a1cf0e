// A player's persistence component.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IPersist {
 public:
 protected:
  ~IPersist() = default;
};

}  // namespace ZoneServerLib::Contracts
