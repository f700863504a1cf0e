// A card in a piece of equipment.
#pragma once

#include "base/Str.h"
#include "zone/Fwd.h"

namespace ZoneServerLib::Contracts {

class ICard {
 public:
  virtual Ptr<IESObject> IESObj() { return {}; }
  virtual int32_t ClassId() { return {}; }
  virtual int32_t Level() { return {}; }
  virtual uint64_t Guid() { return {}; }
  virtual Str CoolDownTime() { return {}; }

 protected:
  ~ICard() = default;
};

}  // namespace ZoneServerLib::Contracts
