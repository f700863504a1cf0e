// The types of items for the web game service.
#pragma once

#include <cstdint>

#include "base/Enum.h"

namespace WebGameService::Contracts::Models::Item {

ENUM(ItemTypes, int32_t, PLAYER_EQUIPMENT, CARD, NONE, CONSUME);

}  // namespace WebGameService::Contracts::Models::Item
