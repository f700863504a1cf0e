// The skill objects and summons that a character brought onto the map.
#pragma once

#include "zone/Contracts/IFOComponent.h"

namespace ZoneServerLib::Contracts {

class IReferenceFieldObject : public virtual IFOComponent {
 public:
  virtual void Add(int32_t handle, ReferenceFieldObjectType type) {}
  // All of a kind: they die, or they just vanish.
  virtual void Remove(bool isDead, ReferenceFieldObjectType type) {}
};

}  // namespace ZoneServerLib::Contracts
