// For each place of the hero's gear, the best that he has, if it is better than what he wears there. A weapon for both hands comes without
// anything for the second one.
#pragma once

#include "base/Seq.h"
#include "client/Account/ItemInstance.h"

Seq<Ref<ClientLib::ItemInstance>> RecommendedItems();
