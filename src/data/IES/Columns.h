// Which columns a table has: those that its schema declares. Code reads no others, so a value in one that isn't declared is a
// mistake, mostly of spelling.
#pragma once

#include <string_view>

#include "base/Func.h"
#include "data/IES/Key.h"

namespace IES {
class IESTable;
class PropertySchema;
}  // namespace IES

namespace IES::Columns {

// The table has the columns of another one, too, as in <idspace id="mapsound_meadow" schema="MapSound">: tables of one kind need
// one schema.
void Share(Key table, Key other);
// The other table's name; absent if there is none.
Str SharedWith(const IESTable& table);

// What the table's schema declares, and then the one that it shares.
void ForEach(const IESTable& table, const Func<void(Sym name, const PropertySchema&)>& visit);

// Gives the rows the defaults that the schema says: <Property Name="Radius" Default="0.5" .../>. All who read the table then read the
// same. For a table that has all of its rows.
void Complete(const IESTable& table);

// Reports each value in a column that isn't declared, and the tables that declare none.
void Check(const Func<void(std::string_view)>& report);

}  // namespace IES::Columns
