// The random numbers of item drops, separate from all others.
#pragma once

#include "foundation/Util/RAND.h"

namespace ZoneServerLib::Contracts::DropGenerator {

// The calling thread's generator. A test that needs a fixed sequence assigns to it.
Util::Random& Inst();
// From min up to max, exclusive.
inline int32_t RangeInt(int32_t min, int32_t max) { return Inst().RangeInt(min, max); }

}  // namespace ZoneServerLib::Contracts::DropGenerator
