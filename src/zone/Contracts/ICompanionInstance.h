// A companion to ride on.
#pragma once

#include "base/Ref.h"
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

  // What tells clients that it comes and goes. `clear`: what has changed so far needs no packet of its own.
  virtual Ref<PKS_ZC_IESOBJECT> GetAddPacket(bool clear) { return {}; }
  virtual Ref<PKS_ZC_IESOBJECT_REMOVE> GetRemovePacket() { return {}; }
};

}  // namespace ZoneServerLib::Contracts
