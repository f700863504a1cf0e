// The family's kupoles.
#pragma once

#include "zone/Contracts/IVidaruInventory.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyVidarus : public FOComponent, public IVidaruInventory {
 public:
  void MapChanged() {}
};

}  // namespace ZoneServerLib::Components::Family
