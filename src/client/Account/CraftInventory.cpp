#include "client/Account/CraftInventory.h"

#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"

namespace ClientLib {

Ref<CraftRecipeInfo> RecipeInfoFactory::CreateInstance(int32_t classIdOfRecipeInfo) {
  const auto row = IES::IESTableManager::GetClass("Craft", classIdOfRecipeInfo);
  if (row) return Ref<CraftRecipeInfo>::New(row);
  Logger::Log::Error("RecipeInfoFactory", "CraftInstance error - not found craft : {0}", classIdOfRecipeInfo);
  return nullptr;
}

}  // namespace ClientLib
