// A character's items.
#pragma once

#include "base/Func.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "foundation/Util/Vec2.h"
#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Contracts {

class Items {
 public:
  // Null if the slot is empty.
  virtual Ptr<IItemInstance> GetEquipItem(int32_t slotid) { return {}; }
  virtual Seq<Ptr<IItemInstance>> EnumerateItems() { return {}; }
  virtual Seq<Ptr<IItemInstance>> EnumerateEquippedItems() { return {}; }
  // For the character's model.
  virtual Seq<GameCommon::EquippedItemInfo> CustomizeEquippedItems() { return {}; }
  virtual int32_t GetItemStackCount(std::string_view className, const Func<bool(IItemInstance&)>& predicate = {}) { return {}; }

  // What was hunted or collected. In the client the limits of local rewards cut the count. False for an unknown item.
  virtual bool CreateItemByHuntAndCollect(std::string_view className, Vec2 dropPos = {}, bool overstack = true, int32_t stackCount = 1) {
    return {};
  }

  // Buffs that equipment gives; the options come from a table of their own.
  virtual void AddEquipItemBuff(int32_t slot, Ptr<IESTable> itemOptionTable = {}) {}
  virtual void RemoveAllEquipItemBuff() {}

 protected:
  ~Items() = default;
};

}  // namespace ZoneServerLib::Contracts
