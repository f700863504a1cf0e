// A companion that walks on the map.
#pragma once

#include "zone/Contracts/IFieldChar.h"

namespace ZoneServerLib::Contracts {

class ICompanion : public IFieldChar {
 public:
  virtual int32_t State() { return {}; }
  virtual void State(int32_t value) {}
};

}  // namespace ZoneServerLib::Contracts
