// How grades and elements look. A grade without a row looks as the first one.
#pragma once

#include "base/Str.h"
#include "engine/Math.h"

Str GetGradeName(int32_t grade);
Str GetGradeFrame(int32_t grade);
Str GetGradeSlotIcon(int32_t grade);
Str GetGradeIcon(int32_t grade);
Str GetGradeParterIcon(int32_t grade);
engine::Color GetGradeColor(int32_t grade);

// Of an item's grade, 1 to 6. Others have no tag.
Str GetItemColorString(int32_t grade);
engine::Color GetItemColor(int32_t grade);

Str GetAttributeName(std::string_view attribute);
Str GetAttributeIcon(std::string_view attribute);
// The one that it is weak against.
Str GetAttributeWaek(std::string_view attribute);
engine::Color GetAttributeColor(std::string_view attribute);
