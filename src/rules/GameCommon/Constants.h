// Fixed numbers that the zone and the client share.
#pragma once

#include <cstdint>

namespace GameCommon {

// In seconds.
namespace Battle {
inline constexpr double JumpCooldown = 1.5;
inline constexpr double BattleJumpCooldown = 3.0;
}  // namespace Battle

// Length of one sector of a map's grid.
namespace SectorHelper {
inline constexpr int32_t SectorSize = 15;
}

// Intervals of synchronisation.
namespace SynchronizeInfo {
inline constexpr int32_t Millisecond33 = 33, Millisecond50 = 50, Millisecond100 = 100, Millisecond150 = 150, Millisecond500 = 500,
                         Millisecond1000 = 1000;
}

// Costs with a fixed meaning in a HandleWithCost.
namespace ConstantsOfCostOfHandleWithCost {
inline constexpr int32_t CostOfAggroTarget = -1, CostOfNull = 0;
}

}  // namespace GameCommon
