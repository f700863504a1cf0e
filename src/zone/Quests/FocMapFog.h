// What a player has uncovered of the maps.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocMapFog : public FOComponent {
 public:
  void LoadMapFog(int32_t zoneId) {}
};

}  // namespace ZoneServerLib::Components::Basic
