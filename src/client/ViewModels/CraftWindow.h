// The recipes that the player knows, by how much their results would improve the character.
#pragma once

#include <algorithm>
#include <vector>

#include "client/Account/CraftInventory.h"
#include "client/PropertyChanged.h"
#include "rules/PureFormula/CraftUtil.h"

namespace ClientLib::ViewModels {

// A recipe.
class CraftViewModel {
 public:
  // KeyNotFoundError if it makes or needs an item that there isn't.
  CraftViewModel(Client& client, const CraftRecipeInfo& recipe);

  Ptr<IESClass> BaseClass, ResultClass;
  std::vector<std::pair<Ptr<IESClass>, int32_t>> Materials;  // for one craft
  bool First, Lock;
  int32_t OverAllPoint = 0;
  int32_t CostGameMoney() const { return BaseClass->GetIntOrDefault("CostGameMoney"); }
  Str ResultItemSubCategory() const { return ResultClass->GetStringOrDefault("SubCategory"); }

  bool ShowRecommend() const;  // better than what is worn in its place, or as good
  bool AbleToEquip() const;
  bool AbleToCraft() const;

 private:
  Client* client_;
};

// Tells of "CraftList", "FilterList" and "Recommend".
class CraftWindowViewModel final : public PropertyChanged {
 public:
  using ECategory = PureFormula::CraftUtil::ECategory;
  explicit CraftWindowViewModel(Client& client) : client_(client) {}

  std::vector<CraftViewModel> CraftList;  // by their results' points
  std::vector<Str> FilterList;            // kinds of results
  std::vector<CraftViewModel> Recommend;  // the best one, if there is one

  // Each change makes the list anew.
  struct Shown {
    ECategory Category{};
    bool OnlyRecommended = false, OnlyEquipable = true, OnlyCraftable = false;
    bool operator==(const Shown&) const = default;
  };
  const Shown& Shows() const { return shown_; }
  void Shows(const Shown& value);
  void UpdateCraftList();

  struct RecommendResult {
    bool isFound = false;
    int32_t LastCompareOverAllPoint = 0;  // how much better it is
    int32_t LastOverAllPoint = 0;
  };
  RecommendResult UpdateRecommendList();

  template <class Key>
  void SortCraftList(Key key) {
    std::ranges::stable_sort(CraftList, {}, key);
    OnPropertyChanged("CraftList");
  }

 private:
  Client& client_;
  Shown shown_;
};

}  // namespace ClientLib::ViewModels
