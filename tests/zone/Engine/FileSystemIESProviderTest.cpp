#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "data/IES/IESTableManager.h"
#include "rules/GameCommon/FactionTable.h"
#include "tests/support/LogLines.h"
#include "tests/support/Tables.h"
#include "zone/Engine/FileSystemIESProvider.h"
#include "zone/Engine/FileSystemProvider.h"
#include "zone/Engine/GameEngine.h"

using namespace ZoneServerLib;
using namespace ZoneServerLib::Modules::Basic;
namespace fs = std::filesystem;

TEST(FileSystemIESProvider, LoadsAllFoldersAndWhatChanges) {
  const fs::path root = fs::temp_directory_path() / ("tables" + std::to_string(getpid()));
  const auto write = [&](const char* file, std::string_view table, std::string_view row) {
    fs::create_directories((root / file).parent_path());
    std::ofstream(root / file) << "<idspace id=\"" << table << "\"><category id=\"" << table << "\"><class " << row
                               << "/></category></idspace>";
  };
  write("client/load_when_boot/ies/zoo/ox.xml", "Zoo", R"(ClassId="1" ClassName="Ox" Legs="4")");
  write("zone/load_when_boot/ies/bee.xml", "Zoo", R"(ClassId="2" ClassName="Bee" Legs="6")");
  write("zone/load_when_boot/ies/faction.xml", "Faction", R"(ClassId="1" ClassName="Law" EnemyFactions="Chaos")");
  write("other/ies/cat.xml", "Zoo", R"(ClassId="3" ClassName="Cat")");
  {
    Tests::EngineTables needed;
    LogLines log;
    const auto tables = std::make_shared<FileSystemIESProvider>();
    GameEngine engine(0, {std::make_shared<FileSystemProvider>(root.string()), tables});
    engine.Init(0);
    const auto zoo = IES::IESTableManager::GetTable("Zoo");
    EXPECT_EQ(zoo->Count(), 2);
    const std::string lines = log.Take();
    EXPECT_NE(lines.find("E FileSystemIESProvider: Zone 테이블이 존재하지 않습니다."), lines.npos);
    EXPECT_EQ(lines.find("FileSystemIESProvider: Faction "), lines.npos);
    EXPECT_NE(lines.find("I IESInit: IESTable Load Count : 6"), lines.npos);
    EXPECT_TRUE(GameCommon::FactionTable::IsHostile("Law", "Chaos"));

    write("zone/load_when_boot/ies/bee.xml", "Zoo", R"(ClassId="2" ClassName="Bee" Legs="5" Wings="4")");
    tables->OnFileChanged((root / "zone/load_when_boot/ies/bee.xml").string());
    EXPECT_EQ(zoo->Get("Bee")->GetInt("Legs"), 5);
    EXPECT_EQ(zoo->Get("Bee")->GetInt("Wings"), 4);
    write("zone/load_when_boot/ies/faction.xml", "Faction", R"(ClassId="1" ClassName="Law" EnemyFactions="Wild")");
    tables->OnFileChanged((root / "zone/load_when_boot/ies/faction.xml").string());
    EXPECT_TRUE(GameCommon::FactionTable::IsHostile("Law", "Wild"));
  }
  fs::remove_all(root);
}
