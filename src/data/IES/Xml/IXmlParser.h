// How the registry reads tables from XML.
#pragma once

#include "data/IES/IESTable.h"

namespace IES::Xml {

class IXmlParser {
 public:
  virtual ~IXmlParser() = default;

  // Reads the files that match the pattern ("*.xml") one by one and hands over each
  // table, until `each` gives false. No folder, no tables.
  virtual void ParseFromDirectory(const Str& folder, std::string_view pattern, bool recursive,
                                  const Func<bool(const Ref<IESTable>&)>& each) = 0;
  // Null, and reported, if there is no table.
  virtual Ref<IESTable> ParseFromFile(const Str& fileName) = 0;
  virtual Ref<IESTable> ParseFromString(std::string_view text) = 0;
  // Only the idspace: empty if there is none, absent if it has no id.
  virtual Str ParseOnlyTableIdFromFile(const Str& fileName) = 0;
  virtual Str ParseOnlyTableIdFromString(std::string_view text) = 0;
};

}  // namespace IES::Xml
