// The data tables' names and the sets of tables that each kind of process loads.
#pragma once

#include <initializer_list>
#include <string_view>
#include <vector>

#include "rules/Names.h"

namespace ServiceCommon::IESNames {

using TableList = std::vector<std::string_view>;

namespace TableNames {
#define TABLE(processes, name, ...) extern const Sym name;
#include "rules/ServiceCommon/TableNames.def"
#undef TABLE

// Tables that stay in use though no process loads them.
TableList BeUsed();
TableList ToBeDeleted();
}  // namespace TableNames

// Tables that code builds in memory at start-up.
namespace VirtualTableUtil {
bool Contains(std::string_view name);
}

// Sets keep the order of their first list.
namespace TableNamesUtil {
TableList GetTablesFromAll();
TableList GetTablesFromClient();
TableList GetTablesFromZone();
TableList GetTablesFromWeb();
TableList GetTablesFromTest();
TableList GetToBeDeletedTables();
TableList GetBeUsedTables();

TableList Union(const TableList& a, const TableList& b);
// The elements of a that no other list, or every other list, holds; repeats are kept.
TableList Difference(const TableList& a, std::initializer_list<TableList> others);
TableList Intersection(const TableList& a, std::initializer_list<TableList> others);

TableList GetOnlyServer();
TableList GetOnlyWebServer();
// The names that no process loads.
TableList DifferenceBetweenEverything();
// The names of a list from elsewhere that nothing knows.
TableList DifferenceBetweenEverything(const TableList& allTables);
TableList DifferenceBetweenClientAndZone(const TableList& clientTables = GetTablesFromClient());
TableList DifferenceBetweenZoneAndClient(const TableList& clientTables = GetTablesFromClient());
TableList IntersectionOfClientAndWeb();
TableList IntersectionOfClientAndZone();
TableList IntersectionOfWebAndZone();
TableList IntersectionOfEverything();
}  // namespace TableNamesUtil

}  // namespace ServiceCommon::IESNames
