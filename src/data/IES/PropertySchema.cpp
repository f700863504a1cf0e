#include "data/IES/PropertySchema.h"

#include <set>
#include <utility>

#include "base/Format.h"
#include "base/Text.h"
#include "data/IES/IESTable.h"
#include "data/IES/Xml/Places.h"

namespace IES {

namespace {

// The row in which the value stands that this one has: itself or one that it extends. Null without a value.
Ptr<const IESClass> HolderOf(const IESClass& row, Sym name) {
  if (row.Properties().Find(name)) return &row;
  for (const auto& parent : row.ExtendParents())
    if (const auto holder = HolderOf(*parent, name)) return holder;
  return nullptr;
}

}  // namespace

PropertySchema::PropertySchema(const Seq<Ref<IESValidator>>& validators) : validators_(empty) {
  for (const auto& validator : validators) {
    AddValidator(validator);
    passContainProperty_ = passContainProperty_ || validator->Type == ValidatorType::UniqueValues;
  }
}

void PropertySchema::AddValidator(const Ref<IESValidator>& validator) {
  if (validator->Type == ValidatorType::Required || validator->Type == ValidatorType::ReferenceRange) passContainProperty_ = true;
  validators_.Add(validator);
}

bool PropertySchema::IsValid(const IESProperty& property) const {
  for (const auto& validator : validators_)
    if (!validator->IsValid(property)) return false;
  return true;
}

bool PropertySchema::IsValid(const IESTable& table, std::string_view propertyName, const Func<void(std::string_view)>& reporting) const {
  bool good = true;
  // Readers of the reports may take them for formats, so they hold no braces.
  const auto refuse = [&](std::string report) {
    good = false;
    if (!reporting) return;
    for (char& c : report) c = c == '{' ? '[' : c == '}' ? ']' : c;
    reporting(report);
  };
  // A validator that fails on what it finds refuses it.
  const auto check = [](std::string& error, auto test) {
    try {
      return test();
    } catch (const std::exception& failure) {
      error += failure.what();
      return false;
    }
  };

  const std::string special = ToLower(propertyName);
  const Key name = propertyName;
  const auto valueOf = [](const Str& text) { return text.empty() ? IESProperty() : IESProperty(text); };
  std::set<std::pair<const IESValidator*, const IESClass*>> refused;
  for (Ptr<IESClass> row : table.Rows()) {
    IESProperty value;
    bool isSpecial = true;
    if (special == "classname") {
      value = valueOf(row->ClassName());
    } else if (special == "category") {
      value = valueOf(row->Category());
    } else {
      if (special == "class_group") {
        value = valueOf(row->Group());
      } else if (special == "subcategory") {
        value = row->SubCategory().empty() ? row->GetPropertyOrEmpty(name) : valueOf(row->SubCategory());
      } else {
        isSpecial = false;
        value = row->GetPropertyOrEmpty(name);
      }
      if (IESProperty::IsEmpty(value) && (isSpecial || !passContainProperty_)) continue;
    }
    for (const auto& validator : validators_) {
      std::string error;
      ++validator->ValidateHitCount;
      if (check(error, [&] { return validator->IsValid(*row, value, error); })) continue;
      // Told where it stands, a wrong value isn't told again for each row that inherits it.
      refused.emplace(validator.get(), row.get());
      const auto holder = isSpecial ? nullptr : HolderOf(*row, name.Name());
      if (holder && holder.get() != row.get() && refused.contains({validator.get(), holder.get()})) continue;
      const IESCallback::At at(Xml::PlaceOf(*row));
      const Str rowName = row->ClassName().empty() ? Str(std::to_string(row->ClassId())) : row->ClassName();
      refuse(
          Format("[{0}] 테이블의 [{1}] 클래스 {2} 컬럼 오류 \r\n\t\t스키마  : {3}\r\n\t\t오류 값 : {4}"
                 "\r\n\t\tThe value of \"{2}\" in \"{1}\" (table \"{0}\") breaks this rule.",
                 table.Id, rowName, propertyName, validator->ToString(), error.empty() ? value.GetString() : Str(error)));
    }
  }
  for (const auto& validator : validators_) {
    std::string error;
    if (check(error, [&] { return validator->IsValidTable(table, error); })) continue;
    refuse(Format("[{0}] - {1} \r\n{2}", table.Id, validator->ToString(), error.empty() ? table.ToString() : Str(error)));
  }
  return good;
}

}  // namespace IES
