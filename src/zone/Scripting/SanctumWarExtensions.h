// The points of the three-team battleground.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Kv7::Script::SanctumWarExtensions {

// Also shows them on the map, if the player has a place there.
void SanctumWar_SetResourcePoint(IPC& pc, int32_t point);
// Counts the death of a player there.
void SanctumWar_Setting(IFieldObject& defender, IFieldObject& attacker);

}  // namespace ZoneServerLib::Kv7::Script::SanctumWarExtensions
