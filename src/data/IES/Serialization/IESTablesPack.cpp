#include "data/IES/Serialization/IESTablesPack.h"

#include <algorithm>
#include <vector>

#include "base/Errors.h"
#include "base/Format.h"
#include "data/IES/IESTable.h"

namespace IES::Serialization {
namespace {

// The texts of a packed table. A text that many cells hold is made into a name or a value once.
class Pool {
 public:
  explicit Pool(const IESTablesPack::Table& table) : table_(table), names_(table.StringList.size()), values_(table.StringList.size()) {}

  const Str& Text(int32_t index) const {
    if (index < 0 || static_cast<size_t>(index) >= values_.size()) Fail(Format("names text {0} of {1}", index, values_.size()));
    return table_.StringList.data()[index];
  }
  Sym Name(int32_t index) {
    const Str& text = Text(index);
    Sym& name = names_[static_cast<size_t>(index)];
    if (!name) name = Sym(Present(text));
    return name;
  }
  const IESProperty& Value(int32_t index) {
    const Str& text = Text(index);
    IESProperty& value = values_[static_cast<size_t>(index)];
    if (IESProperty::IsEmpty(value)) value = Present(text);
    return value;
  }

 private:
  const Str& Present(const Str& text) const {
    if (text.IsNull()) Fail("has a property without a name or value");
    return text;
  }
  [[noreturn]] void Fail(std::string_view what) const { throw FormatError(Format("The packed table '{0}' {1}.", table_.Idspace, what)); }

  const IESTablesPack::Table& table_;
  std::vector<Sym> names_;
  std::vector<IESProperty> values_;
};

template <class T>
const Seq<T>& Present(const Seq<T>& list, std::string_view name) {
  if (list.IsNull()) throw FormatError(Format("A packed table lacks its {0}.", name));
  return list;
}

}  // namespace

Ref<IESTable> MessagePackModelExtensions::AsIESTable(const IESTablesPack::Table& packed) {
  const auto table = Ref<IESTable>::New(packed.Idspace, packed.FileName);
  Present(packed.StringList, "StringList");
  Pool pool(packed);
  std::vector<Sym> names;
  std::vector<IESProperty> values;
  for (const auto& each : Present(packed.ClassList, "ClassList")) {
    const auto row = Ref<IESClass>::New(pool.Text(each.Category), pool.Text(each.SubCategory), pool.Text(each.Group),
                                        pool.Text(each.ClassName), each.ClassId);
    names.clear();
    values.clear();
    for (const auto& property : Present(each.Properties, "Properties")) {
      names.push_back(pool.Name(property.KeyIdx));
      values.push_back(pool.Value(property.ValueIdx));
    }
    row->SetProperties(names.data(), values.data(), static_cast<uint32_t>(names.size()));
    table->AddClass(row);
  }
  return table;
}

Seq<Ref<IESTable>> MessagePackModelExtensions::AsIESTables(const IESTablesPack& pack) {
  Seq<Ref<IESTable>> tables{empty};
  for (const auto& table : Present(pack.Tables, "Tables")) tables.Add(AsIESTable(table));
  return tables;
}

IESTablesPack::Table MessagePackModelExtensions::AsMessagePackObject(const IESTable& table) {
  // Every text once, in order; those that are absent are one entry, the first.
  OrderedMap<Str, int32_t> places;
  int32_t count = 0;
  const auto add = [&](const Str& text) {
    if (text.IsNull()) {
      count = 1;
    } else {
      places.TryAdd(text, 0);
    }
  };
  for (Ptr<IESClass> row : table.Rows()) {
    add(row->ClassName()), add(row->Category()), add(row->SubCategory()), add(row->Group());
    for (auto [name, value] : row->Properties()) add(name.Text()), add(value.GetString());
  }
  std::vector<Str> texts(static_cast<size_t>(count));
  for (const auto& [text, place] : places) texts.push_back(text);
  std::sort(texts.begin() + count, texts.end());
  for (; static_cast<size_t>(count) < texts.size(); ++count) places[texts[static_cast<size_t>(count)]] = count;
  const auto placeOf = [&](const Str& text) { return text.IsNull() ? 0 : places.at(text); };

  IESTablesPack::Table packed{table.Id, table.FileName, Seq<Str>(texts), Seq<IESTablesPack::Table::Class>(empty)};
  for (Ptr<IESClass> row : table.Rows()) {
    Seq<IESTablesPack::Table::Class::Property> properties{empty};
    for (auto [name, value] : row->Properties()) properties.Add({placeOf(name.Text()), placeOf(value.GetString())});
    packed.ClassList.Add({row->ClassId(), placeOf(row->ClassName()), placeOf(row->Category()), placeOf(row->SubCategory()),
                          placeOf(row->Group()), properties});
  }
  return packed;
}

IESTablesPack MessagePackModelExtensions::AsMessagePackObject(const Seq<Ref<IESTable>>& tables, const Str& tag) {
  IESTablesPack pack{tag, Seq<IESTablesPack::Table>(empty)};
  for (const auto& table : tables) pack.Tables.Add(AsMessagePackObject(*table));
  return pack;
}

}  // namespace IES::Serialization
