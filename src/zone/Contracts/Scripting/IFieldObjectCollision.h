// Is told of characters that come into the range of an NPC, or leave it.
#pragma once

#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting {

class IFieldObjectCollision {
 public:
  virtual void OnEnterInRange(Ptr<FieldObject> target) {}
  virtual void OnLeaveInRange(Ptr<FieldObject> target) {}

 protected:
  ~IFieldObjectCollision() = default;
};

}  // namespace ZoneServerLib::Scripting
