// An item that a character holds.
#pragma once

#include <optional>

#include "base/DateTime.h"
#include "base/Ref.h"
#include "data/IES/MessageTarget.h"
#include "foundation/Util/Range.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class IItemInstance : public IMessageTarget {
 public:
  virtual ItemTypes ItemType() { return {}; }
  virtual bool IsStackable() { return {}; }
  virtual int32_t StackCount() { return {}; }
  virtual Ptr<IFieldChar> User() { return {}; }
  virtual bool IsEquipped() { return {}; }
  virtual Util::Range<int32_t> EquipSlotRange() { return {}; }
  // Unset without a time limit.
  virtual std::optional<DateTime> GetExpireDateTime() { return {}; }
  virtual bool IsExpired() { return {}; }

  // What tells the client of it.
  virtual Ref<PKS_ZC_IESOBJECT> GetAddPacket() { return {}; }
  virtual Ref<PKS_ZC_IESOBJECT> GetUpdatePacket() { return {}; }
};

}  // namespace ZoneServerLib::Contracts
