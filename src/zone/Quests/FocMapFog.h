// What a player has uncovered of the maps.
#pragma once

#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocMapFog : public FOComponent {
 public:
  void LoadMapFog(int32_t zoneId) {}
  // Tells the client what the family has uncovered of the zone.
  virtual void RequestMapFog(int32_t zoneId) {}
  // Uncovers a part of it if the player stands there.
  virtual void RequestMapFogCheck(int32_t zoneId, int32_t fogGroupId) {}
};

}  // namespace ZoneServerLib::Components::Basic
