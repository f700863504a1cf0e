// Tasks of a dead player's script that wait for a choice that the player can afford. The player is
// told the result of each choice. Times are in the player's own seconds.
#pragma once

#include "foundation/TaskSchedulerLib/ITask.h"
#include "zone/Fwd.h"

namespace ScriptLib::ScriptDialog {

// For the player's own task scheduler, which ends before the player does. The choice is the task's Result.

// "1" takes a soul crystal, "2" leads to the start of the map, if it may; "3" is allowed once the time has passed.
Ref<ts::ITask> WaitForResurrect(ZoneServerLib::FieldObject& pc, double respawnTime, int32_t dialogHandle, bool canGoToStart = true);
// "1" takes a soul crystal. Without a Result the time is over.
Ref<ts::ITask> WaitForResurrectInDungeon(ZoneServerLib::FieldObject& pc, double responseTimeout);

}  // namespace ScriptLib::ScriptDialog
