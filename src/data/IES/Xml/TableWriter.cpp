// Writes tables as XML; the readers are in XmlParser_2.h and XmlParser.h.
#include <algorithm>
#include <filesystem>
#include <sstream>
#include <vector>

#include "base/Errors.h"
#include "base/Text.h"
#include "data/IES/Columns.h"
#include "data/IES/IESCallback.h"
#include "data/IES/IESTable.h"
#include "data/IES/PropertySchema.h"
#include "data/IES/Xml/Document.h"
#include "data/IES/Xml/Linq/Extender.h"
#include "data/IES/Xml/Places.h"
#include "foundation/Util/StringParserNew.h"

namespace IES {
namespace {

constexpr unsigned kOnOwnLines = pugi::format_indent | pugi::format_indent_attributes;

void SetAttribute(pugi::xml_node element, const char* name, const Str& value) {
  pugi::xml_attribute attribute = element.attribute(name);
  if (!attribute) attribute = element.append_attribute(name);
  attribute.set_value(value.c_str());
}

pugi::xml_node AddRoot(pugi::xml_document& document, const IESTable& table) {
  pugi::xml_node declaration = document.append_child(pugi::node_declaration);
  SetAttribute(declaration, "version", "1.0");
  SetAttribute(declaration, "encoding", "utf-8");
  SetAttribute(declaration, "standalone", "yes");
  const pugi::xml_node root = document.append_child("idspace");
  SetAttribute(root, "id", table.Id);
  return root;
}

std::vector<const IESClass*> ById(const IESTable& table) {
  std::vector<const IESClass*> rows;
  for (Ptr<IESClass> row : table.Rows()) rows.push_back(row.get());
  std::sort(rows.begin(), rows.end(), [](const IESClass* a, const IESClass* b) { return a->ClassId() < b->ClassId(); });
  return rows;
}

// The element for rows of that category or subcategory; the parent itself without one.
pugi::xml_node Within(pugi::xml_node parent, const char* tag, const Str& name) {
  if (name.empty()) return parent;
  pugi::xml_node element = parent.find_child_by_attribute(tag, "name", name.c_str());
  if (!element) SetAttribute(element = parent.append_child(tag), "name", name);
  return element;
}
pugi::xml_node AddRow(pugi::xml_node root, const IESClass& row) {
  return Within(Within(root, "category", row.Category()), "subcategory", row.SubCategory()).append_child("class");
}

std::string Text(const pugi::xml_document& document, unsigned format) {
  std::ostringstream text;
  document.save(text, "\t", format, pugi::encoding_utf8);
  return std::move(text).str();
}

bool CanSave(const IESTable& table) {
  if (!table.Id.empty() && !table.FileName.empty()) return true;
  IESCallback::Error(table.ToString(), table.Id.empty() ? "Idspace is null" : "FileName is null");
  return false;
}

bool Write(const IESTable& table, const Str& fileName, const Func<std::string()>& text) {
  try {
    Xml::WriteFile(fileName, text());
    return true;
  } catch (const std::exception& failure) {
    IESCallback::Error(table.ToString(), "There was an exception while saving the document. Exception : {0}, Message : {1}", failure.what(),
                       failure.what());
    return false;
  }
}

void WriteRow(pugi::xml_node element, const IESClass& row, bool withId, const Seq<Str>& first, bool sorting) {
  if (withId) SetAttribute(element, "ClassId", std::to_string(row.ClassId()));
  if (!row.ClassName().empty()) SetAttribute(element, "ClassName", row.ClassName());
  if (!row.Group().empty()) SetAttribute(element, "class_group", row.Group());
  row.SaveProperty(element, first, sorting);
}

// `nameless` says whether rows without a name have their id in any case.
pugi::xml_document MakeDocument(const IESTable& table, bool withIds, bool nameless, const Seq<Str>& priority, bool sorting) {
  pugi::xml_document document;
  const pugi::xml_node root = AddRoot(document, table);
  if (!table.order.empty()) SetAttribute(root, "order", table.order);
  if (const Str schema = Columns::SharedWith(table); !schema.empty()) SetAttribute(root, "schema", schema);
  const Seq<Str> first = priority.IsNull() && !table.order.empty() ? Util::StringParserNew::ToStringArray(table.order) : priority;

  if (table.PropertyCount() > 0 || table.IsPermitDuplicate) {
    Xml::Linq::Extender::ToXElement(root, table.PropertySchemata(), "schema");
    if (table.IsPermitDuplicate) SetAttribute(root.child("schema").append_child("Property"), "Type", "PermitDuplicated");
  }
  for (const IESClass* row : ById(table))
    WriteRow(AddRow(root, *row), *row, withIds || (nameless && row->ClassName().empty()), first, sorting);
  return document;
}

}  // namespace

void IESClass::SaveProperty(pugi::xml_node element, const Seq<Str>& propertyPriority, bool sorting) const {
  const auto write = [&](Sym name, const IESProperty& value) {
    SetAttribute(element, name.Text().c_str(), value.IsNumber() ? Str(Format("{0:0.0#####}", value.Get())) : value.GetString());
  };
  for (const Str& name : propertyPriority)
    if (ContainsKey(name)) write(Sym(name), GetPropertyOrEmpty(name));
  const auto writeRest = [&](Sym name, const IESProperty& value) {
    if (!propertyPriority.Contains(name.Text())) write(name, value);
  };
  if (sorting) {
    SortedForeach(writeRest);
  } else {
    Foreach(writeRest);
  }
}

bool IESTable::Save(bool saveClassId, const Seq<Str>& propertyPriority, bool saveClassIdIfNotClassName, bool indent, bool sorting) const {
  if (!CanSave(*this)) return false;
  const auto document = MakeDocument(*this, saveClassId, saveClassIdIfNotClassName, propertyPriority, sorting);
  return Write(*this, FileName, [&] { return Text(document, indent ? kOnOwnLines : pugi::format_indent); });
}

bool IESTable::Save(const SaveSettings& settings) const {
  if (!CanSave(*this)) return false;
  const auto document = MakeDocument(*this, settings.SaveClassId, false, nullptr, settings.PropertySorting);
  return Write(*this, FileName, [&] {
    const std::string text = Text(document, settings.NewLineOnAttributes ? kOnOwnLines : pugi::format_indent);
    return settings.RemoveWhiteSpaceInSelfClosingTags ? Replace(text, "\" />", "\"/>") : text;
  });
}

bool Xml::SaveRow(const IESClass& row, const IESTable::SaveSettings& settings) {
  const IESCallback::Place place = PlaceOf(row);
  if (!place.Line) return row.Table()->Save(settings);
  return Write(*row.Table(), place.File, [&] {
    const Document file(ReadFile(place.File));
    const char* key = row.ClassName().empty() ? "ClassId" : "ClassName";
    const Str name = row.ClassName().empty() ? Str(std::to_string(row.ClassId())) : row.ClassName();
    pugi::xml_node old;
    file.Walk(
        [&](pugi::xml_node each) {
          if (!old && each.name() == std::string_view("class") && Attribute(each, key) == name) old = each;
        },
        [](pugi::xml_node) {});
    if (!old) throw InvalidOperationError(Format("{0} has no row {1} any more.", place.File, name));
    pugi::xml_document document;
    WriteRow(document.append_child("class"), row, settings.SaveClassId, nullptr, settings.PropertySorting);
    const std::string tag = Text(document, pugi::format_raw | pugi::format_no_declaration);
    return file.With(old, std::string_view(tag).substr(0, tag.rfind('"') + 1));
  });
}

bool IESTable::SaveTextTable(const Str& savePath, const Str& filePostfix) const {
  if (!CanSave(*this)) return false;
  std::vector<Sym> translated;
  for (const auto& [name, schema] : schemata_) {
    const auto& validators = schema->Validators();
    if (std::any_of(validators.begin(), validators.end(), [](const auto& each) { return each->Type == ValidatorType::Translate; })) {
      translated.push_back(name);
    }
  }
  if (translated.empty()) return true;

  pugi::xml_document document;
  const pugi::xml_node root = AddRoot(document, *this);
  for (const IESClass* row : ById(*this)) {
    if (std::none_of(translated.begin(), translated.end(), [&](Sym name) { return row->ContainsKey(name); })) continue;
    const pugi::xml_node element = AddRow(root, *row);
    if (row->ClassName().empty()) {
      SetAttribute(element, "ClassId", std::to_string(row->ClassId()));
    } else {
      SetAttribute(element, "ClassName", row->ClassName());
    }
    for (Sym name : translated)
      if (row->TypeOf(name) == ValueType::String) SetAttribute(element, name.Text().c_str(), row->GetString(name));
  }
  const std::filesystem::path file(FileName.view());
  const auto path = std::filesystem::path(savePath.view()) / (file.stem().string() + filePostfix.c_str() + file.extension().string());
  return Write(*this, path.string(), [&] { return Text(document, kOnOwnLines); });
}

}  // namespace IES
