// The recipes that a player knows.
#pragma once

#include "zone/Contracts/IFocCraftInventory.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::Components::Basic {

class FocCraftInventory : public FOComponent, public IFocCraftInventory {
 public:
  void LoadRecipe(const Seq<DbCraftInfo>& categories) {}
  // Whether one of the items teaches something new.
  bool NeedLearnFromItem(const Seq<Str>& classNames) { return {}; }
  void AddRecipeFromItem(const Seq<Str>& classNames) {}
  // Rows of "CraftCategory".
  void AddRecipe(const Seq<int32_t>& craftIds) {}
  // Whether crafting it will bring the first reward.
  void UpdateRecipe(int32_t craftClassId, bool first) {}
  // By operators.
  void ClearRecipe() {}
  // What tells the client of the recipes.
  Seq<Ref<PKS_ZC_IESOBJECT>> GetRecord() { return {}; }
};

}  // namespace ZoneServerLib::Components::Basic
