// A hired fellow.
#pragma once

#include "base/Str.h"
#include "data/IES/MessageTarget.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IFellowInstance : public IMessageTarget {
 public:
  virtual int32_t Exp() { return {}; }
  virtual int32_t Level() { return {}; }
  virtual int32_t Rank() { return {}; }

  // Its options work on the player just for having it.
  virtual bool ApplyPossesss() { return {}; }
  virtual void AddOption(std::string_view optionName, double value) {}
};

}  // namespace ZoneServerLib::Contracts
