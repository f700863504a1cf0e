// A player's achievements.
#pragma once

#include "base/Str.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IAchievement {
 public:
  // Those that watch this property of the character.
  virtual void UpdateCharPropertyAchievement(std::string_view propName) {}

 protected:
  ~IAchievement() = default;
};

}  // namespace ZoneServerLib::Contracts
