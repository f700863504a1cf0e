// The body of an object that others bump into.
#pragma once

#include "zone/Contracts/ICollider.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocCollider : public FOComponent, public ICollider {
 public:
  // The object moved or turned since the box was made.
  bool ObbOutdated = true;
};

}  // namespace ZoneServerLib::Components::Basic
