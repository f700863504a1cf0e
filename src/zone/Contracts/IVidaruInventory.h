// A player's kupoles.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IVidaruInventory {
 public:
  // 0 if there is none.
  virtual int32_t EquipVidaruId() { return {}; }
  virtual Ptr<IVidaruInstance> EquipVidaru() { return {}; }
  // Celebrates, or is sad.
  virtual void EquipVidaruEmotion(bool celebrate) {}

 protected:
  ~IVidaruInventory() = default;
};

}  // namespace ZoneServerLib::Contracts
