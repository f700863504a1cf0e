// For those who look at all that there is.
#pragma once

#include <vector>

#include "base/Str.h"

namespace UIGlobal {

std::vector<Str> AllScreens();  // that open in the field; in the order of the alphabet

}  // namespace UIGlobal
