/*
 * Converts between Property elements and property schemata, apart from any table. For reading,
 * ToPropertyValidator picks a converter by type, and ToPropertySchemaDictionary collects the
 * results by column before it builds the schemata. For writing, the ToXElement overloads turn each
 * validator's Declaration back into attributes. The converters run inside Guard, so a failure is
 * reported and gives a null or empty result. Defaults differ in places from those in
 * Declarations.cpp.
 */
#include "data/IES/Xml/Linq/Extender.h"

#include <cfloat>

#include "base/Errors.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "data/IES/IESCallback.h"
#include "data/IES/ValidatorFactory.h"
#include "data/IES/Xml/Declarations.h"
#include "data/IES/Xml/Document.h"
#include "foundation/Util/StringParserNew.h"

namespace IES::Xml::Linq {
namespace {

namespace Parser = Util::StringParserNew;

// An invalid declaration must not stop the others.
template <class Make>
auto Guard(const char* method, Make make) -> decltype(make()) {
  // Callers pass __func__ from outside the lambda, where it names the converter; within the lambda
  // it would name the call operator. The result type must allow {}, which is a null validator or
  // an empty dictionary here.
  try {
    return make();
  } catch (const std::exception& failure) {
    IESCallback::Error("Linq", "there was an exception on {0} : {1}", method, failure.what());
    return {};
  }
}

}  // namespace

Ref<IESValidator> Extender::ToSymbolValidator(pugi::xml_node element) {
  return Guard(__func__, [&] {
    Seq<Str> symbols{empty};
    // Blank entries are left out. Without AllowedValues a validator is still made, where
    // MakeSymbol gives null.
    if (const Str values = Attribute(element, "AllowedValues"); !values.IsNull()) {
      for (const Str& symbol : Parser::ToStringArray(values))
        if (!IsNullOrWhiteSpace(symbol)) symbols.Add(symbol);
    }
    return ValidatorFactory::CreateSymbolValidator(symbols);
  });
}
Ref<IESValidator> Extender::ToReferenceValidator(pugi::xml_node element) {
  return Guard(__func__, [&]() -> Ref<IESValidator> {
    if (!element.attribute("ForeignProperty")) return nullptr;
    // Only the foreign property and the category come from the element; the condition, the
    // separators and the excluded category are fixed here, while MakeReference reads them as well.
    return ValidatorFactory::CreateReferenceValidator(Attribute(element, "ForeignProperty"), Attribute(element, "Category"), {}, ",;", "");
  });
}
Ref<IESValidator> Extender::ToTypeValidator(pugi::xml_node element) {
  return Guard(__func__, [&]() -> Ref<IESValidator> {
    if (!element.attribute("ValueType")) return nullptr;
    return ValidatorFactory::CreateTypeValidator(Attribute(element, "ValueType"));
  });
}
Ref<IESValidator> Extender::ToTupleTypeValidator(pugi::xml_node element) {
  return Guard(__func__, [&]() -> Ref<IESValidator> {
    if (!element.attribute("ValueType")) return nullptr;
    return ValidatorFactory::CreateTupleTypeValidator(Attribute(element, "ValueType"));
  });
}
Ref<IESValidator> Extender::ToNumberValidator(pugi::xml_node element) {
  return Guard(__func__, [&] {
    // A missing end leaves the range open: Min="5" alone gives 5 to DBL_MAX. Declarations.cpp
    // would read the missing Max as 0.
    const auto end = [&](const char* name, double missing) {
      const auto attribute = element.attribute(name);
      return attribute ? ParseDouble(attribute.value()) : missing;
    };
    return ValidatorFactory::CreateNumberValidator(end("Min", -DBL_MAX), end("Max", DBL_MAX));
  });
}
Ref<IESValidator> Extender::ToCountValidator(pugi::xml_node element) {
  return Guard(__func__, [&] {
    const auto end = [&](const char* name, int32_t missing) {
      const auto attribute = element.attribute(name);
      return attribute ? ParseInt32(attribute.value()) : missing;
    };
    // Fix isn't read and goes in as 0. A missing Min is 0 and a missing Max the largest int32_t,
    // so Min="2" alone means two or more.
    return ValidatorFactory::CreateCountValidator(end("Min", 0), end("Max", INT32_MAX), 0);
  });
}
Ref<IESValidator> Extender::ToExclusiveValidator(pugi::xml_node element) {
  return Guard(__func__, [&]() -> Ref<IESValidator> {
    if (!element.attribute("Columns")) return nullptr;
    return ValidatorFactory::CreateExclusiveValidator(Parser::ToStringArraySafe(Attribute(element, "Columns")));
  });
}
Ref<IESValidator> Extender::ToStrictClassRefValidator(pugi::xml_node element) {
  return Guard(__func__, [&]() -> Ref<IESValidator> {
    const Str table = Attribute(element, "TargetTable"), condition = Attribute(element, "ConditionProperty"),
              target = Attribute(element, "TargetConditionProperty");
    // All three are required, and one that is there but empty passes, since only absence is
    // tested.
    if (table.IsNull() || condition.IsNull() || target.IsNull()) return nullptr;
    return ValidatorFactory::CreateStrictClsRefValidator(table, condition, target);
  });
}

// Null has two meanings for the caller: the type isn't one of these six, or its converter refused
// the element or failed. The type is compared in lower case, so "Symbol" and "symbol" are the
// same.
Ref<IESValidator> Extender::ToPropertyValidator(pugi::xml_node element) {
  const std::string type = ToLower(Attribute(element, "Type"));
  if (type == "symbol") return ToSymbolValidator(element);
  if (type == "reference") return ToReferenceValidator(element);
  if (type == "type") return ToTypeValidator(element);
  if (type == "tupletype") return ToTupleTypeValidator(element);
  if (type == "number") return ToNumberValidator(element);
  if (type == "count") return ToCountValidator(element);
  return nullptr;
}

OrderedMap<Sym, Ref<PropertySchema>> Extender::ToPropertySchemaDictionary(pugi::xml_node element) {
  return Guard(__func__, [&] {
    // Validators are gathered first because a column can be declared by several elements, and its
    // schema is built from the complete list.
    OrderedMap<Sym, Seq<Ref<IESValidator>>> validators;
    for (const pugi::xml_node property : element.children("Property")) {
      if (!property.attribute("Name")) continue;
      for (const Str& name : DeclaredNames(property)) {
        // The lookup creates the entry before the validator is known, so a column whose element
        // gives no validator still gets a schema, with an empty list.
        Seq<Ref<IESValidator>>& ofName = validators[Sym(name)];
        if (const Ref<IESValidator> validator = ToPropertyValidator(property)) ofName.Add(validator);
      }
    }
    OrderedMap<Sym, Ref<PropertySchema>> schemata;
    for (const auto& [name, ofName] : validators) schemata.Add(name, Ref<PropertySchema>::New(ofName));
    return schemata;
  });
}

void Extender::ToXElement(pugi::xml_node parent, const OrderedMap<Sym, Ref<PropertySchema>>& schemata, const char* tagName) {
  pugi::xml_node element = parent.append_child(tagName);
  for (const auto& [name, schema] : schemata) {
    // The validators go out before the Optional element, because Declare sets the flag only on a
    // schema that exists by then. A column with two validators that is optional gives three
    // Property elements.
    for (const auto& validator : schema->Validators()) ToXElement(element, *validator, "Property", name);
    if (!schema->IsOptional) continue;
    pugi::xml_node optional = element.append_child("Property");
    optional.append_attribute("Name").set_value(name.view().data());
    optional.append_attribute("Type").set_value("Optional");
  }
}

void Extender::ToXElement(pugi::xml_node parent, const IESValidator& validator, const char* tagName, std::string_view targetName) {
  pugi::xml_node element = parent.append_child(tagName);
  // A string_view need not end in a zero, which pugixml expects here, so the name is copied into a
  // Str first.
  element.append_attribute("Name").set_value(Str(targetName).c_str());
  // DeclaredType and not the validator's type value is written, as the two can differ: a
  // CharacterLimitValidator is of type Reference but declares itself as "CharacterLimit".
  element.append_attribute("Type").set_value(validator.DeclaredType().c_str());
  for (const auto& [name, value] : validator.Declaration())
    if (!value.empty()) element.append_attribute(name).set_value(value.c_str());
}

}  // namespace IES::Xml::Linq
