/*
 * Encode and Decode walk a record's reflected fields and map them to a pugixml tree. Write and
 * Read are matching recursive functions that unwrap nullables, expand lists and descend into
 * records until a plain value is left, which becomes text or an attribute. Both find each member
 * by adding its field offset to the record's address, so the type passed in must describe the
 * object behind the pointer. The element and attribute names chosen in Write must stay the ones
 * that Read looks up.
 */
#include "base/Xml.h"

#include <pugixml.hpp>

#include "base/Errors.h"

namespace base::Xml {
namespace {

// Counts steps of Read rather than XML elements: records, lists and nullables each use one. The
// root is read at 100 and Read throws at 0, so a value 99 steps below the root is still read.
constexpr int kMaxDepth = 100;

// The element names of a list's items, by Kind.
constexpr const char* kItemNames[] = {"boolean",     "byte",         "short", "int",    "long",   "unsignedByte", "unsignedShort",
                                      "unsignedInt", "unsignedLong", "float", "double", "string", "string",       "dateTime"};

// Kinds up to DateTime index the table above, so its entries must follow the order of Kind. Later
// kinds use the type's own name, and a nullable item is named like what it wraps.
std::string ItemName(const Type& type) {
  if (type.Kind == Kind::Nullable) return ItemName(*type.Item);
  return type.Kind <= Kind::DateTime ? kItemNames[static_cast<int>(type.Kind)] : std::string(type.Name);
}

std::string TextOf(const Type& type, const void* value) {
  if (type.Kind == Kind::Bool) return *static_cast<const bool*>(value) ? "true" : "false";
  std::string text;
  AppendText(text, type, value);
  return text;
}

bool IsNull(const Type& type, const void* value) {
  return type.IsContainer() ? type.Get(value).IsNull : type.Kind == Kind::Str && static_cast<const Str*>(value)->IsNull();
}

void Write(pugi::xml_node node, const Type& type, const void* value);

// Items lie side by side in memory, ItemSize bytes apart: with a size of 8, item 3 starts 24 bytes
// after the first.
void WriteItems(pugi::xml_node node, const std::string& name, const Type& list, const void* value) {
  const Type::Contents items = list.Get(value);
  for (size_t i = 0; i < items.Size; ++i)
    Write(node.append_child(name.c_str()), *list.Item, static_cast<const char*>(items.First) + i * list.ItemSize);
}

void Write(pugi::xml_node node, const Type& type, const void* value) {
  if (type.Kind == Kind::Nullable) return Write(node, *type.Item, type.Get(value).First);
  if (type.Kind == Kind::List) return WriteItems(node, ItemName(*type.Item), type, value);
  if (type.Kind != Kind::Record) {
    node.text().set(TextOf(type, value).c_str());
    return;
  }
  const RecordInfo& record = type.Record();
  for (const Field& field : record.Fields) {
    const void* member = static_cast<const char*>(value) + field.Offset;
    // A null member leaves no trace in the output. This check also keeps Write from following the
    // contents of an absent nullable member.
    if (IsNull(*field.Of, member)) continue;
    const std::string name(record.XmlName(field));
    // For a list named Ids with the ints 1 and 2, a record without XmlNames gives
    // <Ids><int>1</int><int>2</int></Ids>. One with XmlNames gives <Ids>1</Ids><Ids>2</Ids>, as
    // WriteItems then works on the record's own element.
    if (record.XmlNames.empty() || field.Kind == Kind::Record) {
      Write(node.append_child(name.c_str()), *field.Of, member);
    } else if (field.Kind == Kind::List) {
      WriteItems(node, name, *field.Of, member);
    } else {
      node.append_attribute(name.c_str()) = TextOf(*field.Of, member).c_str();
    }
  }
}

void Read(pugi::xml_node node, const Type& type, void* value, int depth);

void AddItem(pugi::xml_node node, const Type& list, void* value, int depth) {
  const size_t count = list.Get(value).Size;
  // Growing the list may move its items, so the address of the new one is computed from what
  // Resize returns, with the count taken before.
  char* items = static_cast<char*>(list.Resize(value, count + 1));
  Read(node, *list.Item, items + count * list.ItemSize, depth);
}

void Read(pugi::xml_node node, const Type& type, void* value, int depth) {
  if (depth == 0) throw FormatError("XML: nested too deep");
  if (type.Kind == Kind::Nullable) return Read(node, *type.Item, type.Resize(value, 1), depth - 1);
  if (type.Kind == Kind::List) {
    // Emptied first because AddItem appends; otherwise the items of the document would follow
    // those already there. The items' element names are not compared with ItemName.
    type.Resize(value, 0);
    for (const pugi::xml_node child : node.children()) AddItem(child, type, value, depth - 1);
    return;
  }
  if (type.Kind != Kind::Record) return ReadText(type, value, node.text().get());
  const RecordInfo& record = type.Record();
  for (const Field& field : record.Fields) {
    void* member = static_cast<char*>(value) + field.Offset;
    const std::string name(record.XmlName(field));
    if (!record.XmlNames.empty() && field.Kind == Kind::List) {
      // Such a list has no element of its own, so a missing list looks just like an empty one. It
      // is therefore reset in both cases, while other absent members keep their value.
      field.Of->Reset(member);
      for (const pugi::xml_node child : node.children(name.c_str())) AddItem(child, *field.Of, member, depth - 1);
    } else if (const pugi::xml_node child = node.child(name.c_str())) {
      Read(child, *field.Of, member, depth - 1);
    } else if (const pugi::xml_attribute attribute = node.attribute(name.c_str())) {
      ReadText(*field.Of, member, attribute.value());
    }
  }
}

struct StringWriter : pugi::xml_writer {
  std::string out;
  // pugixml hands over the output in pieces, so each call must append.
  void write(const void* data, size_t size) override { out.append(static_cast<const char*>(data), size); }
};

}  // namespace

std::string Encode(const Type& type, const void* record) {
  pugi::xml_document document;
  Write(document.append_child(std::string(type.Name).c_str()), type, record);
  StringWriter writer;
  document.save(writer, "  ");
  return writer.out;
}

// Fills the record in place: if a later value can't be read, the members before it have already
// changed.
void Decode(std::string_view xml, const Type& type, void* record) {
  pugi::xml_document document;
  const pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size());
  if (!result) throw FormatError("XML: " + std::string(result.description()) + " at byte " + std::to_string(result.offset));
  if (document.document_element().name() != type.Name) throw FormatError("XML: no " + std::string(type.Name));
  Read(document.document_element(), type, record, kMaxDepth);
}

}  // namespace base::Xml
