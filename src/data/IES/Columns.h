// Which columns a table has: those that its schema declares. Code reads no others, so in our own tables a value in one that isn't
// declared is a mistake, mostly of spelling. Tables from elsewhere may come without a schema, or with one for a few columns.
#pragma once

#include <string_view>

#include "base/Func.h"
#include "data/IES/Key.h"

namespace IES {
class IESTable;
class PropertySchema;
}  // namespace IES

namespace IES::Columns {

// The table has the columns of others, too, as in <idspace id="mapsound_meadow" schema="MapSound">: tables of one kind need one
// schema. Several stand in a list.
void Share(Key table, Key others);
// The others' names; absent if there are none.
Str SharedWith(const IESTable& table);

// Visits the columns that the table's schema declares, and then those of its shared schemas.
void ForEach(const IESTable& table, const Func<void(Sym name, const PropertySchema&)>& visit);

// Whether the table's schema, or one that it shares, declares the column.
bool Has(const IESTable& table, Sym name);

// Reports each value in a column that isn't declared, and the tables that declare none.
void Check(const Func<void(std::string_view)>& report);

}  // namespace IES::Columns
