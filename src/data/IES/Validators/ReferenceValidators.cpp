/*
 * Checks values that point into other tables, which are fetched by name from IESTableManager at
 * the time of the check. The overloads that take a row first look for reasons to let the row pass
 * unchecked, such as an unmet condition or another category, and only then do the look-up.
 * ReferenceValidator keeps state between calls: the table of the row last checked, which "this"
 * stands for, and the sets of values it has collected. The other validators here search afresh
 * each time. Messages are appended to the caller's error text, so one text can gather several bad
 * values.
 */
#include "data/IES/Validators/ReferenceValidators.h"

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/Linq/TableQueries.h"
#include "data/IES/NameSource.h"
#include "foundation/Util/StringFormatter.h"

namespace IES::Validators {
namespace {

using Linq::LinqToIESProperty::ToPropertyList;

// Whether the table has a row with that id, name, category or group; `isSpecial` is false for any other property.
bool HasRow(const IESTable& table, std::string_view propName, std::string_view value, bool& isSpecial) {
  // Set first, so that a "no" for one of the four names below is final; only the last line takes
  // it back and sends the caller on to its own search.
  isSpecial = true;
  if (propName == "ClassId") {
    int32_t id;
    // Text that doesn't read as a number names no row, just as an unknown id does.
    return TryParse(value, id) && table.Has(id);
  }
  if (propName == "ClassName") return table.Has(value);
  if (propName == "Category") return !table.GetByCategory(value).empty();
  if (propName == "class_group") return !table.GetByGroup(value).empty();
  return isSpecial = false;
}

}  // namespace

ReferenceValidator::ReferenceValidator(const Str& foreignAttr, const Str& category, const StringPair& conditionProp, const Str& separators,
                                       const Str& excludeCategory)
    : IESValidator(ValidatorType::Reference),
      ForeignPropertyAttr(foreignAttr),
      TargetCategory(category),
      ConditionProp(conditionProp),
      ExcludeCategory(excludeCategory),
      SeparatorAttr(separators) {
  if (foreignAttr.IsNull()) throw ArgumentNullError("foreignAttr");
}
Str ReferenceValidator::ToString() const { return Describe(ForeignPropertyAttr); }

// Tries the cheapest meaning first: a "category|name" pair, then the properties that the table can
// look up itself, and last the collected values of an ordinary property.
bool ReferenceValidator::ExistRef(const Str& tableName, const Str& propName, std::string_view propValue) {
  const Ptr<IESTable> table = IESTableManager::GetTable(tableName);
  if (!table) return true;
  // "Weapon|Sword" finds the row "Sword" and then wants its category to be "Weapon"; a "Sword" in
  // another category is refused.
  if (const size_t bar = propValue.find('|'); bar != propValue.npos) {
    const Ptr<IESClass> row = table->TryGet(propValue.substr(bar + 1));
    return row && row->Category() == propValue.substr(0, bar);
  }
  bool isSpecial;
  const bool hasRow = HasRow(*table, propName, propValue, isSpecial);
  if (isSpecial) return hasRow;
  // The set is filled the first time a table and property are asked for and reused afterwards, so
  // the table must have its rows by then: rows added later aren't seen by this validator. Rows
  // without the property are left out, or else they would make an empty text look like an existing
  // value.
  const auto [values, isNew] = cache_.TryAdd(std::pair(tableName, propName), OrderedSet<Str>());
  if (isNew) {
    for (Ptr<IESClass> row : table->Rows())
      if (row->ContainsKey(propName)) values->Add(row->GetPropertyOrEmpty(propName).GetString());
  }
  return values->contains(propValue);
}

// Matches the items of ForeignPropertyAttr with the parts of the text by position. For
// "Item.ClassName,Skill.Group", the text "Sword:Fire" needs "Sword" in the first and "Fire" in the
// second. "Sword" alone fails for want of a second part, while a third part would go unchecked.
bool ReferenceValidator::Check(std::string_view text, std::string& error) {
  if (text.empty()) return false;
  const auto parts = Split(text, ':');
  size_t place = 0;
  for (const Str& item : Util::StringParserNew::ToStringArraySafe(ForeignPropertyAttr)) {
    // Counted before the item is examined, so that a skipped item still uses up its part and the
    // later ones stay in step.
    const size_t part = place++;
    const auto sides = Split(item.view(), '.');
    // Three sides beginning with "code" ask NameSource instead of a table.
    const bool isOfCode = sides.size() == 3 && sides[0] == "code";
    if (sides.size() != 2 && !isOfCode) continue;
    if (part >= parts.size()) return false;
    const bool isAny = Contains(sides[0], "|");
    // Starts at the answer that the loop must overturn. With "A|B" it is false until one table has
    // the value; with "A&B" it is true until one lacks it. The loop stops at the first table that
    // settles the matter: a hit for "|", a miss for "&".
    bool good = !isAny;
    for (std::string_view table : Split(sides[0], isAny ? '|' : '&')) {
      good = isOfCode ? NameSource::Has(sides[1], sides[2], parts[part])
                      : ExistRef(table == "this" ? own_ : Str(table), sides[1], parts[part]);
      if (good == isAny) break;
    }
    if (good) continue;
    error += Format("{0}의 {1}이 존재하지 않습니다. There is no \"{1}\" in {0}.\n", isOfCode ? item.view() : sides[0], parts[part]);
    return false;
  }
  return true;
}

bool ReferenceValidator::Check(const IESProperty& value, std::string& error) {
  // A number is looked up whole and isn't treated as a list.
  if (value.IsNumber()) {
    const Str text = value.GetString();
    if (Check(text.view(), error)) return true;
    error += text;
    return false;
  }
  bool good = true;
  // Goes on after a failure, so that the error names each bad element and not just the first.
  for (const IESProperty& element : ToPropertyList(value, SeparatorAttr)) {
    const Str text = element.GetString();
    if (Check(text.view(), error)) continue;
    AppendItem(error, text);
    good = false;
  }
  return good;
}

bool ReferenceValidator::IsValid(std::string_view text) {
  std::string error;
  return Check(text, error);
}
bool ReferenceValidator::IsValid(const IESProperty& value) {
  std::string error;
  return Check(value, error);
}
// An empty value passes here; that a value must be present is for RequiredValidator to say.
bool ReferenceValidator::IsValid(const IESClass& cls, const IESProperty& value, std::string& error) {
  const Str& category = cls.Category();
  if (IESProperty::IsEmpty(value) || (!ExcludeCategory.empty() && category == ExcludeCategory)) return true;
  if (!MeetsCondition(cls, ConditionProp)) return true;
  if (!TargetCategory.empty() && !category.empty()) {
    const bool isExcept = TargetCategory.view().starts_with('!');
    // True means that the row is exempt. With "!Weapon", a Weapon row gives true == true and is
    // skipped, and an Armor row is checked; with "Weapon" it is the other way round. A row without
    // a category doesn't get here and is checked.
    if ((category == TargetCategory.view().substr(isExcept)) == isExcept) return true;
  }
  // Must be set before Check, which puts it in place of "this". The overloads without a row don't
  // set it and so use the table of the last row checked.
  own_ = cls.Idspace();
  return Check(value, error);
}

ReferenceRangeValidator::ReferenceRangeValidator(const Str& targetProp, const Str& foreignTable, const Str& foreignProp,
                                                 const Str& category, const StringPair& conditionProp)
    : IESValidator(ValidatorType::ReferenceRange),
      ForeignProp(foreignProp),
      ForeignTable(foreignTable),
      TargetCategory(category),
      ConditionProp(conditionProp),
      targetProp_(targetProp) {}
Str ReferenceRangeValidator::ToString() const { return Describe(Format("{0}.{1}", ForeignTable, ForeignProp)); }

bool ReferenceRangeValidator::IsValid(std::string_view text) {
  const Ptr<IESTable> table = IESTableManager::GetTable(ForeignTable);
  if (!table) return true;
  if (text.empty()) return false;
  // Only the part before the first ":" is looked up: "Sword:3" asks for "Sword".
  text = text.substr(0, text.find(':'));
  bool isSpecial;
  const bool hasRow = HasRow(*table, ForeignProp, text, isSpecial);
  if (isSpecial) return hasRow;
  // Names are matched by containment: a ForeignProp of "Reward" searches "Reward1" and "Reward2"
  // as well, and each element of a list counts. Nothing is kept, so a value that isn't found costs
  // a walk through the whole table.
  for (Ptr<IESClass> row : table->Rows()) {
    for (auto [name, value] : row->Properties()) {
      if (!Contains(name, ForeignProp)) continue;
      for (const IESProperty& element : ToPropertyList(value))
        if (element.GetString() == text) return true;
    }
  }
  return false;
}
bool ReferenceRangeValidator::IsValid(const IESProperty& value) {
  for (const IESProperty& element : ToPropertyList(value))
    if (!IsValid(element.GetString().view())) return false;
  return true;
}
// The value handed in is ignored; the row's own properties are searched for targetProp_ instead.
// Unlike in ReferenceValidator, a row without a category is exempt once a category is given, and
// "!" has no special meaning.
bool ReferenceRangeValidator::IsValid(const IESClass& cls, const IESProperty&, std::string& error) {
  if (!MeetsCondition(cls, ConditionProp) || (!TargetCategory.empty() && cls.Category() != TargetCategory)) return true;
  const auto check = [&](const IESProperty& value) {
    if (IsValid(value)) return true;
    error += value.GetString();
    return false;
  };
  // Id and name are asked of the row directly and have to match exactly, not by containment.
  if (targetProp_ == "ClassId") return check(cls.ClassId());
  if (targetProp_ == "ClassName") return cls.ClassName().IsNull() || check(cls.ClassName());
  bool good = true;
  // The check stands before "&& good" so that it runs for each matching property even after a
  // failure, and the error collects them all.
  for (auto [name, value] : cls.Properties())
    if (Contains(name, targetProp_)) good = check(value) && good;
  return good;
}

StrictClassRefValidator::StrictClassRefValidator(const Str& targetTable, const StringPair& conditionProp,
                                                 const StringPair& targetConditionProp)
    : IESValidator(ValidatorType::StrictClassRef),
      TargetTable(targetTable),
      TargetConditionProp(targetConditionProp),
      ConditionProp(conditionProp) {}
bool StrictClassRefValidator::IsValid(const IESClass& cls, const IESProperty& value, std::string& error) {
  if (!MeetsCondition(cls, ConditionProp)) return true;
  if (TargetTable.empty()) return false;
  const Str name = value.GetString();
  const Ptr<IESClass> target = IESTableManager::GetClass(TargetTable, name.view());
  if (!target) {
    error += Format("Wrong class name : {0}", name);
    return false;
  }
  // The row exists; now it must also carry the wanted text. With a target condition of
  // "Type:Weapon", its "Type" must be exactly "Weapon", and otherwise the error shows what stands
  // there.
  const Str text = target->GetStringOrDefault(TargetConditionProp.first);
  // A declaration without the text to look for fits no row.
  if (!TargetConditionProp.second.IsNull() && text == TargetConditionProp.second) return true;
  error += Format("{0} - {1}:{2}", target->ClassName(), TargetConditionProp.first, text);
  return false;
}

UniquePropertiesValidator::UniquePropertiesValidator(const Str& foreignTable, const Seq<Str>& allowDuplicates)
    : IESValidator(ValidatorType::UniqueProperties), ForeignTable(foreignTable), AllowDuplicates(allowDuplicates) {}
Str UniquePropertiesValidator::ToString() const { return Describe(ForeignTable); }
// Compares property names, not their values. If the named row has "Attack" and "Defense" and the
// checked row has "Attack" too, the rule fails with "Attack", unless AllowDuplicates lists it. A
// value that names no row fails without a message.
bool UniquePropertiesValidator::IsValid(const IESClass& cls, const IESProperty& value, std::string& error) {
  const Ptr<IESTable> table = IESTableManager::GetTable(ForeignTable);
  if (!table) return true;
  const Ptr<IESClass> foreign = table->TryGet(value.GetString().view());
  if (!foreign) return false;
  bool good = true;
  for (auto [name, _] : foreign->Properties()) {
    if (IsIgnoreProp(name) || !cls.ContainsKey(name)) continue;
    AppendItem(error, name);
    good = false;
  }
  return good;
}

// As the schema declares them.

IESValidator::Attributes ReferenceValidator::Declaration() const {
  return {{"ForeignProperty", ForeignPropertyAttr},
          {"Category", TargetCategory},
          {"ConditionProperty", WriteCondition(ConditionProp)},
          {"ExcludeCategory", ExcludeCategory},
          {"Seperators", SeparatorAttr}};
}
IESValidator::Attributes ReferenceRangeValidator::Declaration() const {
  // Table and property go back into the single attribute "table.property".
  return {{"ForeignProperty", Format("{0}.{1}", ForeignTable, ForeignProp)},
          {"Category", TargetCategory},
          {"ConditionProperty", WriteCondition(ConditionProp)}};
}
IESValidator::Attributes StrictClassRefValidator::Declaration() const {
  return {{"TargetTable", TargetTable},
          {"ConditionProperty", WriteCondition(ConditionProp)},
          {"TargetConditionProperty", WriteCondition(TargetConditionProp)}};
}
IESValidator::Attributes UniquePropertiesValidator::Declaration() const {
  return {{"ForeignTable", ForeignTable}, {"AllowDuplicate", Util::StringFormatter::ToStringList(AllowDuplicates)}};
}

}  // namespace IES::Validators
