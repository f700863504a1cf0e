/*
 * Turns the Property elements of a schema into validators on a table's columns. An element becomes
 * one Declaration per column name; its lower-cased type picks a maker from a map, and the maker
 * reads the attributes it needs and calls the factory. A maker answers null when it can't work
 * with the attributes, which Declare reports. The order of elements matters, because an optional
 * mark needs a schema that is already there.
 */
#include "data/IES/Xml/Declarations.h"

#include "base/Errors.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "data/IES/IESCallback.h"
#include "data/IES/PropertySchema.h"
#include "data/IES/ValidatorFactory.h"
#include "data/IES/Xml/Document.h"
#include "foundation/Util/StringParserNew.h"

namespace IES::Xml {
namespace {

using namespace ValidatorFactory;
namespace Parser = Util::StringParserNew;

struct Declaration {
  pugi::xml_node element;
  Str Name;

  // Absent, or 0, if there is no such attribute or it can't be read.
  Str Text(const char* name) const { return Attribute(element, name); }
  int32_t Int(const char* name) const { return Number<int32_t>(name); }
  double Real(const char* name) const { return Number<double>(name); }

 private:
  template <class T>
  T Number(const char* name) const {
    // Whether the text could be read is dropped here, so callers can't tell a missing attribute
    // from a written 0. A maker that needs the difference calls TryParse itself, as
    // MakeCharacterLimit does.
    T value;
    TryParse(element.attribute(name).value(), value);
    return value;
  }
};

using Make = Ref<IESValidator> (*)(const Declaration&);

Ref<IESValidator> MakeReference(const Declaration& d) {
  if (d.Text("ForeignProperty").IsNull()) return nullptr;
  return CreateReferenceValidator(d.Text("ForeignProperty"), d.Text("Category"), d.Text("ConditionProperty"), d.Text("Seperators"),
                                  d.Text("ExcludeCategory"));
}
Ref<IESValidator> MakeReferenceRange(const Declaration& d) {
  const Str foreign = d.Text("ForeignProperty");
  const auto parts = Split(foreign.view(), '.');
  // Exactly one dot is needed: "Item.Level" gives Item and Level, while "Item" has one part and
  // "A.B.C" three, and both end as null.
  if (parts.size() != 2) return nullptr;
  return CreateReferenceRangeValidator(d.Name, parts[0], parts[1], d.Text("Category"), d.Text("ConditionProperty"));
}
Ref<IESValidator> MakeSymbol(const Declaration& d) {
  const Str values = d.Text("AllowedValues");
  return values.IsNull() ? nullptr : CreateSymbolValidator(Parser::ToStringArray(values));
}
Ref<IESValidator> MakeExclusive(const Declaration& d) {
  const Str columns = d.Text("Columns");
  return columns.IsNull() ? nullptr : CreateExclusiveValidator(Parser::ToStringArraySafe(columns));
}
Ref<IESValidator> MakeUniqueProperties(const Declaration& d) {
  const Str table = d.Text("ForeignTable");
  return table.empty() ? nullptr : CreateUniquePropertiesValidator(table, Parser::ToStringArraySafe(d.Text("AllowDuplicate")));
}
Ref<IESValidator> MakeCharacterLimit(const Declaration& d) {
  int32_t limit;
  // Parsed here and not with Int, so that a text that isn't a number gives null, and with it the
  // "is not int" report, instead of a limit of 0.
  return TryParse(d.Text("Fix"), limit) ? CreateCharacterLimitValidator(d.Name, limit) : nullptr;
}

// By the lower-cased type.
const OrderedMap<Str, Make>& Makers() {
  // Made at the first call and not destroyed, so it stays usable while other statics are torn
  // down. Keys must be in lower case, because Declare looks up the lower-cased type.
  static const auto& makers = *new OrderedMap<Str, Make>{
      {"required", [](const Declaration& d) { return CreateRequiredValidator(d.Text("TargetCategory")); }},
      {"reference", MakeReference},
      {"referenceargs", MakeReference},
      {"referenceseperators", MakeReference},
      {"referencerange", MakeReferenceRange},
      {"symbol", MakeSymbol},
      {"number", [](const Declaration& d) { return CreateNumberValidator(d.Real("Min"), d.Real("Max"), d.Text("ConditionProperty")); }},
      {"count", [](const Declaration& d) { return CreateCountValidator(d.Int("Min"), d.Int("Max"), d.Int("Fix")); }},
      {"type",
       [](const Declaration& d) {
         return d.Text("ValueType").IsNull() ? nullptr : CreateTypeValidator(d.Text("ValueType"), d.Text("ConditionProperty"));
       }},
      {"tupletype", [](const Declaration& d) { return CreateTupleTypeValidator(d.Text("ValueType"), d.Text("ConditionProperty")); }},
      {"lengthmatch", [](const Declaration& d) { return CreateLengthMatchValidator(d.Text("TargetProperty")); }},
      {"refvaluecount", [](const Declaration& d) { return CreateRefValueCountValidator(d.Text("ReferenceProperty")); }},
      {"translate", [](const Declaration& d) { return CreateTextTranslateValidator(d.Text("Teller")); }},
      {"totalratio",
       [](const Declaration& d) { return d.Real("Accumulated") > 0 ? CreateTotalRatioValidator(d.Name, d.Real("Accumulated")) : nullptr; }},
      {"exclusive", MakeExclusive},
      {"strictclassref",
       [](const Declaration& d) {
         return CreateStrictClsRefValidator(d.Text("TargetTable"), d.Text("ConditionProperty"), d.Text("TargetConditionProperty"));
       }},
      {"uniquevalue", [](const Declaration& d) { return CreateUniqueValueValidator(d.Text("TargetCategory"), d.Name); }},
      {"uniquevalues", [](const Declaration& d) { return CreateUniqueValuesValidator(d.Text("TargetCategory")); }},
      {"uniqueproperties", MakeUniqueProperties},
      {"characterlimit", MakeCharacterLimit},
  };
  return makers;
}

void Declare(IESTable& table, const Declaration& declaration, std::string_view reader) {
  const std::string type = ToLower(declaration.Text("Type"));
  // Optional only sets a flag on the column's schema, so it has to follow the element that creates
  // one. Without a schema the type goes on to the lookup, isn't found there and is reported.
  if (const auto declared = table.GetSchema(declaration.Name); type == "optional" && declared) {
    declared->IsOptional = true;
    return;
  }
  if (type == "permitduplicated") {
    table.IsPermitDuplicate = true;
  } else if (const Make* make = Makers().Find(type)) {
    // A column without a name is refused before its maker runs, since some makers pass the name on
    // to the factory. What a factory throws isn't caught here and reaches the caller.
    const Ref<IESValidator> validator = declaration.Name.IsNull() ? nullptr : (*make)(declaration);
    if (validator) return table.AddSchema(declaration.Name, validator);
    IESCallback::Error(reader, "ParseSchema {0} validator parsing error{1}{2}, {3}", type,
                       type == "characterlimit" ? ", is not int, " : " : ", table.Id, declaration.Name);
  } else {
    IESCallback::Error(reader, "invalid schema type : {0}", type);
  }
  IESCallback::Error(reader, "ParseSchema error - id:{0}, name:{1}, type:{2}", table.Id, declaration.Name, type);
}

}  // namespace

// The comma decides: "Level" is taken as it stands, "{Level,Grade}" goes through the parser. An
// element without a Name gives one absent name and not an empty list, so that Declare still runs
// once and can report it.
Seq<Str> DeclaredNames(pugi::xml_node property) {
  const Str name = Attribute(property, "Name");
  return Contains(name, ",") ? Parser::ToStringArraySafe(name) : Seq<Str>{name};
}

void Declare(IESTable& table, pugi::xml_node property, std::string_view reader) {
  for (const Str& name : DeclaredNames(property)) Declare(table, {property, name}, reader);
}

}  // namespace IES::Xml
