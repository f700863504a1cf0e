// How players are resurrected: in the field, in dungeons and on the battleground.
#pragma once

#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting::PC {

// Asks the player, and waits in its task scheduler for an answer.
void StartResurrection(FieldObject& pc);
// Seconds until the free resurrection, by the number of resurrections before.
double CalcCooldownToResurrect(int32_t revivedCount);

}  // namespace ZoneServerLib::Scripting::PC
