// A second reader of XML tables, for whole documents in a narrower form: no
// subcategories, no partial tables, six kinds of declarations. Rows of a table that is
// registered already are added to that one. An error in a row is thrown.
#pragma once

#include "data/IES/Xml/IXmlParser.h"

namespace IES::Xml {

class XmlParser final : public IXmlParser {
 public:
  Ref<IESTable> ParseFromFile(const Str& fileName) override;
  Ref<IESTable> ParseFromString(std::string_view text) override;
};

}  // namespace IES::Xml
