// For those who look at all that there is.
#pragma once

#include <vector>

#include "base/Str.h"

namespace UIGlobal {

// That open in the field, or in the house; in the order of the alphabet.
std::vector<Str> AllScreens(bool areOfHouse = false);

}  // namespace UIGlobal
