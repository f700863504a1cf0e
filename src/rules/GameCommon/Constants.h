// Numbers that the zone and the client have to agree on.
#pragma once

namespace GameCommon {

// Seconds from one jump to the next.
constexpr double JumpCooldown(bool isInBattle) { return isInBattle ? 3 : 1.5; }

}  // namespace GameCommon
