// The recipes that a player knows.
#pragma once

#include "zone/Contracts/IFocCraftInventory.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocCraftInventory : public FOComponent, public IFocCraftInventory {
 public:
  // Whether one of the items teaches something new.
  bool NeedLearnFromItem(const Seq<Str>& classNames) { return {}; }
  void AddRecipeFromItem(const Seq<Str>& classNames) {}
  // What tells the client of the recipes.
  Seq<Ref<PKS_ZC_IESOBJECT>> GetRecord() { return {}; }
};

}  // namespace ZoneServerLib::Components::Basic
