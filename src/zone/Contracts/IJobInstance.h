// A job that a character has.
#pragma once

#include "data/IES/MessageTarget.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IJobInstance : public IMessageTarget {
 public:
  virtual int32_t JobLevel() { return {}; }
  virtual int32_t JobExp() { return {}; }
  // Since the last save.
  virtual int32_t AddedJobExp() { return {}; }
  virtual int32_t JobLastStanceClassId() { return {}; }
  virtual void JobLastStanceClassId(int32_t value) {}
};

}  // namespace ZoneServerLib::Contracts
