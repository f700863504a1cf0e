// The reader of XML tables:
//
//   <idspace id="Item" order="{Name,Price}" partial="false">
//     <schema> <Property Name="Price" Type="Number" Min="0" Max="100" /> </schema>
//     <category name="Weapon">
//       <subcategory name="Sword">
//         <class ClassId="1" ClassName="ShortSword" class_group="Melee" Price="5" Extend="Blade" />
//
// Every other attribute of a class is a property; "_" means that the row has none. An
// error in a file ends the reading there: the rows before it stay.
#pragma once

#include "data/IES/Xml/IXmlParser.h"

namespace IES::Xml {

class XmlParser_2 final : public IXmlParser {
 public:
  Ref<IESTable> ParseFromFile(const Str& fileName) override;
  Ref<IESTable> ParseFromString(std::string_view text) override;
};

}  // namespace IES::Xml
