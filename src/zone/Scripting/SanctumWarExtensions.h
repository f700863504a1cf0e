// The points of the three-team battleground.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Kv7::Script::SanctumWarExtensions {

// Counts the death of a player there.
void SanctumWar_Setting(IFieldObject& defender, IFieldObject& attacker);

}  // namespace ZoneServerLib::Kv7::Script::SanctumWarExtensions
