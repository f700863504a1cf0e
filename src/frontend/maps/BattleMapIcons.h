// Who is where on the battleground's map. Its screen puts them on its MapLayer, and finds them by their handles.
#pragma once

#include "frontend/kit/View.h"

// Somebody or something; factions: 0 neither, 1 friends, 2 enemies.
struct Slot_SanctumMapIcon final : Slot {
  Use<Sprite> sprite_icon;
  FIELDS(sprite_icon)

  Ptr<IES::IESClass> ies;
  int32_t handle = 0;
  void UpdateInfo(Ptr<IES::IESClass> row, int32_t objectHandle, int32_t factionIndex);
};

// A unit with its life, or a camp, in the colour of its side: 1 to 3, or 0 for none.
struct Slot_SanctumUnit final : Slot {
  Use<Sprite> sprite_icon, sprite_gauge;
  Use<GameObject> effect;
  FIELDS(sprite_icon, sprite_gauge, effect)

  void UpdateInfo(bool isUnit, int32_t factionIndex);
  void UpdateUnitIcon(int32_t factionIndex, float life);
};
