#include "zone/Scripting/SanctumWarExtensions.h"

namespace ZoneServerLib::Kv7::Script::SanctumWarExtensions {

void SanctumWar_Setting(IFieldObject& defender, IFieldObject& attacker) {}

}  // namespace ZoneServerLib::Kv7::Script::SanctumWarExtensions
