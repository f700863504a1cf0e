// A component with something to save when its player leaves the world.
#pragma once

#include "base/Promise.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

class ILeaveWorldProcess {
 public:
  // Null if there is nothing to wait for.
  virtual Promise<> SaveData() { return nullptr; }

 protected:
  ~ILeaveWorldProcess() = default;
};

}  // namespace ZoneServerLib::Contracts
