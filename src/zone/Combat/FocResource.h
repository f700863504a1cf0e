// A plant, ore or chest that is collected by several hits.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocResource : public FOComponent {
 public:
  // The handles of the object that took the last of the resource, and of the one that hit it last.
  int32_t KillerHandle = 0, CollectorHandle = 0;

  void ReceiveCollect(int32_t attacker, int32_t damage);
};

}  // namespace ZoneServerLib::Components::Basic
