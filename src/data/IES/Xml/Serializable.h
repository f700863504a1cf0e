// Values as parts of larger XML documents: an object's own values are one element
// <p key="name">text</p> each.
#pragma once

#include <pugixml.hpp>

#include "data/IES/IESObject.h"

namespace IES::Xml {

// Each writes into the element that is its place, and reads from it.
struct SerializableIESProperty {
  IESProperty Value;
  void WriteXml(pugi::xml_node element) const;
  void ReadXml(pugi::xml_node element);
};

struct SerializableKeyPropertyPair {
  Str Key;
  IESProperty Value;
  void WriteXml(pugi::xml_node element) const;
  void ReadXml(pugi::xml_node element);
};

struct SerializableIESObject {
  Ref<IESObject> Object;
  void WriteXml(pugi::xml_node element) const;
  // Into a new object if there is none.
  void ReadXml(pugi::xml_node element);
};

}  // namespace IES::Xml
