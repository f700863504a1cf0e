#include "data/IES/Columns.h"

#include <algorithm>
#include <vector>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/NameSource.h"
#include "data/IES/PropertySchema.h"

namespace IES::Columns {
namespace {

// By the tables' names.
OrderedMap<Sym, Sym>& Shared() {
  static auto& shared = *new OrderedMap<Sym, Sym>;
  return shared;
}

// "Stat.*" stands for all columns whose names code knows as such.
struct Family {
  const NameSource* Names;
  const PropertySchema& Schema;
};

}  // namespace

void Share(Key table, Key other) { Shared()[table.Intern()] = other.Intern(); }
Str SharedWith(const IESTable& table) {
  const Sym* other = Shared().Find(Sym::Find(table.Id));
  return other ? other->Text() : Str();
}

void ForEach(const IESTable& table, const Func<void(Sym, const PropertySchema&)>& visit) {
  for (const auto& [name, schema] : table.PropertySchemata()) visit(name, *schema);
  const Str other = SharedWith(table);
  const Ptr<IESTable> owner = other.empty() ? nullptr : IESTableManager::GetTable(other);
  if (!owner) return;
  for (const auto& [name, schema] : owner->PropertySchemata())
    if (!table.GetSchema(name)) visit(name, *schema);
}

void Check(const Func<void(std::string_view)>& report) {
  for (const Ref<IESTable>& table : IESTableManager::Tables()) {
    OrderedSet<Sym> columns;
    columns.Add(Sym("Extend"));
    columns.Add(Sym("Extends"));
    std::vector<Family> families;
    ForEach(*table, [&](Sym name, const PropertySchema& schema) {
      columns.Add(name);
      if (name.view().ends_with(".*")) families.push_back({NameSource::Find(name.view().substr(0, name.view().size() - 2)), schema});
    });
    if (columns.size() == 2) {
      if (table->Count() > 0) report(Format("{0} declares no columns: it has no schema", table->ToString()));
      continue;
    }
    const auto isIn = [](const Family& family, Sym name) { return !family.Names || family.Names->Has({}, name); };
    for (Ptr<IESClass> row : table->Rows()) {
      for (auto [name, value] : row->Properties()) {
        if (columns.contains(name)) continue;
        const auto family = std::find_if(families.begin(), families.end(), [&](const Family& each) { return isIn(each, name); });
        if (family == families.end()) {
          report(Format("{0} has a value for \"{1}\", which is no column of its table", row->ToString(), name));
        } else if (!family->Schema.IsValid(value)) {
          report(Format("{0} can't have \"{1}\" for {2}", row->ToString(), value, name));
        }
      }
    }
  }
}

}  // namespace IES::Columns
