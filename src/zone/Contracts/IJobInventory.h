// A character's jobs.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IJobInventory {
 public:
  virtual Str JobCategory() { return {}; }
  virtual Ptr<IJobInstance> CurrentJob() { return {}; }
  virtual Seq<Ptr<IJobInstance>> Jobs() { return {}; }
  // Null if there is none.
  virtual Ptr<IJobInstance> Find(std::string_view className) { return {}; }

 protected:
  ~IJobInventory() = default;
};

}  // namespace ZoneServerLib::Contracts
