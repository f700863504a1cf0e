// The family's companions.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyCompanions : public FOComponent {
 public:
  Ptr<ICompanionInstance> EquipCompanion() { return {}; }
};

}  // namespace ZoneServerLib::Components::Family
