// Hears of characters that come into the range of an NPC, or leave it.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Scripting {

class IFieldObjectCollision {
 public:
  virtual void OnEnterInRange(Ptr<IFieldChar> target) {}
  virtual void OnLeaveInRange(Ptr<IFieldChar> target) {}

 protected:
  ~IFieldObjectCollision() = default;
};

}  // namespace ZoneServerLib::Scripting
