// A kupole of a player.
#pragma once

#include "base/Ref.h"
#include "base/Str.h"
#include "data/IES/MessageTarget.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IVidaruInstance : public IMessageTarget {
 public:
  virtual Ptr<IPC> Owner() { return {}; }
  virtual int32_t Exp() { return {}; }
  virtual int32_t Level() { return {}; }
  virtual int32_t Grade() { return {}; }
  virtual int32_t Rank() { return {}; }

  // Its options work on the player just for having it.
  virtual bool ApplyPossesss() { return {}; }
  virtual void Add(std::string_view optionName, double value) {}

  // What tells clients that it comes and goes.
  virtual Ref<PKS_ZC_IESOBJECT_ADD> GetAddPacket() { return {}; }
  virtual Ref<PKS_ZC_IESOBJECT_REMOVE> GetRemovePacket() { return {}; }
};

}  // namespace ZoneServerLib::Contracts
