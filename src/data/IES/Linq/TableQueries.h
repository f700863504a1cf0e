// Lists in cells and the columns of a table, as plain lists.
#pragma once

#include "data/IES/IESTable.h"

namespace IES::Linq {

namespace LinqToIESProperty {
// The elements of a list text, each a number if it reads as one. "_" and blanks hold none.
// `separators` are "," and ";" if there are none.
Seq<IESProperty> ToPropertyList(const IESProperty& prop, std::string_view separators = {});
Seq<Str> ToStringList(const IESProperty& prop);
Seq<double> ToDoubleList(const IESProperty& prop);
}  // namespace LinqToIESProperty

namespace LinqToIESTable {
inline RowList Rows(const IESTable& table) { return table.Rows(); }
// The names of all rows' own properties, in the order in which they are met.
Seq<Sym> Columns(const IESTable& table);
}  // namespace LinqToIESTable

}  // namespace IES::Linq
