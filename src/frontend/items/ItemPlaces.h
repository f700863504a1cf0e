// Where an item comes from, and what it is good for, as far as its row and those of "ItemToolTip" tell.
#pragma once

#include <vector>

#include "base/Enum.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"

struct ItemPlace {
  ENUM(LinkType, int32_t, ZONE, DUNGEON, FIELDBOSS, UI);

  LinkType Type = LinkType::UI;
  Str Name;                       // "Crafted: Cloak"; of a place in the world only what kind it is: "Wolves",
  Str Region, Inhabitant, Level;  // with more of it: "the meadow", "Wolf", "Lv.5"
  Str OpenUIArg;                  // the way there, as OpenUI reads it, or the dungeon's name; empty for none
  bool Unlock = true;
  Str LockText;
};

struct ItemPlaces {
  std::vector<ItemPlace> Obtain, Use;
};
ItemPlaces PlacesOf(const IES::IESClass& item);
