// What the publisher wants to know of how players get on.
#pragma once

#include <cstdint>

namespace Analytics {

void CharacterLevel(int32_t level);

}  // namespace Analytics
