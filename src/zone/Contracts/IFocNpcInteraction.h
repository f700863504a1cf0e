// An NPC that talks with players and leaves them in peace.
#pragma once

#include "zone/Contracts/IFOComponent.h"

namespace ZoneServerLib::Contracts {

class IFocNpcInteraction : public virtual IFOComponent {
 public:
  virtual bool IsInInteraction() { return {}; }
  virtual void IsInInteraction(bool value) {}
  virtual void SetPeaceful(bool state) {}
};

}  // namespace ZoneServerLib::Contracts
