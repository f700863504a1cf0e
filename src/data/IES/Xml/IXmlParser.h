// How tables are read from XML.
#pragma once

#include "data/IES/IESTable.h"

namespace IES::Xml {

class IXmlParser {
 public:
  virtual ~IXmlParser() = default;

  // Null, and reported, if there is no table.
  virtual Ref<IESTable> ParseFromFile(const Str& fileName) = 0;
  virtual Ref<IESTable> ParseFromString(std::string_view text) = 0;

  // Reads the files that match the pattern ("*.xml") one by one and hands over each
  // table, until `each` gives false. No folder, no tables.
  void ParseFromDirectory(const Str& folder, std::string_view pattern, bool recursive, const Func<bool(const Ref<IESTable>&)>& each);
  // Only the idspace: empty if there is none, absent if it has no id.
  Str ParseOnlyTableIdFromFile(const Str& fileName);
  Str ParseOnlyTableIdFromString(std::string_view text);
};

}  // namespace IES::Xml
