// Records as XML, from their FIELDS: a root element named after the record, in it
// an element for each member and, for a list's items, elements named after their
// type. Absent members are left out. A record with XML_NAMES has its plain members
// as attributes, and lists' items stand directly in its element.
#pragma once

#include "base/Reflect.h"

namespace base::Xml {

std::string Encode(const Type& type, const void* record);
template <class T>
std::string Encode(const T& record) {
  return Encode(TypeOf<T>, &record);
}

// Unknown elements are skipped, missing ones leave their member as it is.
// FormatError for malformed XML, another root and unreadable values.
void Decode(std::string_view xml, const Type& type, void* record);
template <class T>
void Decode(std::string_view xml, T& record) {
  Decode(xml, TypeOf<T>, &record);
}

}  // namespace base::Xml
