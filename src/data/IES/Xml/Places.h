// The places of rows in their files, for error messages.
#pragma once

#include "data/IES/IESCallback.h"
#include "data/IES/IESTable.h"

namespace IES::Xml {

// The registry reads the table, or a part of it, from this file.
void Remember(const Str& idspace, const Str& fileName);
void Forget(const Str& idspace);
void ForgetAll();
// All files from which it has read the table, in their order.
Seq<Str> FilesOf(const Str& idspace);

// Looks the row up in the files, also one that came in a pack of tables. Empty if none has it.
IESCallback::Place PlaceOf(const IESClass& row);

// Writes a changed row into the one of its table's files that has it, and leaves all else there as it is. If none has it, the table is
// saved whole. False, and reported, if that fails.
bool SaveRow(const IESClass& row, const IESTable::SaveSettings& settings);

}  // namespace IES::Xml
