// Rates whom to attack.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IAttackTargetScorer {
 public:
  virtual double Score(Ptr<ITargetInfo> ti) { return {}; }

 protected:
  ~IAttackTargetScorer() = default;
};

}  // namespace ZoneServerLib::Contracts
