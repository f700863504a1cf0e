// A character's skills.
#pragma once

#include "zone/Contracts/ISkillInventory.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocSkillInventory : public FOComponent, public ISkillInventory {
 public:
  void FOCreated() {}
  void Refresh() {}
};

}  // namespace ZoneServerLib::Components::Basic
