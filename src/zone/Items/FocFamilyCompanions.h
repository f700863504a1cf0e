// The family's companions.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Family {

class FocFamilyCompanions : public FOComponent {
 public:
  Ptr<ICompanionInstance> EquipCompanion() { return {}; }
  Ptr<ICompanionInstance> Find(std::string_view companionName) { return {}; }
};

}  // namespace ZoneServerLib::Components::Family
