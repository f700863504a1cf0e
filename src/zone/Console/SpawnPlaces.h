// The places at which monsters of a kind are spawned, from their zone's table.
#pragma once

#include <optional>
#include <string_view>

#include "foundation/Util/Vec2.h"

namespace ZoneServerLib::Console {

std::optional<Util::Vec2> GetGenPosition(std::string_view zoneName, std::string_view spawnClassName);

}  // namespace ZoneServerLib::Console
