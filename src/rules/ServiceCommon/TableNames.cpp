/*
 * Expands TableNames.def twice: once into the name constants, once into an array that pairs each
 * name with the kinds of process that load it. Testing a process's bit against that array gives
 * the base sets, and Union, Difference and Intersection combine them into answers such as "web
 * server only". Each call builds its list afresh, so no state is shared and no order of calls is
 * needed.
 */
#include "rules/ServiceCommon/TableNames.h"

#include <algorithm>

namespace ServiceCommon::IESNames {
namespace {

// The text is the last argument: the constant's name or the one that follows it.
constexpr const char* Text(const char* name, const char* other = nullptr) { return other ? other : name; }

}  // namespace

namespace TableNames {
// Priority 200 has these constants constructed before objects of default priority, so other static
// initializers can already use them. __VA_OPT__ puts in the comma only where an entry gives a
// second text.
#define TABLE(processes, name, ...) [[gnu::init_priority(200)]] const Sym name(Text(#name __VA_OPT__(, ) __VA_ARGS__));
#include "rules/ServiceCommon/TableNames.def"
#undef TABLE

TableList BeUsed() { return {FieldBossSPK, ItemSubExtend}; }
TableList ToBeDeleted() { return {}; }
}  // namespace TableNames

namespace {

// One bit for each kind of process, so a table's loaders add up: ZW is 2 | 4 = 6.
enum Processes { NONE, C = 1, Z = 2, W = 4, CZ = C | Z, CW = C | W, ZW = Z | W, CZW = C | Z | W };

// A constant expression of plain pointers, so it's ready before any constructor runs.
constexpr struct {
  Processes processes;
  const char* name;
} kTables[] = {
#define TABLE(processes, name, ...) {processes, Text(#name __VA_OPT__(, ) __VA_ARGS__)},
#include "rules/ServiceCommon/TableNames.def"
#undef TABLE
};

// A table counts if it has all bits of `process`. With Z (2), a CZ table (3) gives 3 & 2 = 2 and
// is taken, while a CW table (5) gives 0 and is not. NONE asks for no bits, so every table passes.
TableList LoadedBy(Processes process) {
  TableList names;
  for (const auto& table : kTables)
    if ((table.processes & process) == process) names.push_back(table.name);
  return names;
}

bool Holds(const TableList& list, std::string_view name) { return std::find(list.begin(), list.end(), name) != list.end(); }

// `held` is the answer that each other list must give: false keeps names found in none of them,
// true keeps names found in all. With no other lists, both give a copy of a.
TableList Filter(const TableList& a, std::initializer_list<TableList> others, bool held) {
  TableList names;
  for (std::string_view name : a)
    if (std::all_of(others.begin(), others.end(), [&](const TableList& other) { return Holds(other, name) == held; }))
      names.push_back(name);
  return names;
}

}  // namespace

bool VirtualTableUtil::Contains(std::string_view name) {
  using namespace TableNames;
  for (Sym table : {CraftQuest, ItemInfo, MonsterInfo, ZoneInfo, DropItem, FellowInventory, VidaruInventory, FurnitureInventory, Account})
    if (name == table.view()) return true;
  return false;
}

namespace TableNamesUtil {

TableList GetTablesFromAll() { return LoadedBy(NONE); }
TableList GetTablesFromClient() { return LoadedBy(C); }
TableList GetTablesFromZone() { return LoadedBy(Z); }
TableList GetTablesFromWeb() { return LoadedBy(W); }
TableList GetTablesFromTest() { return {TableNames::TestCase, TableNames::Skill, TableNames::SkillObject, TableNames::SkillObjectEvent}; }
TableList GetToBeDeletedTables() { return TableNames::ToBeDeleted(); }
TableList GetBeUsedTables() { return TableNames::BeUsed(); }

// Repeats go, even those within one list: {x, y, x} and {y, z} give {x, y, z}.
TableList Union(const TableList& a, const TableList& b) {
  TableList names;
  for (const TableList* list : {&a, &b})
    for (std::string_view name : *list)
      if (!Holds(names, name)) names.push_back(name);
  return names;
}
TableList Difference(const TableList& a, std::initializer_list<TableList> others) { return Filter(a, others, false); }
TableList Intersection(const TableList& a, std::initializer_list<TableList> others) { return Filter(a, others, true); }

TableList GetOnlyServer() { return Difference(Union(GetTablesFromWeb(), GetTablesFromZone()), {GetTablesFromClient()}); }
TableList GetOnlyWebServer() { return Difference(GetTablesFromWeb(), {Union(GetTablesFromClient(), GetTablesFromZone())}); }
// What remains are the entries marked NONE, less the four test tables.
TableList DifferenceBetweenEverything() {
  return Difference(GetTablesFromAll(), {GetTablesFromClient(), GetTablesFromWeb(), GetTablesFromZone(), GetTablesFromTest()});
}
// The last set holds the whole .def file, so a name remains only if it has no entry there.
TableList DifferenceBetweenEverything(const TableList& allTables) {
  return Difference(allTables, {GetTablesFromClient(), GetTablesFromWeb(), GetTablesFromZone(), GetTablesFromAll()});
}
TableList DifferenceBetweenClientAndZone(const TableList& clientTables) { return Difference(clientTables, {GetTablesFromZone()}); }
TableList DifferenceBetweenZoneAndClient(const TableList& clientTables) { return Difference(GetTablesFromZone(), {clientTables}); }
TableList IntersectionOfClientAndWeb() { return Intersection(GetTablesFromClient(), {GetTablesFromWeb()}); }
TableList IntersectionOfClientAndZone() { return Intersection(GetTablesFromClient(), {GetTablesFromZone()}); }
TableList IntersectionOfWebAndZone() { return Intersection(GetTablesFromZone(), {GetTablesFromWeb()}); }
TableList IntersectionOfEverything() { return Intersection(GetTablesFromClient(), {GetTablesFromZone(), GetTablesFromWeb()}); }

}  // namespace TableNamesUtil
}  // namespace ServiceCommon::IESNames
