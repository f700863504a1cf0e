// The engine module that has the behaviour trees. Ticks are in seconds.
#pragma once

#include "base/Ref.h"
#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

class IBTProvider {
 public:
  virtual double ServerDefaultTickTime() = 0;
  virtual double DefaultTickTime() = 0;
  virtual void DefaultTickTime(double value) = 0;
  virtual Ref<BehaviorTree::IBehavior> InstantiateBTObject(std::string_view name) = 0;
  // Sets the interval for the trees of all running maps.
  virtual void OverrideBTInterval(double tickTime) = 0;

 protected:
  ~IBTProvider() = default;
};

}  // namespace ZoneServerLib::Contracts
