// Rules about values that name rows or values of other tables. A table that isn't
// registered refuses nothing; the registry reports it.
#pragma once

#include "base/OrderedMap.h"
#include "data/IES/IESValidator.h"

namespace IES::Validators {

// The value, or each element of a list, must exist. `ForeignPropertyAttr` says where, for
// each part between ":" of the value: "Item.ClassName,Skill.Group". Several tables are
// joined with "|" if one will do, with "&" if it must be in all.
class ReferenceValidator final : public IESValidator {
 public:
  // `separators` of list elements are "," and ";" if absent.
  ReferenceValidator(const Str& foreignAttr, const Str& category, const StringPair& conditionProp, const Str& separators,
                     const Str& excludeCategory);
  Str ToString() const override;
  bool IsValid(std::string_view text) override;
  bool IsValid(const IESProperty& value) override;
  bool IsValid(const IESClass& cls, const IESProperty& value, std::string& error) override;
  Attributes Declaration() const override;

  // A value "category|name" means that row, whatever the property.
  bool ExistRef(const Str& tableName, const Str& propName, std::string_view propValue);

  const Str ForeignPropertyAttr;  // "this.class_group" is about the checked row's own table
  const Str TargetCategory;  // whose rows are checked; "!X" for all but X's
  const StringPair ConditionProp;
  const Str ExcludeCategory;
  const Str SeparatorAttr;

 private:
  bool Check(std::string_view text, std::string& error);
  bool Check(const IESProperty& value, std::string& error);

  Str own_;                                                 // the table of the row that is being checked
  OrderedMap<std::pair<Str, Str>, OrderedSet<Str>> cache_;  // the values of a table's property
};

// All properties of the row whose names contain the declaring one's must occur in the
// foreign table's properties whose names contain ForeignProp.
class ReferenceRangeValidator final : public IESValidator {
 public:
  ReferenceRangeValidator(const Str& targetProp, const Str& foreignTable, const Str& foreignProp, const Str& category,
                          const StringPair& conditionProp);
  Str ToString() const override;
  bool IsValid(std::string_view text) override;
  bool IsValid(const IESProperty& value) override;
  bool IsValid(const IESClass& cls, const IESProperty& value, std::string& error) override;
  Attributes Declaration() const override;

  const Str ForeignProp, ForeignTable, TargetCategory;
  const StringPair ConditionProp;

 private:
  const Str targetProp_;
};

// The value names a row of the table that has a certain text in a property.
class StrictClassRefValidator final : public IESValidator {
 public:
  StrictClassRefValidator(const Str& targetTable, const StringPair& conditionProp, const StringPair& targetConditionProp);
  using IESValidator::IsValid;
  bool IsValid(const IESClass& cls, const IESProperty& value, std::string& error) override;
  Attributes Declaration() const override;

  const Str TargetTable;
  const StringPair TargetConditionProp, ConditionProp;
};

// The value names a row, of whose properties the checked row repeats none.
class UniquePropertiesValidator final : public IESValidator {
 public:
  UniquePropertiesValidator(const Str& foreignTable, const Seq<Str>& allowDuplicates);
  Str ToString() const override;
  using IESValidator::IsValid;
  bool IsValid(const IESClass& cls, const IESProperty& value, std::string& error) override;
  Attributes Declaration() const override;
  bool IsIgnoreProp(std::string_view propName) const { return AllowDuplicates.Contains(propName); }

  const Str ForeignTable;
  const Seq<Str> AllowDuplicates;
};

}  // namespace IES::Validators
