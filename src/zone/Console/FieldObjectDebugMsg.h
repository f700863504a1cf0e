// Shows an operator what the objects nearby are doing.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FieldObjectDebugMsg : public FOComponent {
 public:
  // A skill of the object's was used.
  void BroadcastSkillName(const Str& skillName) {}
};

}  // namespace ZoneServerLib::Components::Basic
