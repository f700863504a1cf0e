/*
 * Puts a protective buff on a player for some seconds, after one common check of the map: without
 * a map, in an instance zone or in a town nothing happens.
 */
#include "zone/Combat/Shelter.h"

#include "zone/Combat/BuffHelper.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

static void Protect(FieldObject& player, const char* buff, int32_t seconds) {
  const auto map = player.CurrentMap();
  if (!map || map->IsInstanceZone() || map->GetBoolOrDefault("IsTown")) return;
  Scripting::BuffHelper::Force(player, &player, buff, 1, seconds);
}

void Shelter(FieldObject& player, int32_t seconds) { Protect(player, "InvincibleResurrection_Buff", seconds); }

void BeginListening(FieldObject& player) { Protect(player, "Listening", 30); }
void EndListening(FieldObject& player) {
  // Without this check, a player who wasn't listening would get the 3 seconds too.
  if (!player.HasBuff("Listening")) return;
  Scripting::BuffHelper::TryRemove(&player, "Listening");
  Shelter(player, 3);
}

}  // namespace ZoneServerLib
