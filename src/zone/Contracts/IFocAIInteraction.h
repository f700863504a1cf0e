// An NPC that talks with players.
#pragma once

#include "zone/Contracts/IFOComponent.h"

namespace ZoneServerLib::Contracts {

class IFocAIInteraction : public virtual IFOComponent {
 public:
  virtual bool IsInInteraction() { return {}; }
  virtual void IsInInteraction(bool value) {}
};

}  // namespace ZoneServerLib::Contracts
