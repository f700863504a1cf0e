// A player's persistence component.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IPersist {
 protected:
  virtual ~IPersist() = default;
};

}  // namespace ZoneServerLib::Contracts
