// The recipes that a player knows.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IFocCraftInventory {
 public:
  virtual void AddRecipe(const Seq<int32_t>& dbObjs) {}
  virtual void AddRecipe(const Seq<Str>& dbObjs) {}
  // In place of all that were known.
  virtual void LoadRecipe(const Seq<DbCraftInfo>& dbObjs) {}

 protected:
  ~IFocCraftInventory() = default;
};

}  // namespace ZoneServerLib::Contracts
