#include "data/IES/Columns.h"

#include <algorithm>
#include <string>
#include <vector>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/NameSource.h"
#include "data/IES/PropertySchema.h"
#include "data/IES/Xml/Places.h"
#include "foundation/Util/StringParserNew.h"

namespace IES::Columns {
namespace {

// By the tables' names.
OrderedMap<Sym, Sym>& Shared() {
  static auto& shared = *new OrderedMap<Sym, Sym>;
  return shared;
}

// The columns that a table declares.
class Declared {
 public:
  explicit Declared(const IESTable& table) {
    // A declaration for "code.stat" is about all columns that code knows as stats.
    constexpr std::string_view kOfCode = "code.";
    ForEach(table, [&](Sym name, const PropertySchema& schema) {
      if (name.view().starts_with(kOfCode)) {
        families_.push_back({name.view().substr(kOfCode.size()), schema});
      } else {
        names_.Add(name);
      }
    });
  }

  bool IsEmpty() const { return names_.empty() && families_.empty(); }
  bool Has(Sym name) const {
    return names_.contains(name) ||
           std::ranges::any_of(families_, [name](const Family& each) { return NameSource::Has(each.Source, "column", name); });
  }
  // Nothing if the value is as it should be. The columns that are declared one by one check theirs themselves.
  std::string FaultOf(Sym name, const IESProperty& value) const {
    if (names_.contains(name) || name.view() == "Extend" || name.view() == "Extends") return {};
    for (const Family& family : families_) {
      if (!NameSource::Has(family.Source, "column", name)) continue;
      return family.Schema.IsValid(value) ? "" : Format("can't have \"{0}\" for {1}", value, name);
    }
    return Format("has a value for \"{0}\", which is no column of its table", name);
  }

 private:
  struct Family {
    std::string_view Source;
    const PropertySchema& Schema;
  };
  OrderedSet<Sym> names_;
  std::vector<Family> families_;
};

}  // namespace

void Share(Key table, Key others) { Shared()[table.Intern()] = others.Intern(); }
Str SharedWith(const IESTable& table) {
  const Sym* others = Shared().Find(Sym::Find(table.Id));
  return others ? others->Text() : Str();
}

void ForEach(const IESTable& table, const Func<void(Sym, const PropertySchema&)>& visit) {
  OrderedSet<Sym> seen;
  std::vector<const IESTable*> tables{&table};
  for (size_t i = 0; i < tables.size(); ++i) {
    for (const auto& [name, schema] : tables[i]->PropertySchemata())
      if (seen.Add(name)) visit(name, *schema);
    for (const Str& other : Util::StringParserNew::ToStringArraySafe(SharedWith(*tables[i]))) {
      const Ptr<IESTable> owner = IESTableManager::Contains(other) ? IESTableManager::GetTable(other) : nullptr;
      if (owner && std::ranges::find(tables, owner.get()) == tables.end()) tables.push_back(owner.get());
    }
  }
}

bool Has(const IESTable& table, Sym name) { return Declared(table).Has(name); }

void Check(const Func<void(std::string_view)>& report) {
  for (const Ref<IESTable>& table : IESTableManager::Tables()) {
    const Declared columns(*table);
    for (Ptr<IESClass> row : table->Rows()) {
      if (row->PropertyCount() == 0) continue;
      const auto tell = [&](std::string_view fault) {
        const IESCallback::At at(Xml::PlaceOf(*row));
        report(fault);
      };
      if (columns.IsEmpty()) {
        tell(Format("{0} has no schema that declares its columns", table->ToString()));
        break;
      }
      for (auto [name, value] : row->Properties())
        if (const std::string fault = columns.FaultOf(name, value); !fault.empty()) tell(Format("{0} {1}", row->ToString(), fault));
    }
  }
}

}  // namespace IES::Columns
