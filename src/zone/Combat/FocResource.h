// A plant, ore or chest that is collected blow by blow.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocResource : public FOComponent {
 public:
  // Who took the last of it, and who hit it last.
  int32_t KillerHandle = 0, CollectorHandle = 0;

  void ReceiveCollect(int32_t attacker, int32_t damage);
};

}  // namespace ZoneServerLib::Components::Basic
