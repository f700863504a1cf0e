// The family's buffs.
#pragma once

#include "base/Seq.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IFamilyBuffInventory {
 public:
  virtual Seq<Ptr<IFamilyBuffInstance>> GetEnumerator() { return {}; }
  // How many times the local rewards a token gives.
  virtual int32_t TokenMulLocalRewardValue() { return {}; }

 protected:
  ~IFamilyBuffInventory() = default;
};

}  // namespace ZoneServerLib::Contracts
