// The family's fellows.
#pragma once

#include "base/Seq.h"
#include "zone/Contracts/IEquipFellow.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyFellowInventory : public FOComponent, public IEquipFellow {
 public:
  // On the player's map.
  Ptr<FieldObject> EquipFellowFO() { return {}; }
  // Fellows for a while.
  Seq<int32_t> TmpFellowHandles() { return {}; }
  void Resurrect() {}
};

}  // namespace ZoneServerLib::Components::Family
