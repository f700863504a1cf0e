// The family's buffs.
#pragma once

#include "zone/Contracts/IFamilyBuffInventory.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocFamilyBuffInventory : public FOComponent, public IFamilyBuffInventory {
 public:
  // What the family paid for; null without it.
  Ptr<IFamilyBuffInstance> Token() { return {}; }
};

}  // namespace ZoneServerLib::Components::Basic
