/*
 * Reads a small data folder from disk and checks what ReportLog makes of the faults in it. Data
 * writes the folder and deletes it again, ParseDataFolder loads it, and ReportLog gathers the
 * faults and writes them to the log, which LogLines captures. The first test makes the ReportLog
 * before parsing, to catch faults in the data; the second makes it afterwards, to catch just the
 * failed lookups.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "base/Text.h"
#include "data/IES/DataFolder.h"
#include "data/IES/ReportLog.h"
#include "tests/support/LogLines.h"
#include "tests/support/Tables.h"

namespace IES {
namespace {

// A game's data, with one table.
struct Data {
  // The process id keeps test runs that go on at the same time apart. Root has to be declared
  // before File, which is built from it.
  const std::filesystem::path Root = std::filesystem::temp_directory_path() / ("reports" + std::to_string(getpid()));
  const std::filesystem::path File = Root / "zone/load_when_boot/ies/Item.xml";
  explicit Data(std::string_view rows) {
    std::filesystem::create_directories(File.parent_path());
    std::ofstream(File) << "<idspace id='Item'>\n"
                           "  <schema>\n"
                           "    <Property Name='Extra' Type='reference' ForeignProperty='Item.ClassName'/>\n"
                           "    <Property Name='Price' Type='number' Min='0' Max='100'/>\n"
                           "  </schema>\n"
                           "  <class ClassId='1' ClassName='Sword' Price='5'/>\n"
                        << rows << "</idspace>\n";
  }
  ~Data() { std::filesystem::remove_all(Root); }
};

TEST(ReportLog, TellsEachFaultOnceWithItsRowAndLine) {
  const struct {
    const char* Rows;
    std::vector<std::string> Told;
  } cases[] = {
      {"<class ClassId='2' ClassName='Bow'/>\n", {}},
      {"<class ClassId='2' ClassName='Bow Price='5'/>\n<class ClassId='3' ClassName='Axe'/>\n", {"Line 7", "Bow"}},
      {"<class ClassId='two' ClassName='Bow'/>\n", {"Item.xml:7)"}},
      {"<class ClassId='2' ClassName='Bow'/>\n<class ClassId='3' ClassName='Bow'/>\n", {"Bow", "Item.xml:8)"}},
      {"<class ClassId='1' ClassName='Bow'/>\n", {"class id '1'", "Bow", "Item.xml:7)"}},
      {"<class ClassId='2' ClassName='Bow' Extra='Sward'/>\n", {"[Bow]", "Extra", "Sward", "Item.xml:7)"}},
      {"<class ClassId='2' ClassName='Bow' Price='500'/>\n", {"[Bow]", "Price", "500", "Item.xml:7)"}},
      {"<class ClassId='2' ClassName='Bow' Prize='5'/>\n", {}},  // other tables may have columns of which no schema knows
  };
  for (const auto& [rows, told] : cases) {
    const Data data(rows);
    const Tests::Tables tables;
    LogLines log;
    const ReportLog reports;
    ParseDataFolder(data.Root.c_str());
    // Has to be an ASSERT, since the loop below reads Faults()[0].
    ASSERT_EQ(reports.Faults().size(), told.empty() ? 0u : 1u) << rows << log.Take();
    for (const std::string& part : told) EXPECT_TRUE(Contains(reports.Faults()[0], part)) << part << " in " << reports.Faults()[0];
  }
}

TEST(ReportLog, TellsOnceWhatIsAskedForInVainAndWhoNamesIt) {
  const Data data("<class ClassId='2' ClassName='Bow' Ammunition='{Stones,Arrow}'/>\n");
  const Tests::Tables tables;
  ParseDataFolder(data.Root.c_str());
  LogLines log;
  const ReportLog reports;
  // Three rounds of the same lookups, yet each failure may be logged just once.
  for (int i = 0; i < 3; ++i) {
    EXPECT_FALSE(IESTableManager::GetClass("Item", "Arrow"));
    EXPECT_FALSE(IESTableManager::GetClass("Item", "Arr"));
    EXPECT_FALSE(IESTableManager::GetClass("Item", ""));  // wants none
    EXPECT_FALSE(IESTableManager::GetTable("Quiver"));
  }
  // Arrow is an item of Bow's Ammunition list, so the report names that row, its file and line.
  // "Arr" is merely part of an item there, so no row is named for it.
  EXPECT_EQ(log.TakeErrors(), "E IESTableManager: There is no Item \"Arrow\". It is the Ammunition of Item.Bow(2) (" + data.File.string() +
                                  ":7).\n"
                                  "E IESTableManager: There is no Item \"Arr\".\n"
                                  "E IESTableManager: GetTable idspace 'Quiver' not found\n");
}

}  // namespace
}  // namespace IES
