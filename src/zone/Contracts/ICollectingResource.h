// A plant, ore or chest to collect from.
#pragma once

#include "base/Str.h"
#include "zone/Contracts/IFieldObject.h"

namespace ZoneServerLib::Contracts {

class ICollectingResource : public IFieldObject {
 public:
  virtual void SetPacketPropertyCategory(std::string_view category) {}
};

}  // namespace ZoneServerLib::Contracts
