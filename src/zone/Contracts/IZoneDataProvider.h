// The module that has the table of zones.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IZoneDataProvider {
 public:
  virtual Ptr<IESTable> GetZoneTable() { return {}; }

 protected:
  ~IZoneDataProvider() = default;
};

}  // namespace ZoneServerLib::Contracts
