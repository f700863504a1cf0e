// What a plant, ore or chest to collect from can do besides.
#pragma once

#include "base/Str.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class ICollectingResource {
 public:
  virtual void SetPacketPropertyCategory(std::string_view category) {}

 protected:
  ~ICollectingResource() = default;
};

}  // namespace ZoneServerLib::Contracts
