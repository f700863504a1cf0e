#include "zone/Scripting/SanctumWarExtensions.h"

#include "base/Format.h"
#include "zone/Contracts/IFieldMap.h"
#include "zone/Contracts/IPC.h"

namespace ZoneServerLib::Kv7::Script::SanctumWarExtensions {

void SanctumWar_SetResourcePoint(IPC& pc, int32_t point) {
  pc.Set("SanctumWarResourcePoint", point);
  const auto map = pc.CurrentMap();
  if (map && pc.ContainsKey("SanctumWar_PlayerIndex"))
    map->Set(Format("SanctumPlayer_{0}_ResourcePoint", pc.GetInt("SanctumWar_PlayerIndex")), point);
}

void SanctumWar_Setting(IFieldObject& defender, IFieldObject& attacker) {}

}  // namespace ZoneServerLib::Kv7::Script::SanctumWarExtensions
