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
  virtual Util::Range<int32_t> EquipSlotRange() { return {}; }
  virtual Ptr<IFieldChar> User() { return {}; }
  virtual bool IsEquipped() { return {}; }

  virtual Ref<PKS_ZC_IESOBJECT> GetAddPacket() { return {}; }
  virtual Ref<PKS_ZC_IESOBJECT> GetUpdatePacket() { return {}; }

  virtual bool IsExpired() { return {}; }
  // Unset without a time limit.
  virtual std::optional<DateTime> GetExpireDateTime() { return {}; }
  virtual int32_t StackCount() { return {}; }
};

}  // namespace ZoneServerLib::Contracts
