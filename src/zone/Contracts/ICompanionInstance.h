// A companion to ride on.
#pragma once

#include "data/IES/MessageTarget.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class ICompanionInstance : public IMessageTarget {
 public:
  virtual Ptr<IPC> Owner() { return {}; }
  virtual int32_t Status() { return {}; }
  virtual int32_t Exp() { return {}; }
  virtual int32_t Grade() { return {}; }
  virtual int32_t Level() { return {}; }
};

}  // namespace ZoneServerLib::Contracts
