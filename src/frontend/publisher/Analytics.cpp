#include "frontend/publisher/Analytics.h"

namespace Analytics {

void CharacterLevel(int32_t) {}

}  // namespace Analytics
