// Nobody can hurt a player who has to look or to listen first, until he strikes or the time is over.
#pragma once

#include "zone/Fwd.h"

namespace ZoneServerLib {

// Only in the field: towns are safe, and dungeons are for those who are ready.
void Shelter(FieldObject& player, int32_t seconds);

// Who listens to somebody isn't hurt either, whatever his last blows still do. Afterwards he has a moment to look around.
void BeginListening(FieldObject& player);
void EndListening(FieldObject& player);

}  // namespace ZoneServerLib
