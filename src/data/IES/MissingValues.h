// Who reads a value that a row lacks, for the search for columns that were forgotten. Without a listener it costs next to nothing.
#pragma once

#include "base/Sym.h"
#include "data/IES/Fwd.h"

namespace IES {

// Hears of each value that is read and that neither the row nor those that it extends have. Whether there is one, may be asked freely. An
// object over the row has values of its own, too: what is read of it needn't be a column.
inline void (*onMissingValue)(const IESClass& row, Sym name, bool isOfObject) = nullptr;
// Hears of those among them without which the reader fails.
inline void (*onNeededValue)(const IESClass& row, Sym name) = nullptr;

// Passes on what was found for a reader.
inline const IESProperty* Told(const IESClass& row, Sym name, const IESProperty* found, bool isOfObject = false) {
  if (!found && onMissingValue) onMissingValue(row, name, isOfObject);
  return found;
}

}  // namespace IES
