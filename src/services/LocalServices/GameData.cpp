/*
 * Loads the game's XML tables into memory and answers lookups by table, class id, class name or
 * category. The constructor reads the files, merges tables that share an Id, resolves inheritance,
 * then stores each table twice: as rows of plain strings in tables_ and as a flattened IESTable in
 * shared_. The lookups change neither map, so the row pointers they hand out stay good as long as
 * the GameData does.
 */
#include "services/LocalServices/GameData.h"

#include <algorithm>

#include "base/Func.h"
#include "base/Numbers.h"
#include "data/IES/DataFolder.h"
#include "data/IES/IESCallback.h"
#include "data/IES/IESTable.h"
#include "data/IES/Xml/XmlParser_2.h"
#include "foundation/Util/StringParserNew.h"

namespace LocalServices {

// The view points into the row's own string and must not outlive it. A missing column and an empty
// one look alike to the caller.
std::string_view GameData::Row::Text(std::string_view column) const {
  const auto found = Columns.find(column);
  return found == Columns.end() ? std::string_view() : found->second;
}

int32_t GameData::Row::Int(std::string_view column, int32_t defaultValue) const {
  int32_t value;
  return TryParse(Text(column), value) ? value : defaultValue;
}

bool GameData::Row::Bool(std::string_view column) const {
  const std::string_view text = Text(column);
  return text == "1" || Util::StringParserNew::ToBoolOrDefault(text);
}

// Its own columns, and those of all rows that it inherits from.
static void Collect(const IES::IESClass& from, OrderedMap<Sym, IES::IESProperty>& columns) {
  // Parents come first so that the row's own value overwrites theirs: with 5 in the parent's
  // column and 7 in the row's, the result is 7. Of two parents with the same column, the later one
  // wins.
  for (const auto& parent : from.ExtendParents()) Collect(*parent, columns);
  from.Foreach([&](Sym column, const IES::IESProperty& value) { columns[column] = value; });
}

// The other constructor delegates to this one, so Table() can count on none_ for a name that it
// doesn't know.
GameData::GameData() : none_(Ref<IES::IESTable>::New()) {}

GameData::GameData(const std::string& dataRoot) : GameData() {
  // Many files may make a table, and extend each other's rows.
  OrderedMap<Str, Ref<IES::IESTable>> tables;
  for (const auto& part : IES::FoldersIn(dataRoot)) {
    for (const auto& file : IES::XmlFilesBelow(part / "load_when_boot" / "ies")) {
      const IES::IESCallback::At at({file.string()});
      const auto table = IES::Xml::XmlParser_2().ParseFromFile(file.string());
      if (!table) continue;
      const auto [known, isNew] = tables.TryAdd(table->Id, table);
      if (!isNew) (*known)->MergeTable(*table, {});
    }
  }
  for (const auto& [name, table] : tables) {
    try {
      // Has to wait for the last merge, since a row may extend one from another file. If it
      // throws, the rows are still copied below.
      table->ResolveClassExtend();
    } catch (const std::exception&) {
      // A row extends one that there isn't: the game tells it.
    }
    const auto& shared = shared_[std::string(name)] = Ref<IES::IESTable>::New(name);
    for (const auto& from : table->Rows()) {
      OrderedMap<Sym, IES::IESProperty> columns;
      Collect(*from, columns);
      Row& row = tables_[std::string(name)].emplace_back(from->ClassId(), std::string(from->ClassName()), std::string(from->Category()),
                                                         std::string(from->SubCategory()));
      // The copy gets the collected columns, inherited ones included, and is given no parents
      // here.
      const auto copy = Ref<IES::IESClass>::New(from->Category(), from->SubCategory(), from->Group(), from->ClassName(), from->ClassId());
      for (const auto& [column, value] : columns) {
        row.Columns.emplace(std::string(column.view()), std::string(value.ToString()));
        copy->SetProperty(column, value);
      }
      shared->AddClass(copy);
    }
  }
}

template <class Fits>
const GameData::Row* GameData::FindIf(std::string_view table, Fits fits) const {
  const auto rows = tables_.find(table);
  if (rows == tables_.end()) return nullptr;
  // Scans the rows in the order they were stored, so of several that fit the first one is found.
  const auto row = std::ranges::find_if(rows->second, fits);
  return row == rows->second.end() ? nullptr : &*row;
}

const GameData::Row* GameData::Find(std::string_view table, int32_t classId) const {
  return FindIf(table, [&](const Row& row) { return row.ClassId == classId; });
}
const GameData::Row* GameData::Find(std::string_view table, std::string_view className) const {
  return FindIf(table, [&](const Row& row) { return row.ClassName == className; });
}

const IES::IESTable& GameData::Table(std::string_view table) const {
  const auto found = shared_.find(table);
  return found == shared_.end() ? *none_ : *found->second;
}

std::vector<const GameData::Row*> GameData::All(std::string_view table) const {
  std::vector<const Row*> rows;
  if (const auto all = tables_.find(table); all != tables_.end())
    for (const Row& row : all->second) rows.push_back(&row);
  return rows;
}
std::vector<const GameData::Row*> GameData::OfCategory(std::string_view table, std::string_view category) const {
  std::vector<const Row*> rows;
  const auto all = tables_.find(table);
  if (all == tables_.end()) return rows;
  for (const Row& row : all->second)
    if (row.Category == category) rows.push_back(&row);
  return rows;
}

}  // namespace LocalServices
