// Names of classes, for logs and inspection tools.
#pragma once

#include <typeinfo>

#include "base/Str.h"

namespace Util {

// The class's name without its namespaces.
Str TypeName(const std::type_info& type);

}  // namespace Util
