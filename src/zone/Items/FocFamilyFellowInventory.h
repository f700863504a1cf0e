// The family's fellows.
#pragma once

#include "zone/Contracts/IEquipFellow.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyFellowInventory : public FOComponent, public IEquipFellow {
 public:
  // On the player's map.
  Ptr<FieldObject> EquipFellowFO() { return {}; }
  void Resurrect() {}
};

}  // namespace ZoneServerLib::Components::Family
