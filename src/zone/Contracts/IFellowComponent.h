// What makes an object a player's fellow.
#pragma once

#include "zone/Contracts/IFOComponent.h"

namespace ZoneServerLib::Contracts {

class IFellowComponent : public virtual IFOComponent {
 public:
  virtual int32_t OwnerHandle() { return {}; }
  virtual void SetOwner(int32_t handle) {}
  virtual void Resurrect() {}
};

}  // namespace ZoneServerLib::Contracts
