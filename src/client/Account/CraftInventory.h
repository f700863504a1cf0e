// The recipes that the player knows.
#pragma once

#include "client/World/IESProxy.h"

namespace ClientLib {

class CraftRecipeInfo final : public IESProxy {
 public:
  explicit CraftRecipeInfo(Ptr<IESClass> cls) : IESProxy(cls, 0) {}

  Str FirstResultItem = "";
  Ptr<IESClass> FirstResultClass;
  bool First() const { return GetBoolOrDefault("First"); }
  bool Lock() const { return GetBoolOrDefault("Lock"); }
};

namespace RecipeInfoFactory {
// Null, with a line in the log, without such a row.
Ref<CraftRecipeInfo> CreateInstance(int32_t classIdOfRecipeInfo);
}  // namespace RecipeInfoFactory

class CraftInventory {
 public:
  void Add(const Ref<CraftRecipeInfo>& info) {}
  void Remove(int32_t classId) {}
  void Clear() {}
  Ptr<CraftRecipeInfo> GetCraftByClassId(int32_t classId) const { return {}; }
  Ptr<CraftRecipeInfo> GetCraftByClassName(std::string_view className) const { return {}; }
  Ptr<CraftRecipeInfo> GetCraftByResultItemName(std::string_view className) const { return {}; }
};

}  // namespace ClientLib
