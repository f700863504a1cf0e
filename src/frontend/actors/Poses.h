// What the hero may show on the player's wish.
#pragma once

#include "data/IES/Fwd.h"

// Rows of "Emotion": those that need nothing, and those for which the family has a buff or the hero the right thing on.
IES::RowList UsablePoses();
