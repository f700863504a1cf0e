/*
 * Keeps the scores of the three-team battleground when a player dies there. A player's points are
 * stored on the player and copied to the map under the player's index; a team's points exist only
 * as map properties and are found through the faction's name. The setters replace a value, so
 * callers read the old one and add to it first, whereas the team functions add by themselves.
 */
#include "zone/Scripting/SanctumWarExtensions.h"

#include "foundation/Logger/Log.h"
#include "zone/Engine/Client.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib::Kv7::Script::SanctumWarExtensions {

static const Sym kResourcePoint{"SanctumWarResourcePoint"}, kKillPoint{"SanctumWarKillPoint"}, kDeathPoint{"SanctumWarDeathPoint"},
    kPlayerIndex{"SanctumWar_PlayerIndex"};

int32_t FindTeam(std::string_view faction, std::string_view suffix) {
  for (int32_t team = 0; team < 3; ++team) {
    const std::string_view name = kTeams[team];
    // The lengths must match too, so that nothing may stand between name and suffix.
    // "DemonSanctum" has 5 + 7 letters and gives 1, but "DemonStructureSanctum" gives -1 unless
    // the suffix is "StructureSanctum".
    if (faction.size() == name.size() + suffix.size() && faction.starts_with(name) && faction.ends_with(suffix)) return team;
  }
  return -1;
}

static void SetPoint(FieldObject& pc, Sym name, std::string_view nameOnMap, int32_t point) {
  pc.Set(name, point);
  // A player without an index keeps the points but gets no copy on the map. Index 2 writes, for
  // example, "SanctumPlayer_2_KillPoint".
  if (const auto map = pc.CurrentMap(); map && pc.ContainsKey(kPlayerIndex)) map->Set(Format(nameOnMap, pc.GetInt(kPlayerIndex)), point);
}

void SanctumWar_SetResourcePoint(FieldObject& pc, int32_t point) { SetPoint(pc, kResourcePoint, "SanctumPlayer_{0}_ResourcePoint", point); }
void SanctumWar_SetKillPoint(FieldObject& pc, int32_t point) { SetPoint(pc, kKillPoint, "SanctumPlayer_{0}_KillPoint", point); }
void SanctumWar_SetDeathPoint(FieldObject& pc, int32_t point) { SetPoint(pc, kDeathPoint, "SanctumPlayer_{0}_DeathPoint", point); }

static void AddTeamPoint(FieldObject& pc, std::string_view nameOnMap, int32_t add) {
  const int32_t team = FindTeam(pc.Faction());
  const auto map = pc.CurrentMap();
  if (team < 0 || !map) return;
  const Str name = Format(nameOnMap, kTeams[team]);
  // A total that isn't there yet counts as 0.
  map->Set(name, map->GetIntOrDefault(name) + add);
}

void SanctumWar_AddTeamKillPoint(FieldObject& pc, int32_t add) { AddTeamPoint(pc, "SanctumWar_KillPoint_{0}", add); }
void SanctumWar_AddTeamDeathPoint(FieldObject& pc, int32_t add) { AddTeamPoint(pc, "SanctumWar_DeathPoint_{0}", add); }

void SanctumWar_Setting(FieldObject& defender, FieldObject& attacker) {
  const auto map = defender.CurrentMap();
  // Deaths count only for players, and only in an instance zone whose map has the "SanctumWarZone"
  // property.
  if (!map || !map->ContainsKey("SanctumWarZone") || !map->IsInstanceZone() || !defender.HasTag(EFOTag::PC)) return;
  FieldObject& dead = defender;
  const auto client = dead.Client();
  Logger::Log::Debug("SanctumWar", "SanctumWar PC Death : 가문명:{0}, 팩션:{1}, 팩션ID:{2}", client ? client->FamilyName() : Str(),
                     dead.Faction(), dead.FactionId());
  if (attacker.HasTag(EFOTag::PC)) {
    FieldObject& killer = attacker;
    // Read before either setter runs. The division drops the remainder: of 7 points the killer
    // gains 3 and the dead player is left with 3.
    const int32_t half = dead.GetInt(kResourcePoint) / 2;
    SanctumWar_SetResourcePoint(killer, killer.GetInt(kResourcePoint) + half);
    SanctumWar_SetResourcePoint(dead, half);
    SanctumWar_SetKillPoint(killer, killer.GetInt(kKillPoint) + 1);
    SanctumWar_AddTeamKillPoint(killer, 1);
  } else if (!attacker.HasTag(EFOTag::Npc)) {
    // A death by something that is neither player nor NPC isn't counted at all. One by an NPC adds
    // to the deaths but moves no resources.
    return;
  }
  SanctumWar_SetDeathPoint(dead, dead.GetInt(kDeathPoint) + 1);
  SanctumWar_AddTeamDeathPoint(dead, 1);
}

}  // namespace ZoneServerLib::Kv7::Script::SanctumWarExtensions
