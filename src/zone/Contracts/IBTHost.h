// An object's behaviour tree.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IBTHost {
 public:
  virtual Ptr<BehaviorTree::IBehavior> BT() { return {}; }
  // Without effect while it is forced to sleep.
  virtual void Sleep() {}
  virtual void Awake() {}
  virtual void ForceSleep() {}
  virtual void ForceAwake() {}

 protected:
  ~IBTHost() = default;
};

}  // namespace ZoneServerLib::Contracts
