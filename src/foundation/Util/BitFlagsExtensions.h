// Single bits of an integer that holds 32 flags. OutOfRangeError beyond 0 to 31.
#pragma once

#include "base/Errors.h"

namespace Util {

constexpr uint32_t BitMask(int32_t index) {
  if (index < 0 || index > 31) throw OutOfRangeError("index", "Index must be in the range of [0,31]");
  return 1u << index;
}

constexpr bool GetBitFlags(int32_t value, int32_t index) { return value & BitMask(index); }
constexpr int32_t SetBitFlags(int32_t value, int32_t index) { return value | BitMask(index); }
constexpr int32_t UnsetBitFlags(int32_t value, int32_t index) { return value & ~BitMask(index); }
constexpr int32_t ToggleBitFlags(int32_t value, int32_t index) { return value ^ BitMask(index); }
// 32 digits, the highest bit first.
Str ToBinaryString(int32_t value);

}  // namespace Util
