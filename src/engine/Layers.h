// The layers of objects by name: what cameras draw and casts look for.
#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

// The same number each time; a new name gets the next free one.
int32_t LayerOf(std::string_view name);

}  // namespace engine
