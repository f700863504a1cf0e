#include "frontend/actors/Actor.h"

namespace Actors {

void Talk(int32_t, bool) {}

}  // namespace Actors
