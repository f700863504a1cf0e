// The trick of an NPC that has one.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components {

class FocNpcGimmick : public FOComponent {
 public:
  void FOCreated() {}
};

}  // namespace ZoneServerLib::Components
