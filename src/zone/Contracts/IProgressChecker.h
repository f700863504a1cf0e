// One step of a quest.
#pragma once

#include "data/IES/MessageTarget.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IProgressChecker : public IMessageTarget {
 public:
  virtual ProgressCheckerState State() { return {}; }
  virtual Ptr<IProgressCheckerExtender> Extender() { return {}; }
};

}  // namespace ZoneServerLib::Contracts
