// What the cheat window lists.
#pragma once

#include "base/OrderedMap.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace CheatRows {

struct Filter {
  Str Category, Group = "ALL", Find = "";
  bool OnlyWearable = false;  // by the player's job
};

// The table whose rows the category is; its own name for those without one.
Str GetTableNameByCategory(const Str& category);
// By which the category's rows are divided, with what the player reads.
OrderedMap<Str, Str> Groups(const Str& category);
bool Fits(const IES::IESClass& row, const Filter& filter);

struct Text {
  Str Words;
  float FontSize = 0;  // 0: as it was
};
Text TextOf(const IES::IESClass& row, const Str& category);

}  // namespace CheatRows
