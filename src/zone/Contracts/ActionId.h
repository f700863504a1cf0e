// Names one action in the logs that it leaves behind in several places.
#pragma once

#include "base/Str.h"

namespace ZoneServerLib::Contracts {

// 32 hexadecimal digits in five groups, never the same twice.
Str NewActionId();

}  // namespace ZoneServerLib::Contracts
