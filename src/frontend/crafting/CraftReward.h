// The result of crafting.
#pragma once

#include "client/Fwd.h"
#include "frontend/kit/Rewards.h"

// The first line is what was made, and `item` one of it; the others are for having made it for the first time. A hidden result is
// celebrated.
void ShowCraftReward(const Rewards& rewards, const Ref<ClientLib::ItemInstance>& item, bool isHidden);
