// The family's items.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IFamilyItemInventory {
 public:
  // New counts of some of them; one of 0 is gone.
  virtual void Update(const Seq<DbFamilyItem>& familyItems) {}
  // Null if there is none.
  virtual Ptr<IFamilyItemInstance> FindFamilyItem(int32_t classId) { return {}; }
  virtual Ptr<IFamilyItemInstance> FindFamilyItem(std::string_view className) { return {}; }

 protected:
  ~IFamilyItemInventory() = default;
};

}  // namespace ZoneServerLib::Contracts
