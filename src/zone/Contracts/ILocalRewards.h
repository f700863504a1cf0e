// What a player may earn inside the client: capped for each level.
#pragma once

#include "base/Str.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class ILocalRewards {
 public:
  // Up to the cap, of "GameMoney", "Exp", "JobExp", "Equip_Item", "Material_Normal" or "Material_Rare"; else 0.
  virtual int32_t GetLeftValue(std::string_view type) { return {}; }
  virtual int32_t GameMoney() { return {}; }

 protected:
  ~ILocalRewards() = default;
};

}  // namespace ZoneServerLib::Contracts
