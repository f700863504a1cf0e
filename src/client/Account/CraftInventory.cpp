/*
 * Keeps the known recipes in three indexes that must agree: by class id, by the name of the first
 * result item, and by that item's group. Adding and removing go through all three. A recipe
 * settles its result item once, when it is built, and the inventory relies on that to find the
 * same lists again at removal.
 */
#include "client/Account/CraftInventory.h"

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"
#include "rules/PureFormula/CraftUtil.h"

namespace ClientLib {

using IES::IESTableManager::GetClass;

// The row is dereferenced here, so it can't be null; RecipeInfoFactory checks it first.
// FirstResultItem must stay declared before FirstResultClass, which is initialised from it.
CraftRecipeInfo::CraftRecipeInfo(Ptr<IESClass> cls)
    : IESProxy(cls, 0),
      FirstResultItem(PureFormula::CraftUtil::GetCraftFirstResultItem(*cls)),
      FirstResultClass(FirstResultItem.empty() ? nullptr : GetClass("Item", FirstResultItem)) {}

Ref<CraftRecipeInfo> RecipeInfoFactory::CreateInstance(int32_t classIdOfRecipeInfo) {
  const auto row = GetClass("Craft", classIdOfRecipeInfo);
  if (row) return Ref<CraftRecipeInfo>::New(row);
  Logger::Log::Error("RecipeInfoFactory", "CraftInstance error - not found craft : {0}", classIdOfRecipeInfo);
  return nullptr;
}

void CraftInventory::Add(const Ref<CraftRecipeInfo>& info) {
  const Ref<CraftRecipeInfo> added = info;  // the caller's may be the one that is replaced
  // Takes a former recipe of this class out of the lists as well, where it would otherwise stay
  // beside the new one. Learning again moves a recipe to the end: A, B becomes B, A.
  Remove(added->ClassId());
  byId_[added->ClassId()] = added;
  byResultItem_[added->FirstResultItem].push_back(added);
  if (added->FirstResultClass) byResultGroup_[added->FirstResultClass->GetStringOrDefault("Group")].push_back(added);
  // Raised last, so that listeners already find the recipe in every index.
  OnAddedCraftRecipe({added->Category(), added->ClassId(), added->ClassName()});
}

void CraftInventory::Remove(int32_t classId) {
  // A reference of its own, since byId_ may drop the last other one while the keys of the two
  // lists are still to be read from the recipe.
  const Ref<CraftRecipeInfo> removed = GetCraftByClassId(classId);
  if (!removed) return;
  byId_.Remove(classId);
  std::erase(byResultItem_[removed->FirstResultItem], removed);
  if (removed->FirstResultClass) std::erase(byResultGroup_[removed->FirstResultClass->GetStringOrDefault("Group")], removed);
}

void CraftInventory::Clear() {
  byId_.clear();
  byResultItem_.clear();
  byResultGroup_.clear();
}

Ptr<CraftRecipeInfo> CraftInventory::GetCraftByClassId(int32_t classId) const {
  const auto* recipe = byId_.Find(classId);
  return recipe ? recipe->get() : nullptr;
}
Ptr<CraftRecipeInfo> CraftInventory::GetCraftByClassName(std::string_view className) const {
  const auto row = GetClass("Craft", className);
  // The tables turn the name into an id; a recipe that exists there but wasn't learned still gives
  // null.
  return row ? GetCraftByClassId(row->ClassId()) : nullptr;
}
Ptr<CraftRecipeInfo> CraftInventory::GetCraftByResultItemName(std::string_view className) const {
  const Recipes* recipes = byResultItem_.Find(className);
  return recipes && !recipes->empty() ? recipes->back().get() : nullptr;
}

std::vector<Ref<CraftRecipeInfo>> CraftInventory::GetCraftListByGroupList(const Seq<Str>& groupList) const {
  Recipes found;
  // A group that is named twice adds its recipes twice.
  for (const Str& group : groupList)
    if (const Recipes* recipes = byResultGroup_.Find(group)) found.insert(found.end(), recipes->begin(), recipes->end());
  return found;
}

}  // namespace ClientLib
