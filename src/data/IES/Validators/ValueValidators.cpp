/*
 * Checks single values: ranges, allowed symbols, types, element counts, lengths and presence.
 * Usually the overload with a row decides whether the value has to be judged at all, then hands it
 * to the overload for a value alone, which in many rules goes on to the one for plain text. The
 * type rules share one list that pairs a type name with a test of text. Rules that count elements
 * do so through one helper, so they agree on what an element is. LengthMatchValidator also keeps
 * the other column's text from its last failure for its description.
 */
#include "data/IES/Validators/ValueValidators.h"

#include <algorithm>

#include "base/DateTime.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "data/IES/IESClass.h"
#include "data/IES/Linq/TableQueries.h"
#include "foundation/Util/StringFormatter.h"
#include "foundation/Util/VersionHelper.h"

namespace IES::Validators {
namespace {

namespace Parser = Util::StringParserNew;

size_t CountElements(const IESProperty& value) { return Linq::LinqToIESProperty::ToPropertyList(value).size(); }

template <class T>
bool Reads(std::string_view text) {
  // Only whether the text can be read matters; the value is dropped.
  T value;
  return TryParse(text, value);
}
// False if the reader throws.
template <auto Read>
bool ReadsBy(std::string_view text) {
  try {
    // Some readers take a second argument. A function called through a template argument has lost
    // its default arguments, so an empty one is passed here; the choice is made at compile time.
    if constexpr (requires { Read(text, {}); }) {
      Read(text, {});
    } else {
      Read(text);
    }
    // The readers report bad text by throwing, so coming this far means that it was readable.
    return true;
  } catch (const std::exception&) {
    return false;
  }
}

}  // namespace

// Bounds of 10 and 1 become 1 and 10. Both ends belong to the range.
NumberValidator::NumberValidator(double min, double max, const StringPair& conditionProp)
    : IESValidator(ValidatorType::Number), ConditionProp(conditionProp), Min(std::min(min, max)), Max(std::max(min, max)) {}
Str NumberValidator::ToString() const { return Describe(Format("min:{0}, max:{1}", Min, Max)); }
bool NumberValidator::IsValid(std::string_view text) {
  double value;
  return TryParse(text, value) && Min <= value && value <= Max;
}
// A property holding the text "5" fails here because it isn't a number, although the overload for
// plain text would read it.
bool NumberValidator::IsValid(const IESProperty& value) { return value.IsNumber() && Min <= value.Get() && value.Get() <= Max; }
// An empty value isn't exempt, unlike in most rules here: it is no number and fails. The error
// gets a text only for a number out of range.
bool NumberValidator::IsValid(const IESClass& cls, const IESProperty& value, std::string& error) {
  if (!MeetsCondition(cls, ConditionProp) || IsValid(value)) return true;
  if (value.IsNumber()) AppendItem(error, value.GetString());
  return false;
}

Str SymbolValidator::ToString() const { return Describe(Join(",", symbols_)); }
// Plain text is compared as a whole; lists in braces and pairs are understood only by Check.
bool SymbolValidator::IsValid(std::string_view text) { return symbols_.Contains(text); }
bool SymbolValidator::IsValid(const IESProperty& value) {
  std::string error;
  return Check(value, error);
}
bool SymbolValidator::IsValid(const IESClass&, const IESProperty& value, std::string& error) {
  return IESProperty::IsEmpty(value) || Check(value, error);
}
// A text that starts with "{" is read as a list, and anything else is a single entry. Each entry
// is tested, so the error names all the bad ones; an empty text has no entries and passes.
bool SymbolValidator::Check(const IESProperty& value, std::string& error) const {
  if (value.Type() != ValueType::String) {
    error += EnumName(value.Type());
    return false;
  }
  const Str text = value.GetString();
  Seq<Str> entries;
  if (text.view().starts_with('{')) {
    try {
      // Braces that can't be read refuse the whole text, since there are no entries to name.
      entries = Parser::ToStringArray(text);
    } catch (const Error&) {
      AppendItem(error, text);
      return false;
    }
  } else if (!text.empty()) {
    entries.Add(text);
  }
  bool good = true;
  for (const Str& entry : entries) {
    // Just the first half of a pair must be an allowed symbol; the second isn't looked at. An
    // entry without a first half is refused.
    const Str key = Parser::ToStringString(entry).first;
    if (!key.IsNull() && symbols_.Contains(key)) continue;
    AppendItem(error, entry);
    good = false;
  }
  return good;
}

const Seq<ValueCheck>& TypeValidator::GetSupportedTypes() {
  // Created once and never destroyed, because Find hands out pointers to the entries. A type added
  // here is at once known to the single and the tuple rule and to the factory's list of supported
  // types.
  static const auto& types = *new Seq<ValueCheck>{
      {"int", Reads<int32_t>},
      {"double", Reads<double>},
      {"string", [](std::string_view) { return true; }},
      {"bool", ReadsBy<Parser::ToBool>},
      {"version",
       [](std::string_view text) {
         Util::Version version;
         return Util::VersionHelper::TryParse(text, version);
       }},
      {"range_int", ReadsBy<Parser::ToIntRange>},
      {"range_double", ReadsBy<Parser::ToDoubleRange>},
      {"vec2", ReadsBy<Parser::ToVec2>},
      {"vec3", ReadsBy<Parser::ToVec3>},
      {"color_rgb", ReadsBy<Parser::ToColorRGB>},
      {"datetime", ReadsBy<Parser::ToDateTime>},
      {"timespan", ReadsBy<Parser::ToTimeSpan>},
      {"list_int", ReadsBy<Parser::ToIntArray>},
      {"list_double", ReadsBy<Parser::ToDoubleArray>},
      {"list_string", ReadsBy<Parser::ToStringArraySafe>},
      {"list_vec2", ReadsBy<Parser::ToVec2Array>},
      {"list_vec3", ReadsBy<Parser::ToVec3Array>},
      {"list_range_int", ReadsBy<Parser::ToIntRangeArray>},
      {"list_range_double", ReadsBy<Parser::ToDoubleRangeArray>},
      {"pair_string_string", ReadsBy<Parser::ToStringString>},
      {"pair_string_int", ReadsBy<Parser::ToStringInt>},
      {"pair_string_double", ReadsBy<Parser::ToStringDouble>},
      {"pair_string_bool", ReadsBy<Parser::ToStringBool>},
      {"dic_string_string", ReadsBy<Parser::ToStringDictionary>},
      {"dic_string_bool", ReadsBy<Parser::ToStringBoolDictionary>},
      {"dic_string_int", ReadsBy<Parser::ToStringIntDictionary>},
      {"dic_string_double", ReadsBy<Parser::ToStringDoubleDictionary>},
  };
  return types;
}
const ValueCheck* TypeValidator::Find(std::string_view typeName) {
  // The name must match exactly, including its case.
  for (const ValueCheck& check : GetSupportedTypes())
    if (check.Name == typeName) return &check;
  return nullptr;
}
const ValueCheck& TypeValidator::TypeValidatorTypeNameToSystemType(std::string_view typeName) {
  if (const ValueCheck* check = Find(typeName)) return *check;
  throw InvalidOperationError(
      Format("{0} is not a valid type name. List of valid type name : int, double, string, range_int, range_double, vec2, vec3", typeName));
}

TypeValidator::TypeValidator(const ValueCheck& check, const StringPair& conditionProp)
    : IESValidator(ValidatorType::Type), Check(check), ConditionProp(conditionProp) {}
Str TypeValidator::ToString() const { return Describe(Check.Name); }
bool TypeValidator::IsValid(std::string_view text) { return Check.Accepts(text); }
// A number is judged by its text, as a string is.
bool TypeValidator::IsValid(const IESProperty& value) { return IsValid(value.GetString().view()); }
// A failure adds nothing to the error.
bool TypeValidator::IsValid(const IESClass& cls, const IESProperty& value, std::string&) {
  return IESProperty::IsEmpty(value) || !MeetsCondition(cls, ConditionProp) || IsValid(value);
}

TupleTypeValidator::TupleTypeValidator(const Seq<Str>& typeNames, const Seq<const ValueCheck*>& checks, const StringPair& conditionProp)
    : IESValidator(ValidatorType::TupleType), TypeNames(typeNames), Checks(checks), ConditionProp(conditionProp) {}
Str TupleTypeValidator::ToString() const { return Describe(Join(",", TypeNames)); }
// With the types "int,string", the text "1:a;2:b" passes and "1:a;x:b" fails, as "x" is no int.
// Parts and types are paired only as far as both go: "1" passes on its first part alone, and a
// third part isn't checked.
bool TupleTypeValidator::IsValid(std::string_view text) {
  if (text.empty()) return false;
  for (const Str& element : Parser::ToStringArraySafe(text, ";")) {
    const auto parts = Split(element.view(), ':');
    for (size_t i = 0; i < parts.size() && i < Checks.size(); ++i)
      if (!Checks[i]->Accepts(parts[i])) return false;
  }
  return true;
}
bool TupleTypeValidator::IsValid(const IESProperty& value) { return IsValid(value.GetString().view()); }
bool TupleTypeValidator::IsValid(const IESClass& cls, const IESProperty& value, std::string&) {
  return IESProperty::IsEmpty(value) || !MeetsCondition(cls, ConditionProp) || IsValid(value);
}

// Made into a property so that its elements are counted in the same way as those of a table's
// value.
bool CountValidator::IsValid(std::string_view text) { return IsValid(IESProperty(text)); }
bool CountValidator::IsValid(const IESProperty& value) {
  // Signed, because a negative Min compared with an unsigned count would turn into a huge number
  // and refuse everything.
  const auto count = static_cast<int64_t>(CountElements(value));
  return Min <= count && count <= Max;
}
bool CountValidator::IsValid(const IESClass&, const IESProperty& value, std::string&) {
  // An empty value passes even if Min is 1; RequiredValidator is the rule that demands one.
  return IESProperty::IsEmpty(value) || IsValid(value);
}

bool CharacterLimitValidator::IsValid(std::string_view text) {
  float weight = 0;
  // An ASCII character weighs a half and any other UTF-16 unit 1. With a limit of 3, "ab한글" weighs
  // 0.5 + 0.5 + 1 + 1 = 3 and passes, while "abc한글" has 3.5 and fails. A character made of two
  // units weighs 2.
  for (char16_t unit : ToUtf16(text)) weight += unit < 0x80 ? 0.5f : 1;
  return weight <= static_cast<float>(CharacterLimit);
}
bool CharacterLimitValidator::IsValid(const IESProperty& value) { return IsValid(value.GetString().view()); }
bool CharacterLimitValidator::IsValid(const IESClass& cls, const IESProperty& value, std::string& error) {
  if (IsValid(value)) return true;
  const Str text = value.GetString();
  // The length shown is the number of UTF-16 units, not the weight: 5 for "abc한글".
  error += Format("{0}, {1} - {2}, {3}, charLimit:{4}\n", cls.ClassName(), Name, text, Utf16Length(text), CharacterLimit);
  return false;
}

// Holds the other column's text from the last failure, so it must be read before another row
// fails.
Str LengthMatchValidator::ToString() const {
  return Format("{0} {1} 컬럼과 \"길이\"가 일치하지 않습니다. It isn't as long as {0}, {1}.", TargetProp, error_);
}
// Only the numbers of elements are compared, not the elements. The error stays untouched because
// the details go into the description.
bool LengthMatchValidator::IsValid(const IESClass& cls, const IESProperty& value, std::string&) {
  const IESProperty other = cls.GetPropertyOrEmpty(TargetProp);
  if (CountElements(value) == CountElements(other)) return true;
  error_ = other.GetString();
  return false;
}

Str RefValueCountValidator::ToString() const { return Describe(Format("ref propertyName : {0}", ReferenceProperty)); }
bool RefValueCountValidator::IsValid(const IESClass& cls, const IESProperty& value, std::string& error) {
  // Comes before the look at the reference, so an empty value passes even if the reference has
  // elements. The reverse, a value without a reference, fails.
  if (IESProperty::IsEmpty(value)) return true;
  const IESProperty reference = cls.GetPropertyOrEmpty(ReferenceProperty);
  if (IESProperty::IsEmpty(reference)) {
    error += "not found reference property";
    return false;
  }
  const size_t wanted = CountElements(reference), count = CountElements(value);
  if (wanted != count) error += Format("count difference: {0} - {1}", wanted, count);
  return wanted == count;
}

RequiredValidator::RequiredValidator(const Str& target) : IESValidator(ValidatorType::Required), TargetCategory(target) {
  if (target.empty()) return;
  // A "!" anywhere turns the whole list round: "!Weapon,Armor" becomes "Weapon,Armor" with
  // isFalse_ set. An empty target leaves the checklist empty, and then the value is required in
  // every row.
  isFalse_ = Contains(target, "!");
  if (isFalse_) TargetCategory = Trim(Replace(target, "!", ""));
  checklist_ = Parser::ToStringArraySafe(TargetCategory);
}
bool RequiredValidator::IsValid(const IESProperty& value) { return !IESProperty::IsEmpty(value); }
bool RequiredValidator::IsValid(const IESClass& cls, const IESProperty& value, std::string& error) {
  // True means exempt. For "!Weapon", a Weapon row gives true == true and may be empty, while an
  // Armor row must have a value. For "Weapon", an Armor row gives false == false and is the exempt
  // one.
  if (!checklist_.empty() && checklist_.Contains(cls.Category()) == isFalse_) return true;
  if (IsValid(value)) return true;
  error += "비어 있을 수 없습니다. It can't be empty.";
  return false;
}

// As the schema declares them.

IESValidator::Attributes NumberValidator::Declaration() const {
  // The bounds are written in sorted order, whichever way they were declared.
  return {{"Min", R(Min)}, {"Max", R(Max)}, {"ConditionProperty", WriteCondition(ConditionProp)}};
}
IESValidator::Attributes SymbolValidator::Declaration() const { return {{"AllowedValues", Util::StringFormatter::ToStringList(symbols_)}}; }
IESValidator::Attributes TypeValidator::Declaration() const {
  return {{"ConditionProperty", WriteCondition(ConditionProp)}, {"ValueType", Check.Name}};
}
IESValidator::Attributes TupleTypeValidator::Declaration() const {
  return {{"ConditionProperty", WriteCondition(ConditionProp)}, {"ValueType", Util::StringFormatter::ToStringList(TypeNames)}};
}
// A count made with a fix of 3 is written as a Min and a Max of 3, which means the same.
IESValidator::Attributes CountValidator::Declaration() const { return {{"Min", std::to_string(Min)}, {"Max", std::to_string(Max)}}; }
IESValidator::Attributes CharacterLimitValidator::Declaration() const { return {{"Fix", std::to_string(CharacterLimit)}}; }
IESValidator::Attributes LengthMatchValidator::Declaration() const { return {{"TargetProperty", TargetProp}}; }
IESValidator::Attributes RefValueCountValidator::Declaration() const { return {{"ReferenceProperty", ReferenceProperty}}; }
IESValidator::Attributes RequiredValidator::Declaration() const {
  // The constructor took the "!" out, so it is put back in front. "Weapon,!Armor" thus comes back
  // as "!Weapon,Armor", which reads the same way.
  return {{"TargetCategory", isFalse_ ? Str(Format("!{0}", TargetCategory)) : TargetCategory}};
}

}  // namespace IES::Validators
