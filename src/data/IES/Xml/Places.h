// Where rows were written, for whoever has to mend them.
#pragma once

#include "data/IES/Fwd.h"
#include "data/IES/IESCallback.h"

namespace IES::Xml {

// The registry reads the table, or a part of it, from this file.
void Remember(const Str& idspace, const Str& fileName);

// Looks the row up in the files, also one that came in a pack of tables. Empty if none has it.
IESCallback::Place PlaceOf(const IESClass& row);

}  // namespace IES::Xml
