// Names of classes, for inspection tools.
#pragma once

#include <typeinfo>

#include "base/Str.h"

namespace ZoneServerLib {

// The class's name without its namespaces.
Str TypeName(const std::type_info& type);

}  // namespace ZoneServerLib
