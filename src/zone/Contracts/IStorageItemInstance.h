// An item on display in the family's storage.
#pragma once

#include "base/Seq.h"
#include "base/Str.h"
#include "data/IES/MessageTarget.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IStorageItemInstance : public IMessageTarget {
 public:
  // The names of the properties that are shown.
  virtual Seq<Str> DisplayItemPropNames() { return {}; }
  virtual double GetDisplayItemProperty(std::string_view propName, double def = 0.0) { return {}; }
};

}  // namespace ZoneServerLib::Contracts
