// Validators from and to the Property elements that declare them.
#pragma once

#include <pugixml.hpp>

#include "data/IES/IESTable.h"
#include "data/IES/PropertySchema.h"

namespace IES::Xml::Linq::Extender {

// Null if the element lacks what the kind needs, or holds what can't be read, which is reported.
Ref<IESValidator> ToSymbolValidator(pugi::xml_node element);
Ref<IESValidator> ToReferenceValidator(pugi::xml_node element);
Ref<IESValidator> ToTypeValidator(pugi::xml_node element);
Ref<IESValidator> ToTupleTypeValidator(pugi::xml_node element);
Ref<IESValidator> ToNumberValidator(pugi::xml_node element);
Ref<IESValidator> ToCountValidator(pugi::xml_node element);
Ref<IESValidator> ToExclusiveValidator(pugi::xml_node element);
Ref<IESValidator> ToStrictClassRefValidator(pugi::xml_node element);
// By its Type, for the first six kinds.
Ref<IESValidator> ToPropertyValidator(pugi::xml_node element);
// Of the Property elements below, by their names.
OrderedMap<Sym, Ref<PropertySchema>> ToPropertySchemaDictionary(pugi::xml_node element);

// These add an element to `parent`.
void ToXElement(pugi::xml_node parent, const OrderedMap<Sym, Ref<PropertySchema>>& schemata, const char* tagName);
void ToXElement(pugi::xml_node parent, const IESValidator& validator, const char* tagName, std::string_view targetName);

}  // namespace IES::Xml::Linq::Extender
