// The registry of all data tables, shared by client and zone: the way to any row.
// Main thread only.
#pragma once

#include "data/IES/IESTable.h"

namespace IES::IESTableManager {

// Reads an XML table and registers it. By default it is merged into a table of the
// same idspace, whose rows and properties stay. False if it can't be read, or if it
// is a "_sample" or "_test" table.
bool Parse(const Str& fileName);
bool Parse(const Str& fileName, const IESParseOptions& options);
bool ParseFromString(std::string_view text);
bool ParseFromString(std::string_view text, const IESParseOptions& options);

bool AddTable(const Ref<IESTable>& table, const IESParseOptions& options = {});
void AddTables(const Seq<Ref<IESTable>>& tables, const IESParseOptions& options = {});
Ref<IESTable> CreateTable(const Str& idSpace);
void Drop(Key table_name);
void Clear();

bool Contains(Key idSpace);
// In the order of registration.
Seq<Ref<IESTable>> Tables();
Seq<Str> GetTableNames();

// Null, and reported, if there is no such table; a missing row is just null.
Ptr<IESTable> GetTable(Key idSpace);
Ptr<IESClass> GetClass(Key idspaceID, int32_t classID);
Ptr<IESClass> GetClass(Key idspaceID, std::string_view className);
// The first one in the list; reported if there is none.
Ptr<IESClass> GetClass(const RowList& category, std::string_view className);
Ptr<IESClass> GetClass(const RowList& category, int32_t classId);
// Absent if there is no such table, empty if there is no such category.
RowList GetByCategory(Key idspace, std::string_view category);
Ptr<IESClass> GetClassByCategory(Key idspace, std::string_view category, std::string_view className);
Ptr<IESClass> GetClassByCategory(Key idspace, std::string_view category, int32_t classId);
// False and -1, or the empty text, if there is none.
bool GetClassIdFromClassName(Key idspaceID, std::string_view className, int32_t& classId);
bool GetClassNameFromClassId(Key idspaceID, int32_t classId, Str& className);
Str GetTableIdFromFile(const Str& fileName);
Str GetTableIdFromString(std::string_view text);

// Runs the schemas of all tables. Warnings name validators that never ran.
void ValidateCheck(const Func<void(std::string_view)>& error_cb, const Func<void(std::string_view)>& warning_cb);
bool Save(Key id, bool indent = true);
void ExtractTranslateText(const Str& savePath, const Str& filePostfix);
Str FullDump();

}  // namespace IES::IESTableManager
