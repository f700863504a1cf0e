// A point on a map: somebody, something, or a place that leads elsewhere.
#pragma once

#include "base/Enum.h"
#include "engine/Tween.h"
#include "frontend/kit/View.h"

ENUM(MapIconType, int32_t, Statue, Npc, Monster, Collecting, District, Quest, FieldBoss, Portal);

struct Slot_MapIcon final : Slot {
  Use<Sprite> Sprite_ActiveIcon;
  Use<engine::Texture> Texture_Icon;
  FIELDS(Sprite_ActiveIcon, Texture_Icon)

  MapIconType IconType{};
  Str ClassName;
  int32_t ZoneId = 0;
  int32_t TileIndex = 0;  // of the fog above it
  Func<void()> Click;

  void ShowSign(const Str& sprite);  // nothing without one
  void ShowPicture(const Str& path);
  // Icons of what the player hasn't found are hidden, and some kinds are only shown while they are chosen in the list beside the map.
  void RefreshMapIcon();
  void Choose(bool isChosen);

  void OnClick_Icon() {
    if (Click) Click();
  }
  ACTIONS(OnClick_Icon)

 private:
  bool IsKnown() const;
  bool isChosen_ = false;
};
