// The points of the three-team battleground. Each player has its own, which the map's
// properties repeat for the clients, and so has each team.
#pragma once

#include <string_view>

#include "zone/Fwd.h"

namespace ZoneServerLib::Kv7::Script::SanctumWarExtensions {

inline constexpr const char* kTeams[] = {"Goddess", "Demon", "Human"};
// The index of the team whose players have that faction, or with "StructureSanctum" its sanctums. -1 if there is none.
int32_t FindTeam(std::string_view faction, std::string_view suffix = "Sanctum");

// Counts the death of a player there. Another player who killed it takes half its resources.
void SanctumWar_Setting(FieldObject& defender, FieldObject& attacker);

void SanctumWar_SetResourcePoint(FieldObject& pc, int32_t point);
void SanctumWar_SetKillPoint(FieldObject& pc, int32_t point);
void SanctumWar_SetDeathPoint(FieldObject& pc, int32_t point);
// Of the player's team.
void SanctumWar_AddTeamKillPoint(FieldObject& pc, int32_t add);
void SanctumWar_AddTeamDeathPoint(FieldObject& pc, int32_t add);

}  // namespace ZoneServerLib::Kv7::Script::SanctumWarExtensions
