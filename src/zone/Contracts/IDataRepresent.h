// Shows what it holds to inspection tools.
#pragma once

#include "base/Seq.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IDataRepresent {
 public:
  virtual Seq<RepresentData> DataList() { return {}; }

 protected:
  ~IDataRepresent() = default;
};

}  // namespace ZoneServerLib::Contracts
