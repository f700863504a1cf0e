// Names of classes, for those who look into the running program.
#pragma once

#include <typeinfo>

#include "base/Str.h"

namespace ZoneServerLib {

// Of the class itself, without its namespaces.
Str TypeName(const std::type_info& type);

}  // namespace ZoneServerLib
