#include "data/IES/IESTableManager.h"

#include "base/Errors.h"
#include "base/Text.h"
#include "data/IES/IESCallback.h"
#include "data/IES/TryGet.h"
#include "data/IES/Xml/Places.h"
#include "data/IES/Xml/XmlParser_2.h"

namespace IES::IESTableManager {
namespace {

constexpr char kName[] = "IESTableManager";
constexpr IESParseOptions kParseOptions{.TableResolver = IESParseOptions::ResolveAction::Merge};

OrderedMap<Sym, Ref<IESTable>>& Registered() {
  static auto& tables = *new OrderedMap<Sym, Ref<IESTable>>;
  return tables;
}
Ref<IESTable>* Find(Key idSpace) { return Registered().Find(idSpace.Name()); }

// Rows are passed on as plain pointers, so what leaves the registry is kept.
void Retire(const Ref<IESTable>& table) {
  static auto& retired = *new Seq<Ref<IESTable>>;
  retired.Add(table);
}

bool Place(const Ref<IESTable>& table, const IESParseOptions& options) {
  if (table->Id.IsNull()) throw ArgumentNullError("idspace");
  const Ref<IESTable>* present = Find(table->Id);
  switch (options.TableResolver) {
    case IESParseOptions::ResolveAction::Merge:
      if (!present) break;
      Retire(table);
      (*present)->MergeTable(*table, options);
      return true;
    case IESParseOptions::ResolveAction::MergeIfExist:
      IESCallback::Error(kName, "not supplied option '{0}' table. are ignored", table->Id);
      return false;
    case IESParseOptions::ResolveAction::Ignore:
      if (!present) break;
      IESCallback::Error(kName, "already registered '{0}' table. are ignored", table->Id);
      return false;
    case IESParseOptions::ResolveAction::Replace:
      Drop(table->Id);
      break;
    default:
      return false;
  }
  Registered().Add(Sym(table->Id), table);
  return true;
}

bool IsTrial(std::string_view idSpace) { return base::Contains(idSpace, "_sample") || base::Contains(idSpace, "_test"); }

// A file that adds to a table may extend rows of the others, so its links wait until it is in.
bool ResolvePartial(const IESTable& table) {
  if (!table.IsPartialTable) return true;
  const Ref<IESTable>* registered = Find(table.Id);
  if (!registered) return true;
  try {
    (*registered)->ResolveClassExtend();
    return true;
  } catch (const std::exception& failure) {
    IESCallback::Error(kName, "Table ResolveExtends failed. {0}", failure.what());
    return false;
  }
}

}  // namespace

bool Parse(const Str& fileName) { return Parse(fileName, kParseOptions); }
bool Parse(const Str& fileName, const IESParseOptions& options) {
  const IESCallback::At at({fileName});
  const Str id = GetTableIdFromFile(fileName);
  if (!id.empty() && IsTrial(id)) return false;
  const Ref<IESTable> table = id.empty() ? nullptr : Xml::XmlParser_2().ParseFromFile(fileName);
  if (!table) {
    IESCallback::Error(kName, "Parse - filename '{0}' failed", fileName);
    return false;
  }
  const Ref<IESTable>* present = Find(table->Id);
  if (!present) {
    Registered().Add(Sym(table->Id), table);
  } else if (options.TableResolver == IESParseOptions::ResolveAction::Ignore) {
    IESCallback::Error(kName, "DUP TABLE '{0}' \r\n BASE : '{1}' \r\n THIS : '{2}' are ignored", table->Id, (*present)->FileName, fileName);
  } else if (options.TableResolver != IESParseOptions::ResolveAction::MergeIfExist) {
    Place(table, options);
  }
  Xml::Remember(table->Id, fileName);
  return ResolvePartial(*table);
}

bool ParseFromString(std::string_view text) { return ParseFromString(text, kParseOptions); }
bool ParseFromString(std::string_view text, const IESParseOptions& options) {
  const Str id = GetTableIdFromString(text);
  if (!id.empty() && IsTrial(id)) return false;
  const Ref<IESTable> table = id.empty() ? nullptr : Xml::XmlParser_2().ParseFromString(text);
  if (!table) {
    IESCallback::Error(kName, "ParseFromString failed");
    return false;
  }
  Place(table, options);
  return ResolvePartial(*table);
}

bool AddTable(const Ref<IESTable>& table, const IESParseOptions& options) { return Place(table, options); }
void AddTables(const Seq<Ref<IESTable>>& tables, const IESParseOptions& options) {
  for (const auto& table : tables) AddTable(table, options);
}
Ref<IESTable> CreateTable(const Str& idSpace) { return Ref<IESTable>::New(idSpace); }

void Drop(Key table_name) {
  const Ref<IESTable>* table = Find(table_name);
  if (!table) return;
  Retire(*table);
  Xml::Forget((*table)->Id);
  Registered().Remove(table_name.Name());
}
void Clear() {
  for (const auto& [id, table] : Registered()) Retire(table);
  Registered().clear();
  Xml::ForgetAll();
  IESCallback::Info(kName, "IES table clear success.");
}

bool Contains(Key idSpace) { return Find(idSpace); }
Seq<Ref<IESTable>> Tables() {
  Seq<Ref<IESTable>> tables{empty};
  for (const auto& [id, table] : Registered()) tables.Add(table);
  return tables;
}
Seq<Str> GetTableNames() {
  Seq<Str> names{empty};
  for (const auto& [id, table] : Registered()) names.Add(id.Text());
  return names;
}

Ptr<IESTable> GetTable(Key idSpace) {
  if (const Ref<IESTable>* table = Find(idSpace)) return table->get();
  if (!idSpace.IsNull()) IESCallback::Error(kName, "GetTable idspace '{0}' not found", idSpace.Text());
  return nullptr;
}

Ptr<IESTable> TryGetTable(Key idSpace) {
  const Ref<IESTable>* table = Find(idSpace);
  return table ? table->get() : nullptr;
}
Ptr<IESClass> TryGetClass(Key idSpace, std::string_view className) {
  const Ptr<IESTable> table = TryGetTable(idSpace);
  return table ? table->TryGet(className) : nullptr;
}

Ptr<IESClass> GetClass(Key idspaceID, int32_t classID) {
  if (const Ptr<IESTable> table = GetTable(idspaceID)) return table->TryGet(classID);
  IESCallback::Error(kName, "GetClass idspace'{0}' classid '{1}' not found", idspaceID.Text(), classID);
  return nullptr;
}
Ptr<IESClass> GetClass(Key idspaceID, std::string_view className) {
  if (const Ptr<IESTable> table = GetTable(idspaceID)) {
    const Ptr<IESClass> row = table->TryGet(className);
    if (!row) IESCallback::Missing(table->Id, className);
    return row;
  }
  IESCallback::Error(kName, "GetClass idspace'{0}' classname '{1}' not found", idspaceID.Text(), className);
  return nullptr;
}
Ptr<IESClass> GetClass(const RowList& category, std::string_view className) {
  for (Ptr<IESClass> row : category)
    if (row->ClassName() == className) return row;
  IESCallback::Error(kName, "GetClass className '{0}' not found", className);
  return nullptr;
}
Ptr<IESClass> GetClass(const RowList& category, int32_t classId) {
  for (Ptr<IESClass> row : category)
    if (row->ClassId() == classId) return row;
  IESCallback::Error(kName, "GetClass classId '{0}' not found", classId);
  return nullptr;
}

RowList GetByCategory(Key idspace, std::string_view category) {
  const Ptr<IESTable> table = GetTable(idspace);
  return table ? table->GetByCategory(category) : RowList();
}
Ptr<IESClass> GetClassByCategory(Key idspace, std::string_view category, std::string_view className) {
  const Ptr<IESTable> table = GetTable(idspace);
  return table ? table->GetClassByCategory(category, className) : nullptr;
}
Ptr<IESClass> GetClassByCategory(Key idspace, std::string_view category, int32_t classId) {
  const Ptr<IESTable> table = GetTable(idspace);
  return table ? table->GetClassByCategory(category, classId) : nullptr;
}

bool GetClassIdFromClassName(Key idspaceID, std::string_view className, int32_t& classId) {
  const Ptr<IESTable> table = GetTable(idspaceID);
  const Ptr<IESClass> row = table ? table->TryGet(className) : nullptr;
  classId = row ? row->ClassId() : -1;
  return row.get();
}
bool GetClassNameFromClassId(Key idspaceID, int32_t classId, Str& className) {
  const Ptr<IESTable> table = GetTable(idspaceID);
  const Ptr<IESClass> row = table ? table->TryGet(classId) : nullptr;
  className = row ? row->ClassName() : "";
  return row.get();
}
Str GetTableIdFromFile(const Str& fileName) { return Xml::XmlParser_2().ParseOnlyTableIdFromFile(fileName); }
Str GetTableIdFromString(std::string_view text) { return Xml::XmlParser_2().ParseOnlyTableIdFromString(text); }

void ValidateCheck(const Func<void(std::string_view)>& error_cb, const Func<void(std::string_view)>& warning_cb) {
  const Seq<Ref<IESTable>> tables = Tables();
  for (const auto& table : tables) table->ResolveSchema(error_cb);
  for (const auto& table : tables) table->PostResolveSchema(nullptr, warning_cb);
}

bool Save(Key id, bool indent) {
  const Ref<IESTable>* table = Find(id);
  return table && (*table)->Save(true, {}, true, indent, true);
}
void ExtractTranslateText(const Str& savePath, const Str& filePostfix) {
  for (const auto& table : Tables()) table->SaveTextTable(savePath, filePostfix);
}

Str FullDump() { return Format("Table Count: {0}\nIESClass.InstanceCount: {1}\n", Registered().size(), IESClass::InstanceCount()); }

}  // namespace IES::IESTableManager
