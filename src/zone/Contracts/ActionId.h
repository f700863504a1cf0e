// An id by which the log lines of one action can be found in several logs.
#pragma once

#include "base/Str.h"

namespace ZoneServerLib::Contracts {

// 32 hexadecimal digits in five groups, never the same twice.
Str NewActionId();

}  // namespace ZoneServerLib::Contracts
