// The recipes that a player knows. The family learns them by categories.
#pragma once

#include <memory>
#include <vector>

#include "base/OrderedMap.h"
#include "zone/Fwd.h"
#include "zone/Objects/FOComponent.h"

namespace ZoneServerLib::NonFieldObjects {
class CraftRecipeInfo;
}

namespace ZoneServerLib::Components::Basic {

class FocCraftInventory : public FOComponent {
 public:
  FocCraftInventory();
  ~FocCraftInventory();

  // Replaces all known recipes.
  void LoadRecipe(const Seq<DbCraftInfo>& categories);
  // Whether one of the items teaches a new recipe.
  bool NeedLearnFromItem(const Seq<Str>& classNames) const;
  void AddRecipeFromItem(const Seq<Str>& classNames);
  // Rows of "CraftCategory".
  void AddRecipe(const Seq<int32_t>& categoryIds);
  void AddRecipe(const Seq<Str>& categoryNames);
  // Sets whether crafting the recipe brings the first reward.
  void UpdateRecipe(int32_t craftClassId, bool first);
  // For operators.
  void ClearRecipe();
  // Packets that tell the client of the recipes.
  Seq<Ref<PKS_ZC_IESOBJECT>> GetRecord();

  void OnUpdate(double elapsedTime) override;
  void OnDispose() override;

 private:
  using CraftRecipeInfo = NonFieldObjects::CraftRecipeInfo;

  // Recipes named in `rewarded` have brought their first reward. Returns the packets of the new recipes.
  Seq<PKS_ZC_IESOBJECT> Learn(int32_t categoryId, const Seq<Str>& rewarded);

  OrderedSet<int32_t> categories_;
  OrderedMap<int32_t, std::unique_ptr<CraftRecipeInfo>> recipes_;  // by class id
  std::vector<int32_t> changed_;                                   // recipes that the client hasn't been told of
};

}  // namespace ZoneServerLib::Components::Basic
