// The game's worlds: which there are, and which one the player has chosen.
#pragma once

#include "base/Routine.h"
#include "base/Str.h"
#include "engine/Wait.h"

namespace ServerList {

// Fetches the list for this version of the program into the table "ServerList": a row for each world with "Name", "Name_ko",
// "Name_jp" and "WaitQueueService". After a failure, which is logged, the table stays as it is.
Routine<engine::Wait> GetServerList();
// The list in its JSON form.
void ReadServerList(std::string_view json);

// Where this machine's own services answer, if the program has started any: the first world is theirs, and needs no network.
struct LocalServices {
  Str WaitQueue = "", Bundles = "", Game = "";
};
inline LocalServices Local;
void AddLocalServices();  // to the table

// The world's class name, empty for none. The table must have it.
const Str& SelectedServerClassName();
void SelectedServerClassName(const Str& className);
inline bool IsSelectedServerClassIdSet() { return !SelectedServerClassName().empty(); }

}  // namespace ServerList
