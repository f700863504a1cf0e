// A player's points in the rankings.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IRanking {
 public:
  // OutOfRangeError below 1.
  virtual void UpdateRankingPointFieldBossKill(int32_t point) {}

 protected:
  ~IRanking() = default;
};

}  // namespace ZoneServerLib::Contracts
