#include "data/IES/Xml/XmlParser.h"

#include "base/Errors.h"
#include "base/Numbers.h"
#include "data/IES/IESCallback.h"
#include "data/IES/IESTableManager.h"
#include "data/IES/Xml/Document.h"
#include "data/IES/Xml/Linq/Extender.h"

namespace IES::Xml {
namespace {

Ref<IESTable> Read(const pugi::xml_document& document, const Str& fileName) {
  const pugi::xml_node root = document.document_element();
  if (!root) throw FormatError("invalid ies xml file.");
  const Str id = Attribute(root, "id");
  Ref<IESTable> table = IESTableManager::GetTable(id);
  if (!table) table = Ref<IESTable>::New(id, fileName, Attribute(root, "order"));
  if (root.name() == std::string_view("idspace")) {
    for (const auto& [name, schema] : Linq::Extender::ToPropertySchemaDictionary(root.child("schema"))) table->AddSchema(name, schema);
  }
  int32_t count = 0;
  for (const pugi::xpath_node& found : document.select_nodes("//class")) {
    const pugi::xml_node element = found.node(), parent = element.parent();
    ++count;
    const auto row = Ref<IESClass>::New();
    if (parent.name() == std::string_view("category")) row->Category(Attribute(parent, "name"));
    row->ClassId(element.attribute("ClassId") ? ParseInt32(Attribute(element, "ClassId")) : count);
    if (const Str name = Attribute(element, "ClassName"); !name.empty()) row->ClassName(name);
    if (const Str group = Attribute(element, "class_group"); !group.empty()) row->Group(group);
    AddProperties(*row, element);
    table->AddClass(row);
  }
  table->ResolveClassExtend();
  return table;
}

// Only what keeps the document from being loaded is reported.
template <class Load>
Ref<IESTable> Parse(const Str& fileName, Load load) {
  pugi::xml_document document;
  const pugi::xml_parse_result result = load(document);
  if (result) return Read(document, fileName);
  IESCallback::Error("IES.Xml.XmlParser", result.description());
  return nullptr;
}

}  // namespace

Ref<IESTable> XmlParser::ParseFromFile(const Str& fileName) {
  return Parse(fileName, [&](pugi::xml_document& document) { return document.load_file(fileName.c_str()); });
}
Ref<IESTable> XmlParser::ParseFromString(std::string_view text) {
  return Parse("", [&](pugi::xml_document& document) { return document.load_buffer(text.data(), text.size()); });
}

}  // namespace IES::Xml
