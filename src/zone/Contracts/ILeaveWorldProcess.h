// A component with something to save when its player leaves the world.
#pragma once

#include "base/Promise.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

class ILeaveWorldProcess {
 public:
  // Null if there is nothing to wait for.
  virtual Promise<> SaveData() = 0;

 protected:
  ~ILeaveWorldProcess() = default;
};

}  // namespace ZoneServerLib::Contracts
