#include "frontend/crafting/CraftReward.h"

#include "frontend/kit/Popups.h"
#include "frontend/kit/Text.h"

void ShowCraftReward(const Rewards& rewards, bool, bool) { ShowRewards(rewards, Text(1688)); }
