// The declarations of a table's schema.
#pragma once

#include <pugixml.hpp>

#include "data/IES/IESTable.h"

namespace IES::Xml {

// The columns that a Property element is about: Name="Level" or, where several have the same rule, Name="{Level,Grade}".
Seq<Str> DeclaredNames(pugi::xml_node property);
// Adds the validators that a Property element declares, one for each column. `reader` reports an element without any.
void Declare(IESTable& table, pugi::xml_node property, std::string_view reader);

}  // namespace IES::Xml
