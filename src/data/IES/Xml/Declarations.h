// The declarations of a table's schema.
#pragma once

#include <pugixml.hpp>

#include "data/IES/IESTable.h"

namespace IES::Xml {

// Adds the validator that a Property element declares. One that makes none is reported, with `reader` as the reporter.
void Declare(IESTable& table, pugi::xml_node property, std::string_view reader);

}  // namespace IES::Xml
