// Finds rows by what stands in their columns, where a walk through thousands of them would take too long:
//
//   static RowIndex recipes("CraftResult", [](const IES::IESClass& row) { return Seq<Str>{row.GetStringOrDefault("RewardClassName")}; });
//   for (const auto& row : recipes.Find("Cloak")) ...
//
// It is made when it is first asked, and anew once the table has other rows.
#pragma once

#include <string>
#include <unordered_map>

#include "data/IES/IESClass.h"

namespace kit {

class RowIndex {
 public:
  // Under which words a row is found.
  using Keys = Seq<Str> (*)(const IES::IESClass& row);
  RowIndex(const char* table, Keys keys) : table_(table), keys_(keys) {}

  // In the table's order; empty without the table.
  IES::RowList Find(std::string_view key);

 private:
  struct Hash {
    using is_transparent = void;
    size_t operator()(std::string_view key) const { return std::hash<std::string_view>()(key); }
  };

  const char* const table_;
  const Keys keys_;
  IES::RowList rows_;  // a table that changes leaves this list as it is, and gets another one
  std::unordered_map<std::string, IES::RowList, Hash, std::equal_to<>> found_;
};

}  // namespace kit

using namespace kit;
