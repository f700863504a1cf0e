// What the web game service takes an item for.
#pragma once

#include <cstdint>

#include "base/Enum.h"

namespace WebGameService::Contracts::Models::Item {

ENUM(ItemTypes, int32_t, PLAYER_EQUIPMENT, CARD, NONE, CONSUME);

}  // namespace WebGameService::Contracts::Models::Item
