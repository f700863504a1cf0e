// The points of the three-team battleground. Players and teams have their own; the map's
// properties repeat them for the clients.
#pragma once

#include <string_view>

#include "zone/Fwd.h"

namespace ZoneServerLib::Kv7::Script::SanctumWarExtensions {

inline constexpr const char* kTeams[] = {"Goddess", "Demon", "Human"};
// The index of the team whose players have that faction, or with "StructureSanctum" its sanctums. -1 if there is none.
int32_t FindTeam(std::string_view faction, std::string_view suffix = "Sanctum");

// Counts a player's death. If another player was the killer, it takes half of the resources.
void SanctumWar_Setting(FieldObject& defender, FieldObject& attacker);

void SanctumWar_SetResourcePoint(FieldObject& pc, int32_t point);
void SanctumWar_SetKillPoint(FieldObject& pc, int32_t point);
void SanctumWar_SetDeathPoint(FieldObject& pc, int32_t point);
// Adds to the kills of the player's team.
void SanctumWar_AddTeamKillPoint(FieldObject& pc, int32_t add);
void SanctumWar_AddTeamDeathPoint(FieldObject& pc, int32_t add);

}  // namespace ZoneServerLib::Kv7::Script::SanctumWarExtensions
