/*
 * Tracks which things named in the wiki tables were discovered, one bit for each name column.
 * InitTable indexes a table: from a name to its entry and column, and from an entry to the mask of
 * bits it can have. LoadData then replaces the discovered bits and notes the names whose bits
 * flipped; the queries join index and bits. A table has to be read before its data is loaded,
 * because InitTable starts its category afresh.
 */
#include "client/Account/ClientPlayWikiMgr.h"

#include <algorithm>
#include <array>

#include "base/Format.h"
#include "data/IES/IESTableManager.h"
#include "foundation/Logger/Log.h"

namespace ClientLib {

namespace {

constexpr int kColumns = 32;

const Sym& ColumnName(int column) {
  // Made once, at the first call, as every row of every table needs the same keys. Column 0 is
  // "SelectName1" and column 31 is "SelectName32".
  static const auto names = [] {
    std::array<Sym, kColumns> made;
    for (int i = 0; i < kColumns; ++i) made[i] = Sym(Format("SelectName{0}", i + 1));
    return made;
  }();
  return names[column];
}

}  // namespace

void ClientPlayWikiMgr::InitTables() {
  for (const char* name :
       {"ItemWiki", "MonsterWiki", "NpcWiki", "QuestWiki", "ZoneWiki", "CollectingResourceWiki", "DistrictObjWiki", "WarpStatueWiki"})
    if (IES::IESTableManager::Contains(name)) InitTable(*IES::IESTableManager::GetTable(name));
}

void ClientPlayWikiMgr::InitTable(const IES::IESTable& table) {
  Category& category = categories_[table.Id] = {};
  // The table is pointed to, not copied, so it must outlive the category; LoadData reads names
  // from it later.
  category.Table = &table;
  for (const auto& entry : table.Rows()) {
    const int32_t classId = entry->ClassId();
    if (classId == 0) {
      Logger::Log::Warn("ClientPlayWikiMgr", "클래스 Id 값은 0 일수 없습니다. A page of the wiki needs a ClassId.");
      continue;
    }
    uint32_t complete = 0;
    for (int column = 0; column < kColumns; ++column) {
      const Str name = entry->GetStringOrDefault(ColumnName(column));
      if (name.empty()) continue;
      // The first holder of a name keeps it. A repeated name gets no bit in the mask, so it isn't
      // needed to complete the entry: names in columns 0, 1 and 3, with that of column 1 taken,
      // give 1 + 8 = 9.
      if (category.Locations.TryAdd(name, Location{classId, static_cast<uint8_t>(column)}).second)
        complete |= uint32_t{1} << column;
      else
        Logger::Log::Warn("ClientPlayWikiMgr",
                          "이름 중복 발생. {0} classId: {1}, column: SelectName{2}. An earlier page has the same name.", name, classId,
                          column + 1);
    }
    category.Complete[classId] = complete;
  }
}

void ClientPlayWikiMgr::LoadData(std::string_view category, const Dict<int32_t, int32_t>& data) {
  // Makes the category if it is new, so bits are kept even without a table; just the change list
  // then stays empty.
  Category& known = categories_[Str(category)];
  for (const auto& [classId, value] : data) {
    const auto bits = static_cast<uint32_t>(value);
    // The exchange stores the new bits and returns the old ones, and the XOR leaves those that
    // differ: 5 followed by 6 gives 3, so columns 0 and 1 have changed. A bit that was taken back
    // counts as a change too.
    const uint32_t changed = std::exchange(known.Found[classId], bits) ^ bits;
    const auto entry = known.Table ? known.Table->TryGet(classId) : nullptr;
    if (!entry) continue;
    for (int column = 0; column < kColumns; ++column)
      if (changed >> column & 1) known.Changes.push_back(entry->GetStringOrDefault(ColumnName(column)));
  }
}

bool ClientPlayWikiMgr::IsFind(std::string_view category, std::string_view name) const {
  const Category* known = categories_.Find(category);
  const Location* location = known ? known->Locations.Find(name) : nullptr;
  const uint32_t* found = location ? known->Found.Find(location->ClassId) : nullptr;
  // The shift binds tighter than the &, and that tighter than the &&: with bits 5, column 2 is
  // found and column 1 isn't.
  return found && *found >> location->Column & 1;
}
bool ClientPlayWikiMgr::IsFind(const Seq<Str>& categories, std::string_view name) const {
  return std::ranges::any_of(categories, [&](const Str& category) { return IsFind(category, name); });
}

bool ClientPlayWikiMgr::IsEnabled(std::string_view category, std::string_view name) const {
  const Category* known = categories_.Find(category);
  return known && known->Locations.contains(name);
}
bool ClientPlayWikiMgr::IsCompleted(std::string_view category, int32_t classId, int32_t value) const {
  const Category* known = categories_.Find(category);
  const uint32_t* complete = known ? known->Complete.Find(classId) : nullptr;
  // True if no bit of the mask is missing from the value; extra bits don't matter. For mask 9, 11
  // is complete and 1 isn't, as 8 is missing. An entry without names has mask 0 and is complete
  // with any value, an unknown one never.
  return complete && !(*complete & ~static_cast<uint32_t>(value));
}
int32_t ClientPlayWikiMgr::GetData(std::string_view category, int32_t classId) const {
  const Category* known = categories_.Find(category);
  const uint32_t* found = known ? known->Found.Find(classId) : nullptr;
  return found ? static_cast<int32_t>(*found) : 0;
}

std::vector<Str>* ClientPlayWikiMgr::GetChangeList(std::string_view category) {
  Category* known = categories_.Find(category);
  return known && known->Table ? &known->Changes : nullptr;
}
Seq<Str> ClientPlayWikiMgr::Categories() const {
  Seq<Str> names{empty};
  for (const auto& [name, category] : categories_) names.Add(name);
  return names;
}

}  // namespace ClientLib
