// How players come back from the dead: in the field, in dungeons and on the battleground.
#pragma once

#include "zone/Fwd.h"

namespace ZoneServerLib::Scripting::PC {

// Asks the player, and waits in its task scheduler for an answer.
void StartResurrection(FieldObject& pc);
// How long the free resurrection takes after so many of them, in seconds.
double CalcCooldownToResurrect(int32_t revivedCount);

}  // namespace ZoneServerLib::Scripting::PC
