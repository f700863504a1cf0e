// Hit masks: HitType flags combined in 32 bits.
#pragma once

#include "rules/GameCommon/Enums.h"

namespace GameCommon {

constexpr HitType operator|(HitType a, HitType b) { return static_cast<HitType>(static_cast<int32_t>(a) | static_cast<int32_t>(b)); }

namespace HitMaskUtil {

// Whether mask and flag share at least one bit.
constexpr bool HasFlag(int32_t mask, HitType flag) { return mask & static_cast<int32_t>(flag); }
constexpr bool HasFlag(HitType mask, HitType flag) { return HasFlag(static_cast<int32_t>(mask), flag); }

// The mask with the flag's bits set, cleared or toggled.
constexpr int32_t AddFlag(int32_t mask, HitType flag) { return mask | static_cast<int32_t>(flag); }
constexpr int32_t RemoveFlag(int32_t mask, HitType flag) { return mask & ~static_cast<int32_t>(flag); }
constexpr int32_t ReversalFlag(int32_t mask, HitType flag) { return mask ^ static_cast<int32_t>(flag); }

// The same in place.
constexpr void AddFlag(HitType& mask, HitType flag) { mask = static_cast<HitType>(AddFlag(static_cast<int32_t>(mask), flag)); }
constexpr void RemoveFlag(HitType& mask, HitType flag) { mask = static_cast<HitType>(RemoveFlag(static_cast<int32_t>(mask), flag)); }
constexpr void ReversalFlag(HitType& mask, HitType flag) { mask = static_cast<HitType>(ReversalFlag(static_cast<int32_t>(mask), flag)); }

}  // namespace HitMaskUtil
}  // namespace GameCommon
