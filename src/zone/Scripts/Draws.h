// Chances of scripts, in percent. Numbers from 0 to 99 are drawn, so UpTo(0) comes true one time in a hundred.
#pragma once

#include "foundation/Util/RAND.h"

namespace ZoneServerLib::Scripting {

inline bool Below(double percent) { return Util::RAND::RangeInt(0, 100) < percent; }
inline bool UpTo(double percent) { return Util::RAND::RangeInt(0, 100) <= percent; }

}  // namespace ZoneServerLib::Scripting
