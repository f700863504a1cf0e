// A character's buffs.
#pragma once

#include "zone/Contracts/IBuffInventory.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocBuffInventory : public FOComponent, public IBuffInventory {
 public:
  // Also tells the clients.
  void RemoveBuffs(const Seq<Str>& classNames) {}
};

}  // namespace ZoneServerLib::Components::Basic
