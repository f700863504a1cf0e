// Sells more room: in the bag, in the family's storage, for heroes.
#pragma once

#include <cstdint>

#include "base/Enum.h"

ENUM(ExtendType, int32_t, Inven, FamilyStorage, Character);

void ExtendPopup(ExtendType type);
