// Where monsters of a kind appear, as their zone's table says.
#pragma once

#include <optional>
#include <string_view>

#include "foundation/Util/Vec2.h"

namespace ZoneServerLib::Console {

std::optional<Util::Vec2> GetGenPosition(std::string_view zoneName, std::string_view spawnClassName);

}  // namespace ZoneServerLib::Console
