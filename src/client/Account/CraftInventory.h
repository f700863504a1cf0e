// The recipes that the player knows.
#pragma once

#include <vector>

#include "base/OrderedMap.h"
#include "client/World/IESProxy.h"

namespace ClientLib {

class CraftRecipeInfo final : public IESProxy {
 public:
  explicit CraftRecipeInfo(Ptr<IESClass> cls);

  const Str FirstResultItem;             // its class name; may be empty
  const Ptr<IESClass> FirstResultClass;  // null if the tables don't know it
  bool First() const { return GetBoolOrDefault("First"); }
  bool Lock() const { return GetBoolOrDefault("Lock"); }
};

namespace RecipeInfoFactory {
// Null, with a line in the log, without such a row.
Ref<CraftRecipeInfo> CreateInstance(int32_t classIdOfRecipeInfo);
}  // namespace RecipeInfoFactory

class CraftInventory {
 public:
  // ResultItemClassId and ResultItemClassName are the recipe's own, not those of its result.
  struct CraftRecipeAddedEventArgs {
    Str Category;
    int32_t ResultItemClassId = 0;
    Str ResultItemClassName;
  };
  base::Event<const CraftRecipeAddedEventArgs&> OnAddedCraftRecipe;

  // In place of another one of its class.
  void Add(const Ref<CraftRecipeInfo>& info);
  void Remove(int32_t classId);
  void Clear();

  int32_t Count() const { return static_cast<int32_t>(byId_.size()); }
  bool ContainsByClassId(int32_t classId) const { return byId_.contains(classId); }
  // Null if the player doesn't know it.
  Ptr<CraftRecipeInfo> GetCraftByClassId(int32_t classId) const;
  Ptr<CraftRecipeInfo> GetCraftByClassName(std::string_view className) const;
  // Of several, the one that was learned last.
  Ptr<CraftRecipeInfo> GetCraftByResultItemName(std::string_view className) const;
  // The recipes for items of these groups, one group after the other.
  std::vector<Ref<CraftRecipeInfo>> GetCraftListByGroupList(const Seq<Str>& groupList) const;
  const OrderedMap<int32_t, Ref<CraftRecipeInfo>>& All() const { return byId_; }

 private:
  using Recipes = std::vector<Ref<CraftRecipeInfo>>;

  OrderedMap<int32_t, Ref<CraftRecipeInfo>> byId_;
  OrderedMap<Str, Recipes> byResultItem_, byResultGroup_;  // in the order in which they were learned
};

}  // namespace ClientLib
