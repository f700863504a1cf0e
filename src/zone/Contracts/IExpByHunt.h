// A component of a player that takes the experience of a kill.
#pragma once

#include <cstdint>

namespace ZoneServerLib::Components {

class IExpByHunt {
 public:
  // From one total to another, or an addition. A total that isn't the current one changes nothing.
  virtual void AddExpByHunt(int64_t from, int64_t to, int32_t added) = 0;

 protected:
  ~IExpByHunt() = default;
};

}  // namespace ZoneServerLib::Components
