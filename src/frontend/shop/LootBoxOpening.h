// Opens a box: the player agrees to the price, the zone says what was in it, and that is shown on a stage of its own, on which he may open
// another one.
#pragma once

#include "base/Func.h"
#include "data/IES/Fwd.h"

namespace LootBoxOpening {

// Nothing while another one is being opened.
void Ask(const IES::IESClass& box, bool isFree);
// Up to the moment in which its screen is to be seen again.
bool IsUnderWay();

}  // namespace LootBoxOpening
