// A plant, ore or chest that is collected blow by blow.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocResource : public FOComponent {
 public:
  void ReceiveCollect(int32_t attacker, int32_t damage) {}
};

}  // namespace ZoneServerLib::Components::Basic
