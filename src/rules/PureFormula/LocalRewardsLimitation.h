// The limits of a character's earnings where the zone runs in the player's own process: for each level
// and period there are caps in the table "LocalRewards". The caller keeps the sum of the earnings in
// the period, and grants and counts only what these functions return.
#pragma once

#include <cstdint>

#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace PureFormula::LocalRewardsLimitation {

// The length of a period: half an hour.
inline constexpr int64_t RefreshTimeTicks = 18'000'000'000;

struct ClampExpResult {
  int32_t exp = 0;    // after the gain
  int32_t level = 0;  // that this gives
  bool levelChanged = false;
};

// The token's multiplier raises the caps of experience and money. If a token ends and the cap is then
// below the earnings, the character keeps them.
ClampExpResult ClampExp(const IES::IESTable& localRewardsTable, const IES::IESTable& expTable, int32_t curr_exp, int32_t next_exp,
                        int32_t localRewards_exp, int32_t localRewards_level, int32_t localReward_tokenBonusMulValue);
// The job experience to end with.
double ClampJobExp(const IES::IESTable& localRewardsTable, double curr_jobExp, double next_jobExp, double localRewards_jobExp,
                   int32_t localRewards_level, int32_t localReward_tokenBonusMulValue);
// These give what may be added.
int32_t ClampAddGameMoney(const IES::IESTable& localRewardsTable, int32_t addMoney, int32_t localRewards_gameMoney,
                          int32_t localRewards_level, int32_t localReward_tokenBonusMulValue);
int32_t ClampMaterial_Normal(const IES::IESTable& localRewardsTable, int32_t addCount, int32_t localRewards_matNorm,
                             int32_t localRewards_level);
int32_t ClampMaterial_Rare(const IES::IESTable& localRewardsTable, int32_t addCount, int32_t localRewards_matRare,
                           int32_t localRewards_level);
// Whether one more piece of equipment may drop.
bool CreateItem_Equip(const IES::IESTable& localRewardsTable, int32_t localRewards_equipItem, int32_t localRewards_level);

// The cap that an item falls under: "Equip_Item", "Material_Rare", "Material_Normal", or none.
Str GetItemType(const IES::IESClass& itemClass);

}  // namespace PureFormula::LocalRewardsLimitation
