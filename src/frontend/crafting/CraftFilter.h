// Which recipes the craft screen lists: kinds of items, their grades, and whether they can be made now. What the player has switched on is
// kept for each character.
#pragma once

#include <vector>

#include "base/Dict.h"
#include "base/OrderedMap.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace ViewModel {

class CraftFilter {
 public:
  static constexpr char ItemGrade[] = "ItemGrade", AbleCraft[] = "AbleCraft";

  CraftFilter();

  // The filters that are on. Keys are craft categories, with kinds of items; ItemGrade, with class ids of grades; and AbleCraft.
  OrderedMap<Str, std::vector<Str>> Filter;

  bool CategoryCheck(std::string_view category, std::string_view subCategory) const;
  bool ItemGradeFiltering(int32_t grade) const;
  bool ItemSubCategoryFiltering(std::string_view category, std::string_view subCategory) const { return IsOn(category, subCategory); }
  bool AbleCraftFiltering() const { return IsOn(AbleCraft, AbleCraft); }

  // Nothing for what can't be switched on.
  void AddFilterValue(const Str& key, const Str& value);
  void RemoveFilterValue(const Str& key, const Str& value);

  // Loads the saved filter. At first all is on, but for weapons that the job can't use and AbleCraft.
  void LoadFilter(const IES::IESClass& job);
  void SaveFilter() const;

 private:
  bool IsOn(std::string_view key, std::string_view value) const;
  Dict<Str, Seq<Str>> CurrentFilterDic{empty};
};

}  // namespace ViewModel
