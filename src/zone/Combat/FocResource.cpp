#include "zone/Combat/FocResource.h"

namespace ZoneServerLib::Components::Basic {

void FocResource::ReceiveCollect(int32_t attacker, int32_t damage) {}

}  // namespace ZoneServerLib::Components::Basic
