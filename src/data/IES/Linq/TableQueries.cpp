#include "data/IES/Linq/TableQueries.h"

#include "base/Text.h"
#include "foundation/Util/StringParserNew.h"

namespace IES::Linq {

Seq<IESProperty> LinqToIESProperty::ToPropertyList(const IESProperty& prop, std::string_view separators) {
  Seq<IESProperty> list{empty};
  const Str whole = prop.GetString();
  const std::string_view text = Trim(whole);
  if (text == "_") return list;
  for (const Str& element : Util::StringParserNew::ToStringArraySafe(text, separators)) list.Add(element);
  return list;
}
Seq<Str> LinqToIESProperty::ToStringList(const IESProperty& prop) {
  Seq<Str> list{empty};
  for (const IESProperty& element : ToPropertyList(prop)) list.Add(element.GetString());
  return list;
}
Seq<double> LinqToIESProperty::ToDoubleList(const IESProperty& prop) {
  Seq<double> list{empty};
  for (const IESProperty& element : ToPropertyList(prop)) list.Add(element.Get());
  return list;
}

Seq<Sym> LinqToIESTable::Columns(const IESTable& table) {
  Seq<Sym> columns{empty};
  OrderedSet<Sym> seen;
  for (Ptr<IESClass> row : table.Rows())
    for (auto [name, value] : row->Properties())
      if (seen.Add(name)) columns.Add(name);
  return columns;
}

}  // namespace IES::Linq
