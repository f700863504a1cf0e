#include "zone/Combat/Shelter.h"

#include "zone/Combat/BuffHelper.h"
#include "zone/Maps/FieldMap.h"
#include "zone/Objects/FieldObject.h"

namespace ZoneServerLib {

void Shelter(FieldObject& player, int32_t seconds) {
  const auto map = player.CurrentMap();
  if (!map || map->IsInstanceZone() || map->GetBoolOrDefault("IsTown")) return;
  Scripting::BuffHelper::Force(player, &player, "InvincibleResurrection_Buff", 1, seconds);
}

}  // namespace ZoneServerLib
