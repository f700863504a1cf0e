/*
 * Turns an integer into binary text; -1 gives 32 ones.
 */
#include "foundation/Util/BitFlagsExtensions.h"

#include <bitset>

namespace Util {

Str ToBinaryString(int32_t value) { return std::bitset<32>(static_cast<uint32_t>(value)).to_string(); }

}  // namespace Util
