// An XML document with its source, so that it can be walked as a stream of starts and
// ends, up to an error in the text.
#pragma once

#include <pugixml.hpp>

#include "base/Func.h"
#include "base/Str.h"
#include "data/IES/Fwd.h"

namespace IES::Xml {

// Throws if the file can't be read.
std::string ReadFile(const Str& fileName);
// The file is as it was until all is written.
void WriteFile(const Str& fileName, std::string_view text);

class Document {
 public:
  // In UTF-8, or in UTF-16 with its mark.
  explicit Document(std::string_view text);

  // Calls `start` for each element and `end` where it is closed; a self-closing one has
  // no end. Throws FormatError where the text is malformed.
  void Walk(const Func<void(pugi::xml_node)>& start, const Func<void(pugi::xml_node)>& end) const;
  // Where the element begins. Quick for those that are asked for one after the other.
  int32_t Line(pugi::xml_node element);
  // The source with another start tag for that element; the text goes up to the tag's last attribute.
  std::string With(pugi::xml_node element, std::string_view tag) const;

 private:
  // Where the start tag ends; beyond the text if it doesn't.
  size_t TagEnd(pugi::xml_node element) const;

  std::string source_;
  ptrdiff_t counted_ = 0;  // up to there
  int32_t line_ = 1;
  pugi::xml_document document_;
  size_t errorAt_;  // the end of the text if it is sound
  Str error_;
};

// Absent if there is no such attribute.
Str Attribute(pugi::xml_node element, const char* name);
// All attributes of a class element but its id, name and group; "_" stands for none.
void AddProperties(IESClass& row, pugi::xml_node element);

}  // namespace IES::Xml
