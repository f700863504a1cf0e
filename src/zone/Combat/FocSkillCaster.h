// How a character casts the skill it uses.
#pragma once

#include "zone/Contracts/IFocSkillCaster.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocSkillCaster : public FOComponent, public IFocSkillCaster {
 public:
  void InitAnimControllerInfo() {}
};

}  // namespace ZoneServerLib::Components::Basic
