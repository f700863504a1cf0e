// What came of crafting.
#pragma once

#include "frontend/kit/Rewards.h"

// With more than one line of rewards the recipe was made for the first time; a hidden result is announced.
void ShowCraftReward(const Rewards& rewards, bool isFirst, bool isHidden);
