// What the game can do and nothing in its content asks for. The program "unmet" prints it.
#pragma once

#include "base/Func.h"
#include "base/OrderedMap.h"
#include "base/Seq.h"
#include "base/Str.h"
#include "zone/Fwd.h"

namespace Unmet {

using Lists = OrderedMap<Str, Seq<Str>>;

// Columns that a table declares and no row of it has, by table.
Lists Columns();
// Scripts that no row names and no other script derives from, by kind.
Lists Scripts();
// Tasks that no behaviour tree below the folder calls, by library.
Lists Tasks(const Str& data);
// Rows by column, as "Buff.LifeTime", that lack what is read of them, though their column isn't declared as optional. Each row is put to
// use once, beside the hero, while `run` has time pass.
Lists MissingValues(ZoneServerLib::FieldObject& hero, const Func<void(double seconds)>& run);
// Kinds of which there is no quest.
Seq<Str> KindsOfQuests();

}  // namespace Unmet
