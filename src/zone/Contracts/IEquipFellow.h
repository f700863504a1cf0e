// The fellow that goes with a player.
#pragma once

#include "zone/Contracts/IFOComponent.h"

namespace ZoneServerLib::Contracts {

class IEquipFellow : public virtual IFOComponent {
 public:
  // 0 if there is none.
  virtual int32_t EquipFellowHandle() { return {}; }
  virtual bool Equipped() { return {}; }
  virtual Ptr<IFellowInstance> EquipFellowInst() { return {}; }
};

}  // namespace ZoneServerLib::Contracts
