// The points of the three-team battleground. Each player has its own, which the map's
// properties repeat for the clients, and so has each team.
#pragma once

#include "zone/Contracts/Fwd.h"

namespace ZoneServerLib::Kv7::Script::SanctumWarExtensions {

// Counts the death of a player there. Another player who killed it takes half its resources.
void SanctumWar_Setting(IFieldObject& defender, IFieldObject& attacker);

void SanctumWar_SetResourcePoint(IPC& pc, int32_t point);
void SanctumWar_SetKillPoint(IPC& pc, int32_t point);
void SanctumWar_SetDeathPoint(IPC& pc, int32_t point);
// Of the player's team.
void SanctumWar_AddTeamKillPoint(IPC& pc, int32_t add);
void SanctumWar_AddTeamDeathPoint(IPC& pc, int32_t add);

}  // namespace ZoneServerLib::Kv7::Script::SanctumWarExtensions
