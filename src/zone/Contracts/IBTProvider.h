// The engine module that has the behaviour trees. Ticks are in seconds.
#pragma once

#include "base/Ref.h"
#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

class IBTProvider {
 public:
  virtual double ServerDefaultTickTime() { return {}; }
  virtual double DefaultTickTime() { return {}; }
  virtual void DefaultTickTime(double value) {}
  virtual Ref<BehaviorTree::IBehavior> InstantiateBTObject(std::string_view name) { return {}; }
  // Sets the interval for the trees of all running maps.
  virtual void OverrideBTInterval(double tickTime) {}

 protected:
  ~IBTProvider() = default;
};

}  // namespace ZoneServerLib::Contracts
