// A character's abilities.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocAbilityInventory : public FOComponent {
 public:
  void Refresh() {}
};

}  // namespace ZoneServerLib::Components::Basic
